/*
 * Pairs a function that registers for a room event with one that emits it. Both sides of a pair
 * must use the same event name. Joining, leaving and errors are bound to APP_TARGET on both sides,
 * while messages have no fixed target.
 */
import { emits, emitsAt, registersAt, registersFor } from '#player/core/eventPairs.ts'
import { APP_TARGET } from '#player/core/eventTargets.ts'

export const argsOnRoomMemberJoin = registersAt('ROOM_MEMBER_JOIN', APP_TARGET)
export const emitRoomMemberJoin = emitsAt<[username: string]>('ROOM_MEMBER_JOIN', APP_TARGET, 1)

export const argsOnRoomMemberLeave = registersAt('ROOM_MEMBER_LEAVE', APP_TARGET)
export const emitRoomMemberLeave = emitsAt<[username: string]>('ROOM_MEMBER_LEAVE', APP_TARGET, 1)

/** By the message's name. */
export const argsOnRoomMessage = registersFor('ROOM_MESSAGE')
export const emitRoomMessage = emits<[value: unknown]>('ROOM_MESSAGE', 1)

export const onRoomError = registersAt('ROOM_ERROR', APP_TARGET)
export const emitRoomError = emitsAt<[message: string]>('ROOM_ERROR', APP_TARGET, 1)
