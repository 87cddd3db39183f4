import { type KeyboardEventHandler, type ReactNode, useCallback, useEffect, useRef } from 'react'

import { BLOCKS_LAYER, Tamber } from '#editor/editor.ts'
import { useEscape } from '#kit/useEscape.ts'
import { useFocusInside } from '#kit/useFocusInside.ts'
import { usePlaced } from '#kit/usePlaced.ts'

interface PopUpProps {
  left: number
  top: number
  close: () => void
  onKeyDown?: KeyboardEventHandler
  children: ReactNode
}

/** At that place of the page, or as near as it fits. */
export function PopUp({ left, top, close, onKeyDown, children }: PopUpProps) {
  const root = useRef<HTMLDivElement>(null)
  const place = useCallback(
    ({ style, offsetWidth, offsetHeight }: HTMLElement) => {
      style.left = `${Math.max(EDGE, Math.min(left, window.innerWidth - offsetWidth - EDGE))}px`
      style.top = `${Math.max(EDGE, Math.min(top, window.innerHeight - offsetHeight - EDGE))}px`
    },
    [left, top],
  )
  usePlaced(root, true, place)
  useEscape(close)
  // So whatever closes the menus of the blocks closes this, too, also where the card has opened it.
  useEffect(() => {
    const { runtime_data } = Tamber
    runtime_data.hide_chaff_effects = [...runtime_data.hide_chaff_effects, close]
    return () => {
      runtime_data.hide_chaff_effects = runtime_data.hide_chaff_effects.filter(
        (effect) => effect !== close,
      )
    }
  }, [close])
  useFocusInside(root)
  return (
    <div ref={root} className={`pop-up ${BLOCKS_LAYER}`} tabIndex={-1} onKeyDown={onKeyDown}>
      {children}
    </div>
  )
}

const EDGE = 8
