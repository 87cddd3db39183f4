import { useRef, type ReactNode, type RefObject } from 'react'

import { isMobileUserAgent } from '#base/platform.ts'
import { classNames } from '#kit/classNames.ts'

import './phone.css'
import { PhoneControls } from './PhoneControls.tsx'
import { PlayerFrame } from './PlayerFrame.tsx'
import { useEmulator } from './useEmulator.ts'
import type { PlayedWork } from './usePlayedWork.ts'
import { useSizeOf } from './useSizeOf.ts'
import { useVibration } from './useVibration.ts'

/** Less than the phone really leans, so that its screen stays legible. */
const SHOWN_TILT_DEGREES = 16

interface PhoneProps {
  played: PlayedWork
  frame: RefObject<HTMLIFrameElement>
  restart: () => void
  /** Shown while no work plays: on the screen, and below the phone. */
  children?: ReactNode
  tools?: ReactNode
}

export function Phone({ played, frame, restart, children, tools }: PhoneProps) {
  const { run, work, failure } = played
  const screen = useRef<HTMLDivElement>(null)
  const size = useSizeOf(screen)
  const emulator = useEmulator(frame)
  const { x, y } = emulator.tilt
  useVibration(screen, frame, run)
  const play = () => {
    // A real phone has sensors of its own.
    const options = { ...work, shouldOpenEmulator: !isMobileUserAgent() }
    frame.current?.contentWindow?.postMessage({ type: 'run', options }, '/')
  }
  const shake = () => {
    emulator.shake()
    const turns = [0, -5, 5, -5, 5, 0].map((degrees) => ({ rotate: `${degrees}deg` }))
    screen.current?.animate(turns, 400)
  }
  return (
    <section className="phone">
      <div
        className="phone-screen"
        ref={screen}
        style={{
          transform: `perspective(1200px) rotateX(${-y * SHOWN_TILT_DEGREES}deg) rotateY(${x * SHOWN_TILT_DEGREES}deg)`,
        }}
      >
        {children}
        {work && (
          <PlayerFrame
            key={run}
            ref={frame}
            address="/editor-player.html"
            size={size}
            onLoad={play}
          />
        )}
        {failure && <p role="alert">作品无法读取：{failure}</p>}
      </div>
      <div className="below-phone">
        {/* It keeps its place while a work plays, and the phone its size. */}
        {tools && <div className={classNames('phone-tools', work && 'away')}>{tools}</div>}
        {(work || !tools) && (
          <PhoneControls work={work} emulator={emulator} shake={shake} restart={restart} />
        )}
      </div>
    </section>
  )
}
