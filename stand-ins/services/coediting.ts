import { accept, type Service } from './server.ts'
import { type Member, SharedWork } from './sharedWork.ts'

/** Lets editors that work on the same project meet. */
export const coediting: Service = (_, sockets) => {
  const works = new Map<string, SharedWork>()
  const getWork = (id = '') => {
    const work = works.get(id) ?? new SharedWork()
    works.set(id, work)
    return work
  }

  sockets.on('connection', (socket) => {
    const work = getWork(String(socket.handshake.query.work_id))
    const member: Member = { send: (event, data) => void socket.emit(event, data) }
    for (const event of ['join', 'set_doc', 'operation', 'user_focus_on_pos'] as const) {
      socket.on(event, (data) => work.receive(member, event, data))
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
