import { createContext, useContext, type ReactNode } from 'react'

import { classNames } from '../classNames.ts'

export const DragContext = createContext({ draggedItemIndex: -1 })

export const INDEX_ATTRIBUTE = 'data-tovi-draggable-index'

interface ToviDraggableProps {
  /** Its place in the list, from 0. */
  index: number
  children?: ReactNode
}

export function ToviDraggable({ index, children }: ToviDraggableProps) {
  const { draggedItemIndex } = useContext(DragContext)
  const classes = classNames('tovi-draggable', index === draggedItemIndex && 'dragged')
  return (
    <div className={classes} {...{ [INDEX_ATTRIBUTE]: index }}>
      {children}
    </div>
  )
}
