import { createReferences, readIds } from './cloudReferences.ts'
import { accept, done, refuse, type Service, type ServiceRequest } from './server.ts'
import { bodyText, signed } from './signatures.ts'

interface Column {
  id: string
  name: string
  type: 'text' | 'number' | 'boolean'
}

interface Row {
  record_id: number
  /** By the ids of the columns; each is a text. */
  values: Record<string, string>
}

interface Change {
  querys: { querys: [{ column_id: string; op: string; value: unknown }] }
  values: [{ column_id: string; value: string }]
}

interface Table {
  name: string
  /** Behind a cloud database widget; all others are in somebody's cloud space. */
  isDatabase?: boolean
  isOfOthers?: boolean
  columns: Column[]
  /** The cells of its first rows. */
  rows: string[][]
}

/** Users make their tables in the editor; here these are there from the start. */
const TABLES: Record<string, Table> = {
  7: {
    name: '朋友',
    isDatabase: true,
    columns: [
      { id: '71', name: '姓名', type: 'text' },
      { id: '72', name: '年龄', type: 'number' },
      { id: '73', name: '会员', type: 'boolean' },
    ],
    rows: [],
  },
  // The guest book among the samples.
  8: {
    name: '留言簿',
    columns: [
      { id: '81', name: '署名', type: 'text' },
      { id: '82', name: '留言', type: 'text' },
      { id: '83', name: '印章', type: 'text' },
      { id: '84', name: '日期', type: 'text' },
    ],
    rows: [
      ['老板阿松', '欢迎来到松果小屋。走之前，给后来的人留一句话吧。', '松果', '3月1日'],
      ['小满', '早上推开窗，云就在脚下。', '雪山', '3月8日'],
      ['林叔', '姜茶很暖，下次带老伴一起来。', '热茶', '3月15日'],
      ['小骆', '背包留在门口，先看了半小时的山。', '雪山', '3月19日'],
      ['团团，六岁', '我数到了一百零三颗星星！', '星星', '3月22日'],
    ],
  },
  9: {
    name: '山中天气',
    isOfOthers: true,
    columns: [
      { id: '91', name: '日期', type: 'text' },
      { id: '92', name: '天气', type: 'text' },
    ],
    rows: [
      ['3月1日', '晴'],
      ['3月2日', '大雾'],
    ],
  },
}

const MAX_COUNT = 20
const UNKNOWN_TABLE = refuse(40400926, '数据源不存在')

export const cloudTables: Service = () => {
  const tables: Record<string, Table> = structuredClone(TABLES)
  const references = createReferences('db_ids')
  const rowsOfTables = new Map<string, Row[]>()
  let rowCount = 0

  const newRow = (columns: Column[], cells: (string | number)[]): Row => {
    const values = columns.map(({ id }, index) => [id, String(cells[index] ?? '')])
    return { record_id: ++rowCount, values: Object.fromEntries(values) }
  }

  const onRowsOfTable =
    (answer: (rows: Row[], columns: Column[], request: ServiceRequest) => unknown) =>
    (request: ServiceRequest) => {
      const { names, headers } = request
      const table = tables[names.id ?? '']
      if (!table) return UNKNOWN_TABLE
      // Apps that are tried in the editor have data of their own.
      const name = `${headers.get('env') ?? 1} ${names.id}`
      const rows = rowsOfTables.get(name) ?? table.rows.map((cells) => newRow(table.columns, cells))
      rowsOfTables.set(name, rows)
      return answer(rows, table.columns, request)
    }
  const onTable = (
    textOf: (request: ServiceRequest) => string,
    answer: Parameters<typeof onRowsOfTable>[0],
  ) => signed(textOf, onRowsOfTable(answer))

  /** Answers for the rows that the request chooses. */
  const onRows = (
    answer: (chosen: Row[], rows: Row[], columns: Column[], change: Change) => unknown,
  ) =>
    onTable(bodyText, (rows, columns, { json }) => {
      const change = json() as Change
      const { column_id, op, value } = change.querys.querys[0]
      const column = columns.find(({ id }) => id === String(column_id))
      const matches = comparisons[op]
      if (!column || !matches) return refuse(40400917, '列为空或不存在')
      const valueOf = (cell: unknown) => (column.type === 'number' ? Number(cell) : String(cell))
      const chosen = rows.filter(({ values }) =>
        matches(valueOf(values[column.id]), valueOf(value)),
      )
      return accept(answer(chosen, rows, columns, change) ?? null)
    })

  const idText = ({ names }: ServiceRequest) => `id=${names.id}`
  const sendRows = (records: Row[]) => done({ records: records.slice(0, 500) })

  const listTables = ({ query }: ServiceRequest) => {
    const workId = query.get('work_id')
    const isListed = ([id, table]: [string, Table]) => {
      if (query.get('type') !== '1') return table.isDatabase
      return workId ? references.ofWork(workId).has(Number(id)) : isOwnInSpace(table)
    }
    return done(
      Object.entries(tables)
        .filter(isListed)
        .map(([id, { name, columns }]) => ({
          id: Number(id),
          name,
          primary_column: columns[0]?.name,
          columns,
        })),
    )
  }

  return {
    'POST /velamin/clouddb/runtime/:id/insert': onTable(bodyText, (rows, columns, { json }) => {
      const { values } = json() as { values: (string | number)[] }
      rows.push(newRow(columns, values))
      return accept(values.length > columns.length ? '插入数据与列属性不匹配' : null)
    }),
    'PUT /velamin/clouddb/runtime/:id/delete': onRows((chosen, rows) => {
      rows.splice(0, rows.length, ...rows.filter((row) => !chosen.includes(row)))
    }),
    'PUT /velamin/clouddb/runtime/:id/update': onRows((chosen, _, __, { values }) => {
      for (const row of chosen) row.values[values[0].column_id] = String(values[0].value)
    }),
    'POST /velamin/clouddb/runtime/:id/select': onRows((records, _, columns) => ({
      columns,
      records,
    })),
    'GET /velamin/clouddb/runtime/:id/count': onTable(
      (request) => `${idText(request)}&type=${request.query.get('type')}`,
      (rows, columns, { query }) =>
        accept(query.get('type') === 'RECORD' ? rows.length : columns.length),
    ),
    'GET /velamin/clouddb/runtime/:id/list': onTable(
      (request) => `${idText(request)}&limit=500&offset=0`,
      (records) => accept({ records: records.slice(0, 500) }),
    ),
    'PUT /velamin/clouddb/v2/runtime/:id/clear': onTable(idText, (rows) =>
      accept(rows.splice(0).length),
    ),
    'GET /velamin/clouddb/v2/runtime/list': signed(
      ({ query }) => `ids=[${query.get('db_ids')}]`,
      ({ query }) => {
        const ids = readIds(query, 'db_ids')
        return accept(ids.flatMap((id) => (tables[id] ? { columns: tables[id].columns } : [])))
      },
    ),

    'GET /velamin/clouddb/user/list': listTables,
    'GET /velamin/clouddb/user/list/detail': listTables,
    'GET /velamin/clouddb/:id/data_list': onRowsOfTable(sendRows),
    'GET /velamin/clouddb/v2/:id/data_list': onTable(idText, sendRows),
    'GET /velamin/clouddb/v2/:id/detail': onRowsOfTable((_, columns) => done({ columns })),
    'POST /velamin/clouddb/v2/copy': ({ query }) => {
      const ids = readIds(query, 'db_ids')
      if (Object.values(tables).filter(isOwnInSpace).length + ids.length > MAX_COUNT) {
        return refuse(40400927, '超过最大数据库数量')
      }
      const copies = ids.map((id) => {
        const original = tables[id]
        if (!original) return [id, 'DB_NOT_EXIST']
        const copyId = 100 + Object.keys(tables).length
        tables[copyId] = { ...original, isOfOthers: false }
        return [id, copyId]
      })
      return done(Object.fromEntries(copies))
    },
    'PUT /velamin/clouddb/migrate': () => done(),
    'PUT /velamin/clouddb/:id': ({ names, json }) => {
      const table = tables[names.id ?? '']
      if (!table) return UNKNOWN_TABLE
      table.name = (json() as Table).name
      return done({ id: Number(names.id), name: table.name })
    },
    'POST /velamin/clouddb/reference': references.add,
    'DELETE /velamin/clouddb/reference/batch': references.remove,
    'DELETE /velamin/clouddb/reference': () => done(),
  }
}

const isOwnInSpace = ({ isDatabase, isOfOthers }: Table) => !isDatabase && !isOfOthers

type Cell = string | number

const comparisons: Record<string, (cell: Cell, value: Cell) => boolean> = {
  EQ: (cell, value) => cell === value,
  NEQ: (cell, value) => cell !== value,
  LT: (cell, value) => cell < value,
  LTE: (cell, value) => cell <= value,
  GT: (cell, value) => cell > value,
  GTE: (cell, value) => cell >= value,
}
