import type { Service } from './server.ts'

interface Room {
  id: number
  room_name: string
  work_id: string
  user_limit: number
  /** By the id of the member's socket. */
  members: Map<string, string>
}

const accept = (data?: unknown, msg = '') => ({ success: true, msg, data })
const refuse = (msg: string) => ({ success: false, msg })

export const rooms: Service = (sockets) => {
  const all: Room[] = []
  const find = (id: unknown) => all.find((room) => String(room.id) === String(id))
  const describe = ({ id, room_name, members }: Room) => ({
    id,
    room_name,
    username_list: [...members.values()],
  })

  sockets.on('connection', (socket) => {
    let joined: Room | undefined
    const leave = () => {
      const username = joined?.members.get(socket.id)
      if (!joined || username === undefined) return
      joined.members.delete(socket.id)
      socket.to(`${joined.id}`).emit('leave', { username })
    }
    socket.on('join', ({ room_id, username }: { room_id: number; username: string }) => {
      joined = find(room_id)
      if (!joined) return socket.emit('error', { message: '房间不存在' })
      joined.members.set(socket.id, username)
      void socket.join(`${joined.id}`)
      socket.emit('join_ack', describe(joined))
      return socket.to(`${joined.id}`).emit('join', { username })
    })
    socket.on('broadcast', ({ room_id, data }: { room_id: number; data: object }) => {
      sockets.to(`${room_id}`).emit('broadcast', { data })
    })
    socket.on('leave', leave)
    // Who closes the app leaves, too.
    socket.on('disconnecting', leave)
  })

  return {
    'POST /velamin/room': ({ json }) => {
      const { room_name, work_id, user_limit } = json() as Room
      const isTaken = all.some((room) => room.work_id === work_id && room.room_name === room_name)
      if (isTaken) return refuse('房间已存在')
      const room = { id: all.length + 1, room_name, work_id, user_limit, members: new Map() }
      all.push(room)
      return accept({ id: room.id })
    },
    'PUT /velamin/room/username': ({ json }) =>
      (json() as { username?: string }).username
        ? accept(undefined, '设置成功')
        : refuse('昵称不能为空'),
    'GET /velamin/room/allow_join': ({ query }) => {
      const room = find(query.get('id'))
      return accept(Boolean(room && room.members.size < Number(room.user_limit)))
    },
    'GET /velamin/room/users': ({ query }) => {
      const room = find(query.get('id'))
      return room ? accept(describe(room).username_list) : refuse('房间不存在')
    },
    'GET /velamin/room': ({ query }) =>
      accept(all.filter((room) => room.work_id === query.get('work_id')).map(describe)),
  }
}
