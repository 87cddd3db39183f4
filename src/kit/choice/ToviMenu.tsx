/*
 * Draws a menu whose items may sit at any depth. A click runs from the item's report through the
 * context to onClick, so items need no handler of their own.
 */
import { createContext, useContext, type ReactNode } from 'react'

import type { ChoiceValue } from './choiceValue.ts'

import './choices.css'
import './menu.css'

interface ToviMenuProps<Value> {
  onClick?: (value: Value) => void
  children?: ReactNode
}

/**
 * Outside a ToviMenu the context is undefined, and a click on an item does nothing.
 */
const MenuContext = createContext<((value: ChoiceValue) => void) | undefined>(undefined)

export const ToviMenu = <Value extends ChoiceValue>({
  onClick,
  children,
}: ToviMenuProps<Value>) => (
  <div className="tovi-menu">
    <MenuContext.Provider value={(value) => onClick?.(value as Value)}>
      {children}
    </MenuContext.Provider>
  </div>
)

interface ToviMenuItemProps {
  /** An item without one does nothing. */
  value?: ChoiceValue
  children?: ReactNode
}

export function ToviMenuItem({ value, children }: ToviMenuItemProps) {
  const onClick = useContext(MenuContext)
  const report = () => {
    // Compared with undefined, not for truth, so that 0 and an empty text are reported too.
    if (value !== undefined) onClick?.(value)
  }
  return (
    <button type="button" className="tovi-menu-item" onClick={report}>
      {children}
    </button>
  )
}
