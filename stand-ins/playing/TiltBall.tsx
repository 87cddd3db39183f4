import type { KeyboardEvent, PointerEvent } from 'react'

import type { Tilt } from './useEmulator.ts'

const arrows: Record<string, Tilt> = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
}

/** The phone leans to where the ball is pulled, and lies flat again when it is let go. */
export function TiltBall({ tilt, hold }: { tilt: Tilt; hold: (tilt: Tilt) => void }) {
  const pull = ({ currentTarget, clientX, clientY }: PointerEvent) => {
    const { left, top, width, height } = currentTarget.getBoundingClientRect()
    const x = (clientX - left - width / 2) / width
    const y = (clientY - top - height / 2) / height
    const distance = Math.max(1, Math.hypot(x, y))
    hold({ x: x / distance, y: y / distance })
  }
  const letGo = () => hold({ x: 0, y: 0 })
  const pressArrow = (event: KeyboardEvent) => {
    const towards = arrows[event.key]
    if (!towards) return
    event.preventDefault()
    hold(towards)
  }
  return (
    <button
      type="button"
      className="tilt"
      aria-label="倾斜"
      title="拖动小球，让手机倾斜"
      onPointerDown={(event) => {
        event.currentTarget.setPointerCapture(event.pointerId)
        pull(event)
      }}
      onPointerMove={(event) => {
        if (event.currentTarget.hasPointerCapture(event.pointerId)) pull(event)
      }}
      onPointerUp={letGo}
      onPointerCancel={letGo}
      onKeyDown={pressArrow}
      onKeyUp={letGo}
      onBlur={letGo}
    >
      <span style={{ transform: `translate(${tilt.x * 11}px, ${tilt.y * 11}px)` }} />
    </button>
  )
}
