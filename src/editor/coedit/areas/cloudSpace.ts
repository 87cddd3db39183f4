// What the project's data in the cloud look like.
import {
  asyncUpdateCloudDictKeysDetail,
  asyncUpdateCloudDictList,
  asyncUpdateCloudTableColumnsDetail,
  asyncUpdateCloudTableList,
  updateCloudTableData,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import type { CloudColumn, CloudDictKey, CloudTable, CloudTableRow } from '#editor/store/records.ts'

import { copyShared, findRecord, send, type ServerOp, setOp } from './sharedValues.ts'

/**
 * Shared paths need the id as a string; on the way back it is turned into a number for the store.
 */
type Id = number | string

export const cloudSpace = {
  clientOp: {
    // The whole list of keys is set as one value, so the caller must pass all of them, not just
    // those that changed.
    updateCloudDictKeys: (id: Id, keys: readonly CloudDictKey[]): void =>
      send(setOp(['cloudDictKeysList', String(id)], keys)),
    updateCloudTableColumns(id: Id, columns: readonly CloudColumn[]): void {
      // Every editor that gets the columns also puts them into the list of tables.
      const table = findRecord(['cloudTableList'], id)
      // Both places are set in the same send; a table that isn't in the list gives null for the
      // second.
      send(
        setOp(['cloudTableColumnList', String(id)], columns),
        table ? setOp([...table, 'columns'], columns) : null,
      )
    },
    updateCloudTableData: (id: Id, rows: readonly CloudTableRow[]): void =>
      send(setOp(['cloudTableDataList', String(id)], rows)),
    updateCloudDictList: (list: readonly { id: Id; name?: string }[]): void =>
      send(setOp(['cloudDictList'], list)),
    updateCloudTableList: (list: readonly CloudTable[]): void =>
      send(setOp(['cloudTableList'], list)),
  },

  serverOp: {
    drop({ path }) {
      const [list, key] = path as string[]
      const showList = lists[list!]
      // However deep the change lies, the whole list is shown anew: a drop at ['cloudTableList',
      // 0, 'columns'] passes on all tables.
      if (showList) dispatchEditorAction(showList(copyShared([list!])!))
      // Details are taken only when the value of one id is set as a whole:
      // ['cloudTableColumnList', '12'] gives the columns of 12, while a deeper path does nothing
      // here.
      const showDetail = path.length === 2 && details[list!]
      if (showDetail) dispatchEditorAction(showDetail(copyShared(path)!, Number(key)))
    },
  } satisfies ServerOp,
}

type Action = Parameters<typeof dispatchEditorAction>[0]

/**
 * The keys here and in the details differ, so one drop leads to one action at most, and to none
 * for other parts of the project. The never parameter lets functions for different kinds of list
 * share a table.
 */
const lists: Readonly<Record<string, (list: never) => Action>> = {
  cloudDictList: (list: { id: Id }[]) => asyncUpdateCloudDictList(list, false),
  cloudTableList: (list: CloudTable[]) => asyncUpdateCloudTableList(list, false),
}
const details: Readonly<Record<string, (detail: never, id: number) => Action>> = {
  cloudDictKeysList: (keys: CloudDictKey[], id) => asyncUpdateCloudDictKeysDetail(id, keys, false),
  cloudTableColumnList: (columns: CloudColumn[], id) =>
    asyncUpdateCloudTableColumnsDetail(id, columns, false),
  cloudTableDataList: (rows: CloudTableRow[], id) => updateCloudTableData(id, rows),
}
