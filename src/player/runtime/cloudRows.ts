import { toNumber } from '#base/values.ts'
import type { SelectedRows } from '#services/cloudDbClient.ts'

/** The rows as programs get them: lists of cells in the order of the columns. */
export const toRowLists = ({ columns, records }: SelectedRows): unknown[][] =>
  (records ?? []).map(({ values }) =>
    (columns ?? []).map(({ id, type }) => readCell(values[id], type)),
  )

/** Cells come as texts, whatever the type of their column. */
function readCell(cell: unknown, type: string): unknown {
  if (!cell) return ''
  if (type === 'number') return toNumber(cell)
  return type === 'boolean' ? cell === 'true' : cell
}
