import type { Connection } from '#editor/coedit/coeditSocket.ts'

import type { Member, SharedWork } from '../../../stand-ins/services/sharedWork.ts'
import type { Dice } from '../../dice.ts'

/** A socket without a network: messages take their time, keep their order, and get lost in breaks. */
export class MemoryConnection implements Connection {
  connected = false
  private readonly work: SharedWork
  private readonly roll: Dice
  private readonly handlers = new Map<string, (data: never) => void>()
  private wire?: Wire
  private isClosed = false

  constructor(work: SharedWork, roll: Dice) {
    this.work = work
    this.roll = roll
    this.connectLater(100)
  }

  on(event: string, handle: (data: never) => void): void {
    this.handlers.set(event, handle)
  }

  emit(event: string, data?: unknown): void {
    const { member, carry } = this.wire!
    carry('up', data, (copy) => this.work.receive(member, event as never, copy as never))
  }

  /** Does nothing: the connection comes back by itself. */
  connect(): void {}

  /** Both ends notice the break later, unless the service itself has ended. */
  break({ isServiceGone = false } = {}): void {
    const { wire } = this
    if (isServiceGone && wire) this.work.leave(wire.member)
    if (!wire?.isWhole) return
    wire.isWhole = false
    if (!isServiceGone) setTimeout(() => this.work.leave(wire.member), this.roll(3000))
    setTimeout(() => {
      if (this.isClosed) return
      this.connected = false
      this.tell('disconnect')
      this.connectLater(3000)
    }, this.roll(1000))
  }

  disconnect(): void {
    this.isClosed = true
    this.connected = false
    if (this.wire) this.work.leave(this.wire.member)
  }

  private connectLater(limitMs: number): void {
    setTimeout(() => {
      if (this.isClosed) return
      this.wire = createWire(this.roll, (event, data) => this.tell(event, data))
      this.connected = true
      this.tell('connect')
    }, this.roll(limitMs))
  }

  private tell(event: string, data?: unknown): void {
    this.handlers.get(event)?.(data as never)
  }
}

/** The services have kept the document alone. */
export function restartService(work: SharedWork, connections: Iterable<MemoryConnection>): void {
  for (const connection of connections) connection.break({ isServiceGone: true })
  work.history = []
  work.savedRevision = -1
}

interface Wire {
  isWhole: boolean
  /** The service's end. */
  member: Member
  carry: (way: 'up' | 'down', data: unknown, deliver: (copy: unknown) => void) => void
}

function createWire(roll: Dice, receive: (event: string, data: unknown) => void): Wire {
  const lastArrival = { up: 0, down: 0 }
  /** Real timers for one moment may fire in any order. */
  const waiting: Record<'up' | 'down', (() => void)[]> = { up: [], down: [] }
  const wire: Wire = {
    isWhole: true,
    member: { send: (event, data) => wire.carry('down', data, (copy) => receive(event, copy)) },
    carry(way, data, deliver) {
      const copy: unknown = data === undefined ? data : JSON.parse(JSON.stringify(data))
      lastArrival[way] = Math.max(lastArrival[way], Date.now() + 5 + roll(100))
      waiting[way].push(() => deliver(copy))
      setTimeout(() => {
        const next = waiting[way].shift()!
        if (wire.isWhole) next()
      }, lastArrival[way] - Date.now())
    },
  }
  return wire
}
