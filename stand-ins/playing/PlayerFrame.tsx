import { forwardRef, useState } from 'react'

import { passTouchesOn } from './passTouchesOn.ts'

/** Works are drawn for a page of this width: the frame is enlarged or reduced as a whole. */
const PAGE_WIDTH = 360

interface PlayerFrameProps {
  address: string
  /** The size of the phone's screen. */
  size: { width: number; height: number }
  isHidden?: boolean
  onLoad?: () => void
}

export const PlayerFrame = forwardRef<HTMLIFrameElement, PlayerFrameProps>(function PlayerFrame(
  { address, size, isHidden, onLoad },
  frame,
) {
  const scale = size.width / PAGE_WIDTH
  const [passOn] = useState(passTouchesOn)
  return (
    <iframe
      ref={frame}
      title="手机"
      src={address}
      onLoad={onLoad}
      onTouchStart={passOn}
      onTouchMove={passOn}
      onTouchEnd={passOn}
      onTouchCancel={passOn}
      style={{
        width: PAGE_WIDTH,
        height: Math.ceil(size.height / scale),
        transform: `scale(${scale})`,
        visibility: isHidden ? 'hidden' : undefined,
      }}
    />
  )
})
