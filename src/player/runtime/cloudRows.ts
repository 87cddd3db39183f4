import { toNumber, toText } from '#base/values.ts'
import type { SelectedRows } from '#services/cloudDbClient.ts'

/** Programs name columns by id or by name; ids come as numbers or as texts. */
export function findCloudColumn<Column extends { id: unknown; name: unknown }>(
  columns: Column[],
  column: unknown,
): Column | undefined {
  const wanted = toText(column)
  return (
    columns.find(({ id }) => toText(id) === wanted) ??
    columns.find(({ name }) => toText(name) === wanted)
  )
}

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
