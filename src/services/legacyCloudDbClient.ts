// The first generation of cloud tables, "cloud databases". It differs from the present one in small things
// that the service checks: bodies carry values as they are, while the signature covers their texts.
import { isEditorPlayer } from '#base/platform.ts'
import { toText } from '#base/values.ts'

import type { SelectedRows } from './cloudDbClient.ts'
import { dataOf } from './cloudReplies.ts'
import {
  callTable,
  countRequest,
  queryOf,
  rowsRequest,
  signedCondition,
} from './cloudTableRequests.ts'

/** Passed on as the program gave it. */
type Given = unknown

export const insertCloudDbRow = (databaseId: Given, values: Given[]): Promise<unknown> =>
  callTable(rowsRequest(pageEnv(), 'post', databaseId, 'insert', { values }), dataOf)

export function deleteCloudDbRows(
  databaseId: Given,
  columnId: Given,
  operator: Given,
  value: Given,
): Promise<unknown> {
  const data = queryOf({ column_id: columnId, op: operator, value })
  const signedForm = queryOf(signedCondition(columnId, operator, value))
  return callTable(rowsRequest(pageEnv(), 'put', databaseId, 'delete', data, signedForm), dataOf)
}

export function updateCloudDbRows(
  databaseId: Given,
  columnId: Given,
  operator: Given,
  value: Given,
  changedColumnId: Given,
  newValue: Given,
): Promise<unknown> {
  const data = queryOf(
    { column_id: columnId, op: operator, value },
    { column_id: changedColumnId, value: newValue },
  )
  const signedForm = queryOf(signedCondition(columnId, operator, value), {
    column_id: changedColumnId,
    value: toText(newValue),
  })
  return callTable(rowsRequest(pageEnv(), 'put', databaseId, 'update', data, signedForm), dataOf)
}

export function selectCloudDbRows(
  databaseId: Given,
  columnId: Given,
  operator: Given,
  value: Given,
): Promise<SelectedRows | undefined> {
  const data = queryOf({ op: operator, column_id: columnId, value })
  const signedForm = queryOf(signedCondition(columnId, operator, value))
  const request = rowsRequest(pageEnv(), 'post', databaseId, 'select', data, signedForm)
  return callTable(request, dataOf<SelectedRows>)
}

/** Counts the rows for "row", else the columns. */
export const countCloudDbRows = async (
  databaseId: Given,
  kind: Given,
): Promise<number | undefined> =>
  callTable(await countRequest(pageEnv(), databaseId, kind), dataOf<number>)

/** While an app is tried in the editor, it has data of its own. */
const pageEnv = () => (isEditorPlayer() ? 0 : 1)
