import { accept, refuse, type Service, type ServiceRequest } from './server.ts'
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
  columns: Column[]
  /** The cells of its first rows. */
  rows: string[][]
}

/** Users make their tables in the editor; here these are there from the start. */
const TABLES: Record<string, Table> = {
  7: {
    columns: [
      { id: '71', name: '姓名', type: 'text' },
      { id: '72', name: '年龄', type: 'number' },
      { id: '73', name: '会员', type: 'boolean' },
    ],
    rows: [],
  },
  // The guest book among the samples.
  8: {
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
}

export const cloudTables: Service = () => {
  const rowsOfTables = new Map<string, Row[]>()
  let rowCount = 0

  const newRow = (columns: Column[], cells: (string | number)[]): Row => {
    const values = columns.map(({ id }, index) => [id, String(cells[index] ?? '')])
    return { record_id: ++rowCount, values: Object.fromEntries(values) }
  }

  const onTable = (
    textOf: (request: ServiceRequest) => string,
    answer: (rows: Row[], columns: Column[], request: ServiceRequest) => unknown,
  ) =>
    signed(textOf, (request) => {
      const { names, headers } = request
      const table = TABLES[names.id ?? '']
      if (!table) return refuse(40400926, '数据源不存在')
      // Apps that are tried in the editor have data of their own.
      const name = `${headers.get('env') ?? 1} ${names.id}`
      const rows = rowsOfTables.get(name) ?? table.rows.map((cells) => newRow(table.columns, cells))
      rowsOfTables.set(name, rows)
      return answer(rows, table.columns, request)
    })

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
        const ids = query.get('db_ids')?.split(',') ?? []
        return accept(ids.flatMap((id) => (TABLES[id] ? { columns: TABLES[id].columns } : [])))
      },
    ),
  }
}

type Cell = string | number

const comparisons: Record<string, (cell: Cell, value: Cell) => boolean> = {
  EQ: (cell, value) => cell === value,
  NEQ: (cell, value) => cell !== value,
  LT: (cell, value) => cell < value,
  LTE: (cell, value) => cell <= value,
  GT: (cell, value) => cell > value,
  GTE: (cell, value) => cell >= value,
}
