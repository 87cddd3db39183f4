import type { Editor } from './editorWindow.ts'

/**
 * In a frame of its own, as the library has one workspace a page. It goes by the clock of this page, and its
 * module leaves the editor there.
 */
export async function openEditor<Opened = Editor>(module = './editorWindow.ts'): Promise<Opened> {
  const frame = document.createElement('iframe')
  frame.style.cssText = 'width: 700px; height: 500px'
  document.body.append(frame)
  const page = frame.contentDocument!
  page.open()
  page.write('<!doctype html><html><body></body></html>')
  page.close()
  const window = frame.contentWindow as unknown as typeof globalThis
  window.setTimeout = ((call: () => void, ms?: number) => setTimeout(() => call(), ms)) as never
  window.clearTimeout = (id) => clearTimeout(id)
  window.Date.now = () => Date.now()
  const script = page.createElement('script')
  script.type = 'module'
  script.src = new URL(module, import.meta.url).href
  await new Promise((resolve, reject) => {
    script.addEventListener('load', resolve)
    script.addEventListener('error', reject)
    page.body.append(script)
  })
  return (window as unknown as { editor: Opened }).editor
}
