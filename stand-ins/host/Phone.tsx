import { useLayoutEffect, useRef, useState, type RefObject } from 'react'

import type { PlayedWork } from './usePlayedWork.ts'

/** Works are drawn for a page of this width: the frame is enlarged or reduced as a whole. */
const PAGE_WIDTH = 360

interface PhoneProps {
  played: PlayedWork
  frame: RefObject<HTMLIFrameElement>
  restart: () => void
}

export function Phone({ played, frame, restart }: PhoneProps) {
  const { run, work, failure } = played
  const screen = useRef<HTMLDivElement>(null)
  const size = useSizeOf(screen)
  const scale = size.width / PAGE_WIDTH
  const play = () => frame.current?.contentWindow?.postMessage({ type: 'run', options: work }, '/')
  return (
    <section className="phone">
      <div className="phone-screen" ref={screen}>
        {work && (
          <iframe
            key={run}
            ref={frame}
            title="手机"
            src="/editor-player.html"
            onLoad={play}
            style={{
              width: PAGE_WIDTH,
              height: Math.ceil(size.height / scale),
              transform: `scale(${scale})`,
            }}
          />
        )}
        {failure && <p role="alert">作品无法读取：{failure}</p>}
      </div>
      <menu>
        <button type="button" onClick={restart}>
          重新开始
        </button>
      </menu>
    </section>
  )
}

function useSizeOf(element: RefObject<HTMLElement>) {
  const [size, setSize] = useState({ width: PAGE_WIDTH, height: 640 })
  useLayoutEffect(() => {
    if (!element.current) return
    const observer = new ResizeObserver(([entry]) => entry && setSize(entry.contentRect))
    observer.observe(element.current)
    return () => observer.disconnect()
  }, [element])
  return size
}
