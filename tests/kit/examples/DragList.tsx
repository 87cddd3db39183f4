/*
 * Keeps the order of the rows in state and changes it when a drag ends.
 */
import { useState } from 'react'

import { ToviDragContext, type DragResult } from '#kit/dragList/ToviDragContext.tsx'
import { ToviDraggable } from '#kit/dragList/ToviDraggable.tsx'

const SCREENS = ['首页', '选关', '游戏', '商店', '排行榜', '设置', '帮助', '关于']

export function DragList() {
  const [screens, setScreens] = useState(SCREENS)
  const move = ({ sourceIndex, destinationIndex }: DragResult) => {
    // A negative index would make `splice` count from the end and move the wrong row.
    if (sourceIndex < 0) return
    const moved = [...screens]
    // The inner `splice` runs first, so the destination counts without the moved row: 2 to 3 turns
    // a b c d e into a b d c e.
    moved.splice(destinationIndex, 0, ...moved.splice(sourceIndex, 1))
    setScreens(moved)
  }
  return (
    <ToviDragContext className="example-list" onDragEnd={move}>
      {screens.map((screen, index) => (
        <ToviDraggable key={screen} index={index}>
          <div className="example-item">{screen}</div>
        </ToviDraggable>
      ))}
    </ToviDragContext>
  )
}
