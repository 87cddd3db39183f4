// Rooms in which the players of one work meet: what the service tells and does over HTTP.
import { httpClient } from '#base/httpClient.ts'
import { environmentConfig } from '#base/settings.ts'

import { cloudAuthHeaders } from './cloudHeaders.ts'
import { cloudAddress, readReply, UNEXPLAINED, type CloudResponse } from './cloudReplies.ts'

export interface CloudRoom {
  id: string | number
  room_name: string
  username_list: string[]
}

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

async function ask(method: string, path: string, data?: object): Promise<CloudResponse> {
  const url = cloudAddress({ serverHost: environmentConfig.socketHost }, `/room${path}`)
  const headers = cloudAuthHeaders()
  const reply = readReply(await httpClient.request({ method, url, data, headers }))
  if (!reply.success) throw new Error(reply.msg ?? UNEXPLAINED)
  return reply
}
