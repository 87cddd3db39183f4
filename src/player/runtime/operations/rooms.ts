// Rooms in which the players of this work meet. A player is in one room at a time.
import { toText } from '#base/values.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import { setCloudAuthContext, type CloudHeaderContext } from '#services/cloudHeaders.ts'
import { cloudRoomApi } from '#services/cloudRooms.ts'

import { checkNumber } from '../argumentChecks.ts'
import { JOIN_FAILED, RoomConnection, sendLate } from '../roomConnection.ts'
import { isSignal } from '../signals.ts'

type BlockCallback = (...values: any[]) => unknown

const roomState: { workId?: string; username?: string; currentRoom?: RoomConnection } = {}

export function initializeRoom({
  workId,
  context,
}: {
  workId: string
  context: CloudHeaderContext
}): void {
  roomState.workId = workId
  setCloudAuthContext(context)
}

/** The name by which the other players know this one. */
export const setRoomNickname = (
  name: string,
  onSuccess?: BlockCallback,
  onError?: BlockCallback,
): Promise<unknown> =>
  settleRoomCall(onSuccess, onError, async () => {
    await cloudRoomApi.setRoomUsername(name)
    roomState.username = name
    return [name]
  })

export const createRoom = (
  name: string,
  userLimit: unknown,
  onSuccess?: BlockCallback,
  onError?: BlockCallback,
): Promise<unknown> =>
  settleRoomCall(onSuccess, onError, async () => {
    // The service decides what becomes of a limit that is no number.
    checkNumber('', userLimit, '房间人数')
    if (!roomState.workId) throw new UnloggedFailure('not initialized')
    const room = await cloudRoomApi.createCloudRoom(name, roomState.workId, userLimit)
    if (!room) throw new UnloggedFailure('创建房间失败')
    return [name, userLimit]
  })

/** Tells the names of all rooms, and who is in each. */
export const roomsList = (onSuccess?: BlockCallback, onError?: BlockCallback): Promise<unknown> =>
  settleRoomCall(onSuccess, onError, async () => {
    if (!roomState.workId) throw new Error('not initialized')
    const rooms = (await cloudRoomApi.getWorkRooms(roomState.workId)) ?? []
    return [rooms.map((room) => room.room_name), rooms.map((room) => room.username_list)]
  })

/** Leaves the room before, even when the new one turns out to be closed. */
export function joinRoom(
  name: string,
  onSuccess?: BlockCallback,
  onError?: BlockCallback,
): Promise<unknown> {
  const call = ++joinCalls
  return settleRoomCall(onSuccess, onError, async () => {
    const { workId } = roomState
    const rooms = workId ? await cloudRoomApi.getWorkRooms(workId) : undefined
    const room = rooms?.find(({ room_name }) => room_name === name)
    if (!workId || !room) throw tellAuthor(JOIN_FAILED)
    if (!roomState.username) throw tellAuthor('未设置昵称')
    // The player has left, or gone on to another room, while the service was asked.
    if (call <= endedJoins) throw new Error(JOIN_FAILED)
    endedJoins = call
    const unsent = roomState.currentRoom?.leave() ?? []
    const connection = new RoomConnection(workId, name, room.id)
    roomState.currentRoom = connection
    try {
      await connection.join(roomState.username)
    } finally {
      void sendLate(unsent, connection.socket)
    }
    return [name, connection.members.length]
  })
}

export async function leaveRoom(): Promise<void> {
  endedJoins = joinCalls
  void sendLate(roomState.currentRoom?.leave() ?? [])
  roomState.currentRoom = undefined
}

/** Empty values, 0 and false aren't sent. */
export const sendRoomMessage = (
  name: string,
  value: unknown,
  onError?: BlockCallback,
): Promise<unknown> =>
  settleRoomCall(undefined, onError, async () => {
    const { currentRoom } = roomState
    if (!currentRoom || (value && !currentRoom.socket)) throw new Error('no session')
    if (value) currentRoom.broadcast({ [name]: value })
  })

/** Asks the service who is in the room. */
export const getUsers = (
  _: unknown,
  onSuccess?: BlockCallback,
  onError?: BlockCallback,
): Promise<unknown> =>
  settleRoomCall(onSuccess, onError, async () => {
    const { currentRoom } = roomState
    if (!currentRoom) throw new UnloggedFailure('not connected')
    await currentRoom.updateMemberList()
    return [currentRoom.members]
  })

export const getCurrentRoomName = async (): Promise<string | undefined> =>
  roomState.currentRoom?.roomName

export const getCurrentRoomMembers = async (): Promise<string[] | undefined> =>
  roomState.currentRoom?.members

let joinCalls = 0
/** The number of the last join that a leaving or another join has ended, or that got its connection. */
let endedJoins = 0

/** The program hears of it, and the log doesn't. */
class UnloggedFailure extends Error {}

/** Hands what the call gives, or why it failed, to the blocks for success and failure. */
async function settleRoomCall(
  onSuccess: BlockCallback | undefined,
  onError: BlockCallback | undefined,
  call: () => Promise<unknown[] | void>,
): Promise<unknown> {
  try {
    const values = await call()
    return values && onSuccess ? await onSuccess(...values) : values
  } catch (failure) {
    if (isSignal(failure)) throw failure
    if (!onError) return undefined
    const text = explain(failure)
    if (!(failure instanceof UnloggedFailure)) {
      WidgetValidator.log({ type: 'error', message: `房间积木：${text}` })
    }
    return onError(text)
  }
}

interface RoomFailure {
  message?: string
  code?: string
  response?: { data?: { msg?: string } | null }
}

function explain(failure: unknown): string {
  const { message, code, response } = Object(failure) as RoomFailure
  if (code === 'ECONNABORTED') return '网络有问题'
  return response?.data?.msg ?? message ?? toText(failure)
}

function tellAuthor(message: string): Error {
  console.error(message)
  return new Error(message)
}
