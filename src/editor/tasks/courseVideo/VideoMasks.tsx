/*
 * Draws the layers over the lesson's video: the mark for a pause, the praise at the end and the
 * question before closing. They hold no state; the player picks the one to render, and the buttons
 * only call what they were given. The pause mask stays in the page while the video runs and just
 * loses a class, which lets the stylesheet fade it.
 */
import { KUXButton } from './KUXButton.tsx'

/** Over a video that stands still; it fades away when that goes on. */
export const PauseMask = ({ paused }: { paused: boolean }) => (
  <div className={`course-video-mask course-video-pause${paused ? ' paused' : ''}`}>
    <svg viewBox="0 0 64 64" width="64" height="64" aria-hidden="true">
      <circle cx="32" cy="32" r="32" fill="#fff" fillOpacity="0.9" />
      <path
        fill="#1c2024"
        d="M26 20.500v23a1.500 1.500 0 0 0 2.300 1.300l18-11.500a1.500 1.500 0 0 0 0-2.600l-18-11.500a1.500 1.500 0 0 0-2.300 1.300z"
      />
    </svg>
  </div>
)

interface EndProps {
  /**
   * Needn't rewind: play() on a video that has ended begins at the start, and its playing event
   * then removes the mask.
   */
  onReplay: () => void
  reportReplayClick?: string | undefined
}

export const EndMask = ({ onReplay, reportReplayClick }: EndProps) => (
  <div className="course-video-mask">
    <h2>恭喜你看完了本节课程</h2>
    <p>快去创作属于自己的作品吧！</p>
    <p>点击网页右上角的【保存】按钮，储存云端不丢失哦！</p>
    <button
      type="button"
      className="course-video-replay"
      data-report-click={reportReplayClick}
      onClick={onReplay}
    >
      再看一遍
    </button>
  </div>
)

interface QuestionProps {
  /** In whole percent. */
  remaining: number | undefined
  onLeave: () => void
  onStay: () => void
}

/**
 * The number goes into the text as it is, so it must come rounded. The primary button is the one
 * for staying.
 */
export const ClosingQuestion = ({ remaining, onLeave, onStay }: QuestionProps) => (
  <div className="course-video-mask">
    <svg viewBox="0 0 96 64" width="96" height="64" aria-hidden="true">
      <path d="M6 58h84" stroke="#fff" strokeOpacity="0.3" strokeWidth="4" strokeLinecap="round" />
      <path d="M20 56l20-32 13 19 7-9 16 22z" fill="#8fb6ff" />
      <path
        d="M40 24V6l16 6-16 6"
        fill="#ffcf5c"
        stroke="#ffcf5c"
        strokeWidth="3"
        strokeLinejoin="round"
      />
    </svg>
    <h2>真的不再坚持一下么？</h2>
    <p>还剩下{remaining}%就完成了</p>
    <div>
      <KUXButton type="secondary" margin="0 18px 0 0" onClick={onLeave}>
        坚持退出
      </KUXButton>
      <KUXButton type="primary" onClick={onStay}>
        继续学习
      </KUXButton>
    </div>
  </div>
)
