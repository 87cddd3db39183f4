// Android's way out when the sound library has no sound ready: hidden audio elements in the page.
import { generateUuid } from '#base/ids.ts'

type Callback = (event?: Event) => void

/** The elements that play, each with what tells its end by a stop. */
const elements = new Map<HTMLAudioElement, Callback>()

export function playInPage(
  address: string,
  onEnd?: Callback,
  onError?: Callback,
  onStop?: Callback,
): void {
  const element = document.createElement('audio')
  element.id = `audio${generateUuid()}`
  element.autoplay = true
  element.style.display = 'none'
  const finish = (callback?: Callback) => (event?: Event) => {
    if (!elements.delete(element)) return
    element.remove()
    callback?.(event)
  }
  const stop = finish(onStop)
  element.addEventListener('ended', finish(onEnd))
  element.addEventListener('error', finish(onError))
  element.addEventListener('pause', () => {
    // The browser reports a pause before every end, too.
    if (!element.ended) stop()
  })
  element.src = address
  elements.set(element, stop)
  document.body.append(element)
}

export function stopPageAudio(): void {
  for (const [element, stop] of elements) {
    element.pause()
    // An element that hasn't begun to play reports no pause.
    setTimeout(stop)
  }
}
