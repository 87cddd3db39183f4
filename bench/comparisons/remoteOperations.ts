/*
 * Times 10,000 text changes that reach a co-editing client against applying them with the
 * operation type alone. `join` gives the client a connection that sends nothing and only stores
 * the handlers registered on it. `receive` then calls them by event name: first `connect`, then
 * `join_ack` with the project at revision 0. A new client joins before each timed run, so its
 * revision has to end at the number of changes.
 */
import { type Doc, type JSONOp, replaceOp, type } from 'ot-json1'

import { CoEditClient } from '#editor/coedit/client.ts'
import { LastingTrouble } from '#editor/coedit/lastingTrouble.ts'
import { CoEditDocument } from '#editor/coedit/sharedDocument.ts'
import { PROJECT_VERSION } from '#work/migrateWidgets.ts'

import { timed, type Comparison } from '../comparison.ts'

/** Enough for a clock that counts tenths of a millisecond. */
const OPERATIONS = 10_000
const SCREENS = 10
const WIDGETS = 50

/**
 * Makes an object with the keys '0', '1' and so on, each with a value of its own.
 */
const byId = <Value>(count: number, make: () => Value) =>
  Object.fromEntries(Array.from({ length: count }, (_, id) => [id, make()]))
const project: Doc = {
  version: PROJECT_VERSION,
  title: '',
  screens: byId(SCREENS, () => ({ widgets: byId(WIDGETS, () => ({ attributes: { text: '' } })) })),
}
/**
 * Change 57 sets the text of widget 7 on screen 7 to `text 57`.
 */
const operations = Array.from({ length: OPERATIONS }, (_, index): JSONOp => {
  const place = ['screens', `${index % SCREENS}`, 'widgets', `${index % WIDGETS}`]
  return replaceOp([...place, 'attributes', 'text'], true, `text ${index}`)
})

/** A client that has joined, and what hands it messages. */
function join() {
  const handlers = new Map<string, (data: never) => void>()
  const connection = {
    connected: true,
    on: (event: string, handle: (data: never) => void) => handlers.set(event, handle),
    emit() {},
    connect() {},
    disconnect() {},
  }
  const adapter = new CoEditDocument({ pick() {}, drop() {} })
  adapter.onGetSnapShort = () => Promise.resolve()
  const client = new CoEditClient('1', connection, adapter, new LastingTrouble())
  // The `!` needs a handler for the event, so the client has to be made first.
  const receive = (event: string, data?: unknown) => handlers.get(event)!(data as never)
  receive('connect')
  receive('join_ack', { code: 0, data: { doc: project, revision: 0 } })
  return { client, receive }
}

export const remoteOperations: Comparison = {
  what: `${OPERATIONS.toLocaleString('en')} changes of co-editors come in`,
  against: 'the operation type alone',
  wanted: 5,
  async ours() {
    const { client, receive } = join()
    await client.waitInitial()
    const time = await timed(async () => {
      for (const op of operations) receive('operation_relay', { op: [[op]] })
      // Waits for a turn of the client before the clock stops; the revision is read after that.
      await client.inTurn(() => {})
    })
    if (client.revision !== OPERATIONS) throw new Error(`only ${client.revision} came in`)
    return time
  },
  bare: () =>
    timed(() => {
      // Starts from `project` in each run: `apply` gives back a new document and leaves the old
      // one as it was.
      let doc: Doc | undefined = project
      for (const op of operations) doc = type.apply(doc, op)
    }),
}
