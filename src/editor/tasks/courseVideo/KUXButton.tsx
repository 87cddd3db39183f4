/*
 * Draws a button inside a wrapper, which takes the outer measures and holds the tooltip next to
 * the button. Type, size and state become class names for the stylesheet; colour, padding and
 * radius go on as inline styles. A text of exactly two Han characters gets a space between them,
 * other labels stay as they are.
 */
import type { CSSProperties, MouseEventHandler, ReactNode } from 'react'

import { classNames } from '#kit/classNames.ts'

import './KUXButton.css'

interface Props {
  type?: 'primary' | 'secondary' | 'danger' | 'transparent' | 'transparent-fb'
  size?: 'lg' | 'md' | 'sm' | 'esm' | 'custom'
  /**
   * Leaves the mouse handlers off and sets aria-disabled, not the disabled attribute, so the
   * button can still take the focus.
   */
  disable?: boolean
  isSelected?: boolean
  className?: string
  wrapClassName?: string
  id?: string
  bgColor?: string
  padding?: CSSProperties['padding']
  /**
   * Width, height and margin size the wrapper, not the button in it.
   */
  width?: CSSProperties['width']
  height?: CSSProperties['height']
  margin?: CSSProperties['margin']
  /**
   * Goes on both the wrapper and the button, so that their corners match.
   */
  borderRadius?: CSSProperties['borderRadius']
  /** Shown below while the pointer is over the button. */
  tooltip?: ReactNode
  /**
   * Ends up as data-report-click, on a disabled button as well.
   */
  dataReport?: string
  onClick?: MouseEventHandler
  onContextMenu?: MouseEventHandler
  onMouseEnter?: MouseEventHandler
  onMouseLeave?: MouseEventHandler
  children?: ReactNode
}

export function KUXButton({ type = 'transparent', size = 'md', disable = false, ...props }: Props) {
  const { width, height, margin, borderRadius, padding, bgColor } = props
  const { onClick, onContextMenu, onMouseEnter, onMouseLeave } = props
  return (
    <div
      className={classNames(props.wrapClassName, 'KUX-button-btn-wrap')}
      style={{ width, height, margin, borderRadius }}
    >
      <button
        type="button"
        id={props.id}
        className={classNames(
          props.isSelected && 'selected',
          props.className,
          'KUX-button-btn',
          disable && 'KUX-button-disabled',
          `KUX-button-${type}`,
          `KUX-button-size-${size}`,
        )}
        style={{ borderRadius, backgroundColor: bgColor, padding }}
        aria-disabled={disable}
        data-report-click={props.dataReport}
        {...(!disable && { onClick, onContextMenu, onMouseEnter, onMouseLeave })}
      >
        {spreadLabel(props.children)}
      </button>
      {props.tooltip && <div className="KUX-button-btn-tooltip">{props.tooltip}</div>}
    </div>
  )
}

/** Two characters stand apart, as on signs. */
const spreadLabel = (label: ReactNode) =>
  typeof label === 'string' ? label.replace(/^(\p{Script=Han})(\p{Script=Han})$/u, '$1 $2') : label
