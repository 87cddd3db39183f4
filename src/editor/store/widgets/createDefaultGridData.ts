/*
 * Builds a table of two columns and two empty rows, whose cells are keyed by the column ids of the
 * header.
 */
import { generateId } from '#base/ids.ts'
import type { GridRecord } from '#work/records.ts'

const COLUMN_WIDTH = 407

/** The table that a new table widget begins with. */
export function createDefaultGridData(): Pick<GridRecord, 'header' | 'data'> {
  const [first, second] = [generateId('COLUMN'), generateId('COLUMN')]
  // Called once per row, so that the two rows get separate ids.
  const createRow = () => ({ rowId: generateId('ROW'), [first]: '', [second]: '' })
  return {
    header: {
      [first]: { field: '第1列', width: COLUMN_WIDTH },
      [second]: { field: '第2列', width: COLUMN_WIDTH },
    },
    data: [createRow(), createRow()],
  }
}
