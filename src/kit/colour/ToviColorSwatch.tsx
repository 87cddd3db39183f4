/*
 * Draws one colour as a button that reports its colour text unchanged when clicked. Transparent is
 * settled first: such a swatch gets the bias mark, and it shows no tick even when selected, though
 * it still has the 'selected' class. The white class is tried only for the others.
 */
import { isTransparentColor, isWhiteColor } from '#base/colours.ts'

import { classNames } from '../classNames.ts'
import { IconFont } from '../IconFont.tsx'

import './swatch.css'

interface ToviColorSwatchProps {
  color: string
  selected?: boolean
  className?: string
  onClick?: (color: string) => void
}

export function ToviColorSwatch({ color, selected, className, onClick }: ToviColorSwatchProps) {
  const isTransparent = isTransparentColor(color)
  const classes = classNames(
    'color-palette-block',
    selected && 'selected',
    className,
    isTransparent && 'color-palette-transparent-block',
    !isTransparent && isWhiteColor(color) && 'color-palette-white-block',
  )
  return (
    <button
      type="button"
      className={classes}
      style={{ background: color }}
      aria-label={color}
      onClick={() => onClick?.(color)}
    >
      {isTransparent && <span className="tovi-palette-bias" />}
      {selected && !isTransparent && (
        <IconFont type="icon-selected" className="tovi-palette-icon-selected" />
      )}
    </button>
  )
}
