// Rooms in which the players of one work meet: what the service tells and does over HTTP.
import { httpClient } from '#base/httpClient.ts'
import { environmentConfig } from '#base/settings.ts'

import { cloudAuthHeaders } from './cloudHeaders.ts'

export interface CloudRoom {
  id: string | number
  room_name: string
  username_list: string[]
}

interface RoomResponse {
  success: boolean
  msg: string
  data: unknown
}

/** For replies that aren't the service's own, such as the log-in page of a hotel's network. */
const UNEXPLAINED = '服务器错误'

/** Each rejects with the service's own words when it refuses. */
export const cloudRoomApi = {
  createCloudRoom: async (roomName: string, workId: string, userLimit: unknown): Promise<unknown> =>
    (await ask('post', '', { room_name: roomName, work_id: workId, user_limit: userLimit })).data,

  setRoomUsername: async (username: string): Promise<string> =>
    (await ask('put', '/username', { username })).msg,

  /** False or nothing when the player may not come in. */
  checkRoomJoinable: async (roomId: CloudRoom['id']): Promise<unknown> =>
    (await ask('get', `/allow_join?id=${encodeURIComponent(roomId)}`)).data,

  getRoomUsers: async (roomId: CloudRoom['id']) =>
    (await ask('get', `/users?id=${encodeURIComponent(roomId)}`)).data as string[] | undefined,

  getWorkRooms: async (workId: string) =>
    (await ask('get', `?work_id=${encodeURIComponent(workId)}`)).data as CloudRoom[] | undefined,
}

async function ask(method: string, path: string, data?: object): Promise<RoomResponse> {
  const url = `${environmentConfig.socketHost}/velamin/room${path}`
  const headers = cloudAuthHeaders()
  const { data: reply } = await httpClient.request<RoomResponse | null>({
    method,
    url,
    data,
    headers,
  })
  if (!reply?.success) throw new Error(reply?.msg ?? UNEXPLAINED)
  return reply
}
