import type { JSONOp } from 'ot-json1'
import { io } from 'socket.io-client'

import { environmentConfig } from '#base/settings.ts'

import type { Answer, CoEditClient, JoinAck, SetDocRelay } from './client.ts'
import {
  type CoEditCustomEvent,
  forgetOthers,
  handleServerUserStatusChanged,
  handleSetCollAutoSave,
  handleUserCountChange,
  handleUserPermissionChange,
  type OnlineUser,
  type PermissionChange,
} from './coEditors.ts'

/** The part of a socket that is needed here. The socket connects later, and again by itself after a break. */
export interface Connection {
  readonly connected: boolean
  on(event: string, handle: (data: never) => void): unknown
  emit(event: string, ...data: unknown[]): unknown
  connect(): unknown
  disconnect(): unknown
}

export const connectToService = (workId: string): Connection =>
  io(environmentConfig.oTSocketHost, {
    path: '/collaborate/',
    query: { work_id: workId, stag: 4 },
    transports: ['websocket'],
    upgrade: false,
    forceNew: true,
    // A connection that begins on a dead line would hold up the next one for 20 s.
    timeout: 10_000,
  })

/** Hands the service's messages to the client. */
export class CoEditSocket {
  readonly subject: Connection
  readonly client: CoEditClient

  constructor(subject: Connection, client: CoEditClient) {
    this.subject = subject
    this.client = client
    const on = <Data>(event: string, handle: (data: Data) => unknown) =>
      subject.on(event, (data) => void client.inTurn(() => handle(data)))

    on('connect', () => client.handleConnect())
    on('disconnect', (reason: string) => {
      client.handleDisconnect()
      forgetOthers()
      // After a break the library connects again by itself. Doing so here, too, would end that connection.
      if (reason !== 'io server disconnect') return
      setTimeout(() => client._canRefreshUrl && subject.connect(), 1000)
    })
    on('join_ack', (answer: JoinAck) => client.handleJoinAck(answer))
    on('set_doc_ack', (answer: Answer) => client.handleSetDocAck(answer))
    on('keep_doc_ack', () => client.handleKeepDocAck())
    on('operation_ack', (answer: Answer) => client.handleOperationAck(answer))
    on('operation_relay', ({ op }: { op: JSONOp[][] }) => client.handleApplyServer(op[0]![0]!))
    on('set_doc_relay', (message: SetDocRelay) => client.collSetDoc(message))
    on('svr_coll_user_eliminated', (message: { eliminated_code: number }) =>
      client.handleUserEliminated(message.eliminated_code),
    )
    on('svr_save_work', handleSetCollAutoSave)
    on('svr_edit_permit_change', (change: PermissionChange) => {
      handleUserPermissionChange(change)
      client.takePresentForm()
    })
    on('svr_coll_user_change', handleUserCountChange)
    on('svr_user_status_change', (users: OnlineUser[]) => {
      handleServerUserStatusChanged(users, client.adapter.areas.customEvent)
      client.tellSavedInPart()
    })
    on('user_focus_on_pos_ack', () => client.handleCustomEventAck())
    on('user_focus_on_pos_relay', (event: CoEditCustomEvent) =>
      client.adapter.areas.customEvent?.accept(event),
    )
  }

  /** Gives whether it goes out. Nothing is kept for later: after a break the client begins anew. */
  send(event: string, ...data: unknown[]): boolean {
    const { connected } = this.subject
    if (connected) this.subject.emit(event, ...data)
    return connected
  }

  close(): void {
    this.subject.disconnect()
  }
}
