// The video lesson that plays over the editor while one builds along with it.
import { createRoot, type Root } from 'react-dom/client'

import { delay } from '#base/timing.ts'

import type { VideoWindowProps } from './RumpleVideoPlayer.tsx'

/** On the page from the first moment on, with its window as soon as the code for that has come. */
let loaded: { host: HTMLElement; root: Root } | undefined
let player: HTMLVideoElement | undefined

export const courseVideoLoader = {
  /** Does nothing while a window is there. */
  load(props: VideoWindowProps): void {
    if (loaded) return
    const host = document.createElement('div')
    host.id = 'KUX-rumple-video-player-container'
    document.body.append(host)
    const shown = (loaded = { host, root: createRoot(host) })
    import('./RumpleVideoPlayer.tsx').then(
      ({ RumpleVideoPlayer }) => {
        if (loaded !== shown) return
        shown.root.render(
          <RumpleVideoPlayer {...props} getPlayerRef={(video) => (player = video)} />,
        )
      },
      (error: unknown) => {
        console.error(error)
        remove(shown)
      },
    )
  },

  /** The window shrinks into a point of the page. */
  async close({ closeAnimationPos = { x: 0, y: 0 } } = {}): Promise<void> {
    const shown = loaded
    const box = shown?.host.querySelector<HTMLElement>('.KUX-rumple-video-player-draggable')
    if (box) await shrink(box, closeAnimationPos)
    if (shown) remove(shown)
  },

  hide(): void {
    if (!loaded) return
    player?.pause()
    setDisplay('none')
  },

  show(): void {
    setDisplay('')
  },

  isLoaded: (): boolean => Boolean(loaded),

  /** Also after the window has gone. */
  getPlayer: (): HTMLVideoElement | undefined => player,
}

function setDisplay(display: string): void {
  const window = loaded?.host.firstElementChild as HTMLElement | null | undefined
  if (window) window.style.display = display
}

function remove(shown: typeof loaded & {}): void {
  shown.root.unmount()
  shown.host.remove()
  if (loaded === shown) loaded = undefined
}

const SHRINK_LIMIT_MS = 600

async function shrink(box: HTMLElement, { x, y }: { x: number; y: number }): Promise<void> {
  const { clientWidth, clientHeight } = box
  box.style.transform += ' scale(1)'
  // Without a look at it the browser would begin at the end.
  box.getBoundingClientRect()
  box.style.transition = 'transform 0.5s cubic-bezier(0.2, 0, 0.2, 1)'
  box.style.transform = `translate(${x - clientWidth / 2}px, ${y - clientHeight / 2}px) scale(0)`
  const hasEnded = new Promise<void>((resolve) => {
    box.addEventListener('transitionend', ({ target }) => {
      // Ends of the controls' transitions come by here, too.
      if (target === box) resolve()
    })
  })
  // A hidden window has no transition.
  await Promise.race([hasEnded, delay(SHRINK_LIMIT_MS)])
}
