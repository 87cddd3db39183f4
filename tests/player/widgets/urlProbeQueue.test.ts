import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { UrlProbeQueue } from '#player/widgets/webView/urlProbeQueue.ts'

let asked: { address: string; answer: () => void }[]

beforeEach(() => {
  vi.useFakeTimers()
  asked = []
  vi.stubGlobal(
    'fetch',
    (address: string, { signal }: { signal: AbortSignal }) =>
      new Promise<void>((answer, refuse) => {
        asked.push({ address, answer })
        signal.addEventListener('abort', () => refuse(signal.reason))
      }),
  )
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('addresses are asked one at a time, and none can stop those behind it', async () => {
  const results: string[] = []
  const queue = new UrlProbeQueue()
  const probe = (address: string) =>
    queue.execute(address, (result) => results.push(`${address} ${result}`))

  probe('https://silent.test')
  queue.execute('ftp://a.test', () => {
    throw new Error('handler of the program')
  })
  probe('https://good.test')
  probe('HTTPS://good.test')
  expect(asked.map(({ address }) => address)).toEqual(['https://silent.test'])

  await vi.advanceTimersByTimeAsync(19_999)
  expect(results).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  expect(results).toEqual(['https://silent.test fail'])
  expect(asked[1]?.address).toBe('https://good.test')
  asked[1]?.answer()
  await vi.advanceTimersByTimeAsync(0)
  expect(results.slice(1)).toEqual(['https://good.test success', 'HTTPS://good.test fail'])

  // The failure went on to the page.
  await expect(vi.advanceTimersByTimeAsync(1)).rejects.toThrow('handler of the program')

  // Idle again, it answers within the call.
  probe('nonsense')
  expect(results.at(-1)).toBe('nonsense fail')
})
