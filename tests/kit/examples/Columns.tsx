/*
 * Draws each entry of `ROWS` as a row with captioned cells.
 */
import { ToviCol, ToviRow } from '#kit/surfaces/ToviRow.tsx'

/**
 * Strings are captioned as percentages, numbers as they are. An undefined span takes what the
 * others leave.
 */
const ROWS: (number | string | undefined)[][] = [
  [24, 24],
  ['25', '50', '25'],
  [8, undefined, 8],
  ['33', '33', '33'],
]

export const Columns = () =>
  ROWS.map((spans, row) => (
    <ToviRow key={row} align="middle">
      {spans.map((span, index) => (
        <ToviCol key={index} span={span}>
          <div className="example-cell">{typeof span === 'string' ? `${span}%` : span}&nbsp;</div>
        </ToviCol>
      ))}
    </ToviRow>
  ))
