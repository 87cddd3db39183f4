import type { Doc } from 'ot-json1'

import { accept, type Service } from './server.ts'
import { type Member, SharedWork } from './sharedWork.ts'
import { hear, tell } from './sockets.ts'
import { openVersionKeeper } from './versions.ts'

const EVENTS = ['join', 'set_doc', 'keep_doc', 'operation', 'user_focus_on_pos'] as const

const MAX_ID_LENGTH = 100

/** Lets editors that work on the same project meet. */
export const coediting: Service = ({ coEditSockets, storage }) => {
  const docs = storage.records<Doc>('shared documents')
  const revertCounts = storage.records<number>('returns to earlier versions')
  const keepVersion = openVersionKeeper(storage)
  const works = new Map<string, SharedWork>()
  const getWork = (id = '') => {
    const shelf = {
      keep: (doc: Doc) => docs.set(id, doc),
      keepVersion: (doc: Doc) => keepVersion(id, doc),
      get revertCount() {
        return revertCounts.get(id) ?? 0
      },
      set revertCount(count) {
        revertCounts.set(id, count)
      },
    }
    const work = works.get(id) ?? new SharedWork(docs.get(id), shelf)
    works.set(id, work)
    return work
  }

  coEditSockets.on('connection', (socket) => {
    const id = String(socket.handshake.query.work_id)
    // The database would throw, and nobody would catch it here.
    if (id.length > MAX_ID_LENGTH) return void socket.disconnect()
    const work = getWork(id)
    const member: Member = { send: (event, data) => void tell(socket, event, data) }
    for (const event of EVENTS) {
      hear(socket, event, (data: never) => work.receive(member, event, data))
    }
    socket.on('disconnect', () => work.leave(member))
  })

  // For tests: what the service has, and what else it may do.
  return {
    'GET /coediting/:id': ({ names }) => {
      const { doc, history } = getWork(names.id)
      return accept({ doc, revision: history.length })
    },
    'PUT /coediting/:id/refusals': ({ names, json }) => {
      getWork(names.id).refusals = json() as number
      return accept(null)
    },
    'POST /coediting/:id/messages': ({ names, json }) => {
      const { event, data } = json() as { event: string; data?: unknown }
      getWork(names.id).tellAll(event, data)
      return accept(null)
    },
  }
}
