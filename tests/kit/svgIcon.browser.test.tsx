import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import { getIconPath, resetIconPaths } from '#kit/iconPaths.ts'
import { SvgIcon } from '#kit/SvgIcon.tsx'

const icon = (id: string) => ({ id, cdnUrl: `https://files.test/${id}.svg` })
const svg = (path: string) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9">
  <g fill="red"><path d="${path}"/><circle r="4"/></g></svg>`

const answers = new Map<string, () => Response | Promise<Response>>()
const fetched: string[] = []

beforeEach(() => {
  resetIconPaths()
  fetched.length = 0
  vi.spyOn(window, 'fetch').mockImplementation(async (address) => {
    const id = /(\w+)\.svg\?_=/.exec(address as string)![1]!
    fetched.push(id)
    return answers.get(id)!()
  })
})

function mount() {
  const element = document.body.appendChild(document.createElement('div'))
  const root = createRoot(element)
  onTestFinished(() => root.unmount())
  return {
    show: (id: string) => flushSync(() => root.render(<SvgIcon icon={icon(id)} />)),
    outline: () => element.querySelector('path')?.getAttribute('d'),
  }
}

test('an icon is fetched once, and stands there at once when it is drawn again', async () => {
  answers.set('star', () => new Response(svg('M1 1')))
  const first = mount()
  first.show('star')
  await expect.poll(first.outline).toBe('M1 1')
  const second = mount()
  second.show('star')
  expect(second.outline()).toBe('M1 1')
  expect(fetched).toEqual(['star'])
})

test('an error page is no icon: the next drawing asks again', async () => {
  const failures: unknown[] = []
  const note = (event: PromiseRejectionEvent) => {
    event.preventDefault()
    event.stopImmediatePropagation()
    failures.push(event.reason)
  }
  window.addEventListener('unhandledrejection', note, { capture: true })
  onTestFinished(() => window.removeEventListener('unhandledrejection', note, { capture: true }))
  answers.set('star', () => new Response('<h1>Bad gateway</h1>', { status: 502 }))
  mount().show('star')
  await expect.poll(() => failures.length).toBe(1)

  answers.set('star', () => new Response(svg('M2 2')))
  const next = mount()
  next.show('star')
  await expect.poll(next.outline).toBe('M2 2')
})

test('an icon that arrives late does not replace the one shown by then', async () => {
  let arrive!: (response: Response) => void
  answers.set('slow', () => new Promise((resolve) => (arrive = resolve)))
  answers.set('quick', () => new Response(svg('M3 3')))
  const { show, outline } = mount()
  show('slow')
  show('quick')
  await expect.poll(outline).toBe('M3 3')
  arrive(new Response(svg('M4 4')))
  await expect.poll(() => getIconPath('slow')?.path).toEqual(['M4 4'])
  expect(outline()).toBe('M3 3')
})
