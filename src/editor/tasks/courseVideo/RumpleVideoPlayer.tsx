/*
 * Plays a video in a window over the page that can be dragged by its title and resized at its
 * edges. The pointer events go to useWindowBox, whose box gives the window its size and place. The
 * video's own events keep the state that picks the mask above it: the end, the question before
 * closing, or the pause mark. Closing asks first or goes straight to the callbacks; the component
 * doesn't take itself off the page.
 */
import 'media-chrome/lang/zh-CN.js'
import {
  MediaControlBar,
  MediaController,
  MediaDurationDisplay,
  MediaFullscreenButton,
  MediaMuteButton,
  MediaPlayButton,
  MediaTimeDisplay,
  MediaTimeRange,
  MediaVolumeRange,
} from 'media-chrome/react'
import { setLanguage } from 'media-chrome/utils/i18n.js'
import { type MouseEvent, type PointerEvent, useEffect, useRef, useState } from 'react'

import { useWindowBox } from './useWindowBox.ts'
import { ClosingQuestion, EndMask, PauseMask } from './VideoMasks.tsx'
import type { ResizeDirection } from './windowBox.ts'

import './courseVideo.css'

// Names the controls, as the texts around them do, whatever the browser speaks.
setLanguage('zh-CN')

export interface VideoWindowProps {
  title?: string
  videoSrc?: string
  autoPlay?: boolean
  zIndex?: number
  /**
   * Called once after mounting, before autoplay is tried, with the callback from the first render.
   */
  getPlayerRef?: (player: HTMLVideoElement) => void
  /**
   * Comes after getPlayerRef and doesn't wait for the video to load or begin.
   */
  onPlayerInit?: () => void
  /**
   * Only passes the press on: pausing or hiding is up to the receiver.
   */
  onMinimizeBtnClick?: (player: HTMLVideoElement) => void
  onClose?: (player: HTMLVideoElement) => void
  /** Hears before `onClose` how far one has watched, in seconds. */
  reportMaxWatchTimeRepo?: (seconds: number) => void
  useConfirmMask?: boolean
  /** From this share of the video on, 0 to 1, closing asks no more. */
  confirmPercent?: number
  onConfirmMaskShow?: () => void
  onConfirmCancel?: () => void
  reportMiniClick?: string
  reportCloseClick?: string
  reportReplayClick?: string
}

/**
 * Each name serves twice: as the class that places the edge and as the direction given to resize.
 */
const DIRECTIONS: ResizeDirection[] = [
  'top',
  'right',
  'bottom',
  'left',
  'topRight',
  'bottomRight',
  'bottomLeft',
  'topLeft',
]

/** A video that plays over the page. Whoever shows it removes it when `onClose` asks for that. */
export function RumpleVideoPlayer(props: VideoWindowProps) {
  // No share is above Infinity, so without a confirmPercent the question isn't skipped for being
  // near the end.
  const { title, videoSrc, autoPlay = false, zIndex = 1, confirmPercent = Infinity } = props
  const root = useRef<HTMLDivElement>(null)
  const player = useRef<HTMLVideoElement>(null)
  // A ref, since it changes with each time update and nothing on the screen depends on it.
  const maxWatchTime = useRef(0)
  const { box, drag, resize } = useWindowBox()
  const isFullscreen = useIsFullscreen(root)
  // Starts from the wish to autoplay, so the pause mark doesn't flash up first. If the browser
  // refuses, the effect below sets it right.
  const [paused, setPaused] = useState(!autoPlay)
  // Set at the end of the video unless the root is hidden at that moment; playing or seeking takes
  // it back.
  const [showEndedMask, setShowEndedMask] = useState(false)
  const [closingConfirm, setClosingConfirm] = useState<{ remaining: number }>()

  // Keeps the props of the first render for the effect, which runs on mounting only. Later changes
  // to autoPlay or these callbacks have no effect there.
  const atMount = useRef(props)
  useEffect(() => {
    const { getPlayerRef, onPlayerInit } = atMount.current
    const video = player.current!
    getPlayerRef?.(video)
    // Browsers may refuse to begin by themselves.
    if (atMount.current.autoPlay) video.play().catch(() => setPaused(video.paused))
    onPlayerInit?.()
  }, [])

  // The way out both for closing without a question and for leaving from the question.
  const close = () => {
    props.reportMaxWatchTimeRepo?.(maxWatchTime.current)
    props.onClose?.(player.current!)
  }
  const askToClose = () => {
    const { readyState, currentTime, duration } = player.current!
    // With a confirmPercent of 0.8, 540 of 600 seconds give 0.9 and close at once; exactly 0.8
    // still asks. Before the duration is known it is NaN, and the comparison is false.
    const isNearEnd = currentTime / duration > confirmPercent
    // A video without metadata has no share to show, so closing doesn't ask. Pressing close again
    // while the question stands also closes.
    if (!readyState || closingConfirm || !props.useConfirmMask || isNearEnd) return close()
    props.onConfirmMaskShow?.()
    // This also sets paused, but the question is chosen before the pause mask and stays visible.
    player.current!.pause()
    // At 150 of 600 seconds this is 75. A duration of 0 or Infinity makes NaN, which becomes 0.
    setClosingConfirm({ remaining: Math.round(((duration - currentTime) / duration) * 100) || 0 })
  }
  // Play is called even if the video stood still before the question came up.
  const stay = () => {
    props.onConfirmCancel?.()
    setClosingConfirm(undefined)
    void player.current!.play()
  }
  // The controls take clicks of a mouse alone, but a finger presses the play mark, too.
  const playByFinger = ({ nativeEvent }: MouseEvent) => {
    // React types a click as a mouse event, but browsers send a pointer event that names the
    // device. Where that is missing, nothing happens here.
    const { pointerType } = nativeEvent as globalThis.PointerEvent
    // A touch only starts the video; while it plays, the tap is left to the controls.
    if (pointerType === 'touch' && paused) void player.current!.play()
  }
  const dragByTitle = (event: PointerEvent) => {
    // The header's buttons lie within the drag area: a press on them must stay a click and not
    // begin a drag.
    if (!(event.target as Element).closest('button')) drag(event)
  }

  return (
    <div ref={root} className="KUX-rumple-video-player-video_container" style={{ zIndex }}>
      <div
        className="KUX-rumple-video-player-draggable"
        style={{
          width: box.width,
          height: box.height,
          transform: `translate(${box.x}px, ${box.y}px)`,
        }}
      >
        <div className="KUX-rumple-video-player-video_wrap">
          <header
            className="KUX-rumple-video-handler KUX-rumple-video-player-video_header"
            onPointerDown={dragByTitle}
            onContextMenu={(event) => event.preventDefault()}
          >
            <span>{title}</span>
            <button
              type="button"
              className="KUX-rumple-video-player-mini_btn"
              aria-label="最小化"
              data-report-click={props.reportMiniClick}
              onClick={() => props.onMinimizeBtnClick?.(player.current!)}
            >
              <Mark d="M4 12h16" />
            </button>
            <button
              type="button"
              className="KUX-rumple-video-player-close_btn"
              aria-label="关闭"
              data-report-click={props.reportCloseClick}
              onClick={askToClose}
            >
              <Mark d="M6 6l12 12M18 6L6 18" />
            </button>
          </header>
          <MediaController>
            <video
              ref={player}
              slot="media"
              src={videoSrc}
              playsInline
              onClick={playByFinger}
              onPlay={() => setPaused(false)}
              onPause={() => setPaused(true)}
              onPlaying={() => setShowEndedMask(false)}
              onSeeking={() => setShowEndedMask(false)}
              onEnded={() => setShowEndedMask(root.current!.style.display !== 'none')}
              onTimeUpdate={({ currentTarget: { currentTime } }) => {
                // A jump back doesn't lower it, a jump ahead raises it: it is the furthest point
                // reached, not the time spent watching.
                maxWatchTime.current = Math.max(maxWatchTime.current, currentTime)
              }}
            />
            {showEndedMask ? (
              <EndMask
                onReplay={() => void player.current!.play()}
                reportReplayClick={props.reportReplayClick}
              />
            ) : closingConfirm ? (
              <ClosingQuestion {...closingConfirm} onLeave={close} onStay={stay} />
            ) : (
              <PauseMask paused={paused} />
            )}
            <MediaControlBar {...{ noautohide: !isFullscreen }}>
              <MediaPlayButton />
              <MediaTimeRange />
              <MediaTimeDisplay />
              <span>/</span>
              <MediaDurationDisplay />
              <MediaMuteButton />
              <MediaVolumeRange />
              <MediaFullscreenButton />
            </MediaControlBar>
          </MediaController>
        </div>
        {DIRECTIONS.map((direction) => (
          <span
            key={direction}
            className={`course-video-edge ${direction}`}
            onPointerDown={(event) => resize(event, direction)}
          />
        ))}
      </div>
    </div>
  )
}

/**
 * Takes its colour from the button's text and is hidden from screen readers, as the buttons have
 * labels of their own.
 */
const Mark = ({ d }: { d: string }) => (
  <svg viewBox="0 0 24 24" width="18" height="18" aria-hidden="true">
    <path d={d} fill="none" stroke="currentColor" strokeWidth="2" strokeLinecap="round" />
  </svg>
)

/** Whether a part of the element fills the screen. */
function useIsFullscreen(element: { current: Element | null }): boolean {
  const [isFullscreen, setIsFullscreen] = useState(false)
  useEffect(() => {
    // Without a fullscreen element this is contains(null), which is false. The control bar uses
    // the result: it may hide itself only in fullscreen.
    const note = () =>
      setIsFullscreen(Boolean(element.current?.contains(document.fullscreenElement)))
    document.addEventListener('fullscreenchange', note)
    // Needs the very function that was added, or the listener would outlive the window.
    return () => document.removeEventListener('fullscreenchange', note)
  }, [element])
  return isFullscreen
}
