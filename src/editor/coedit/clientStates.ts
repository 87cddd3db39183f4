// What of one's own changes the service hasn't acknowledged yet. It takes one operation at a time.
import { type JSONOp, type } from 'ot-json1'

import type { CoEditClient } from './client.ts'

export interface ClientState {
  /** Sent, and not acknowledged yet. */
  readonly outstanding?: JSONOp
  /** Changes made since, and not sent yet. */
  readonly buffer?: JSONOp
  /** A change of one's own. */
  applyClient(client: CoEditClient, op: JSONOp): void
  /** A change of somebody else's: gives what it does to the document here. */
  applyServer(client: CoEditClient, op: JSONOp): { op: JSONOp }
  serverAck(client: CoEditClient): void
}

export class SyncedState implements ClientState {
  applyClient(client: CoEditClient, op: JSONOp): void {
    client.setState(new AwaitingAckState(op))
    client.sendOperation(client.revision, op)
  }

  applyServer(_: CoEditClient, op: JSONOp): { op: JSONOp } {
    return { op }
  }

  serverAck(): void {
    throw new Error('There is no pending operation.')
  }
}

export class AwaitingAckState implements ClientState {
  readonly outstanding: JSONOp

  constructor(outstanding: JSONOp) {
    this.outstanding = outstanding
  }

  applyClient(client: CoEditClient, op: JSONOp): void {
    client.setState(new BufferingState(this.outstanding, op))
  }

  applyServer(client: CoEditClient, op: JSONOp): { op: JSONOp } {
    const { theirs, ours } = cross(op, this.outstanding)
    client.setState(new AwaitingAckState(ours))
    return { op: theirs }
  }

  serverAck(client: CoEditClient): void {
    client.setState(new SyncedState())
  }
}

export class BufferingState implements ClientState {
  readonly outstanding: JSONOp
  readonly buffer: JSONOp

  constructor(outstanding: JSONOp, buffer: JSONOp) {
    this.outstanding = outstanding
    this.buffer = buffer
  }

  applyClient(client: CoEditClient, op: JSONOp): void {
    client.setState(new BufferingState(this.outstanding, type.compose(this.buffer, op)))
  }

  applyServer(client: CoEditClient, op: JSONOp): { op: JSONOp } {
    const sent = cross(op, this.outstanding)
    const unsent = cross(sent.theirs, this.buffer)
    client.setState(new BufferingState(sent.ours, unsent.ours))
    return { op: unsent.theirs }
  }

  serverAck(client: CoEditClient): void {
    client.setState(new AwaitingAckState(this.buffer))
    client.sendOperation(client.revision, this.buffer)
  }
}

/** Each operation for a document that has the other one already. The service names the sides in the same way. */
const cross = (theirs: JSONOp, ours: JSONOp) => ({
  theirs: type.transformNoConflict(theirs, ours, 'left'),
  ours: type.transformNoConflict(ours, theirs, 'right'),
})
