import { useRef, useState, type PointerEvent } from 'react'

import { formatIntlMessage } from '#editor/editor.ts'
import { IconFont } from '#kit/IconFont.tsx'
import type { ComponentRecord } from '#work/componentRecords.ts'
import type { Position } from '#work/records.ts'
import { SCREEN_HEIGHT, SCREEN_WIDTH } from '#work/widgetTypes.ts'

import { isDrawerOpen } from '../work/changeWidget.ts'
import { addWidget } from './addWidget.ts'
import { followPointer } from './followPointer.ts'

interface TileProps {
  component: ComponentRecord
  onChoose: () => void
}

/** Brings a new widget: one presses it, or pulls it to its place on the phone. */
export function Tile({ component, onChoose }: TileProps) {
  const [way, setWay] = useState<Position>()
  const isPulled = useRef(false)
  const add = async (middle?: Position) => {
    await addWidget(component, middle)
    // Else its blocks are there already.
    if (!isDrawerOpen()) onChoose()
  }
  const pull = (event: PointerEvent<HTMLElement>) => {
    isPulled.current = false
    const follow = (x: number, y: number) => {
      isPulled.current ||= Math.hypot(x, y) > SHORTEST_PULL
      setWay({ x, y })
    }
    followPointer(event, follow, (last) => {
      setWay(undefined)
      if (!last || !isPulled.current) return
      // The menu that it comes from waits for a click.
      document.body.click()
      const middle = findOnPhone(last)
      if (middle) void add(middle)
    })
  }
  return (
    <button
      type="button"
      className="tile"
      style={way && { translate: `${way.x}px ${way.y}px` }}
      onPointerDown={pull}
      onClick={() => {
        // A mouse clicks at the end of a pull, too.
        if (!isPulled.current) void add()
        isPulled.current = false
      }}
    >
      <IconFont type={component.icon} />
      {formatIntlMessage(component.previewAreaWidgetTitle)}
    </button>
  )
}

/** A press may slip. */
const SHORTEST_PULL = 40

/** In the measure of the phone's screen. */
function findOnPhone({ clientX, clientY }: MouseEvent): Position | undefined {
  const screen = document.getElementById('TOVI_APP_ZONE')!.getBoundingClientRect()
  const x = ((clientX - screen.left) * SCREEN_WIDTH) / screen.width
  const y = ((clientY - screen.top) * SCREEN_HEIGHT) / screen.height
  const isThere = x >= 0 && x <= SCREEN_WIDTH && y >= 0 && y <= SCREEN_HEIGHT
  return isThere ? { x, y } : undefined
}
