import type { ReactNode } from 'react'

import { classNames } from '../classNames.ts'

import './row.css'

const COLUMN_COUNT = 48

interface ToviRowProps {
  align?: 'top' | 'middle' | 'bottom'
  justify?: 'start' | 'center' | 'end' | 'space-between' | 'space-around'
  label?: string
  className?: string
  children?: ReactNode
}

export const ToviRow = ({ align, justify, label, className, children }: ToviRowProps) => (
  <div
    className={classNames(
      'tovi-row',
      align && `tovi-row-${align}`,
      justify && `tovi-row-${justify}`,
      className,
    )}
    data-row-label={label}
  >
    {children}
  </div>
)

interface ToviColProps {
  /** So many of the row's 48 columns, or a text with the percentage. */
  span?: number | string
  children?: ReactNode
}

/** Takes the space that is left, unless its span is a whole number of columns. */
export function ToviCol({ span, children }: ToviColProps) {
  const columns = typeof span === 'string' ? (COLUMN_COUNT * parseInt(span)) / 100 : span
  const hasSpan = columns !== undefined && !Number.isNaN(columns)
  const hasShare = Number.isInteger(columns) && columns! > 0 && columns! <= COLUMN_COUNT
  return (
    <div
      className={classNames('tovi-col', hasSpan && `tovi-col-${columns}`)}
      style={hasShare ? { flex: `0 0 ${(100 * columns!) / COLUMN_COUNT}%` } : undefined}
    >
      {children}
    </div>
  )
}
