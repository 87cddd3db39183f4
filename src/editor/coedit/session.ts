// Editing one work together: from when a shared work is open until another one is.
import type { Doc, JSONOp } from 'ot-json1'

import { delay } from '#base/timing.ts'

import { changes } from './changes.ts'
import { CoEditClient } from './client.ts'
import type { Connection } from './coeditSocket.ts'
import { LastingTrouble } from './lastingTrouble.ts'
import { CoEditDocument, type SharedAreas } from './sharedDocument.ts'

/** What a session works with. All of it needs the session, so the editor hands it in. */
export interface SessionParts {
  /** The areas are there while the session runs: whoever changes one tells the others. */
  oTHelper: SharedAreas & { init(): void; dispose(): void }
  /** Follows the blocks while the session runs. */
  tamberOTAdapter: { start(): void; stop(): void }
  connect: (workId: string) => Connection
}

class CoEditSession {
  client?: CoEditClient | undefined
  workerId = ''
  private parts?: SessionParts
  private readonly trouble = new LastingTrouble()

  /** Before the first project opens. */
  handIn(parts: SessionParts): void {
    this.parts = parts
  }

  /** With `isOpen` the editor shows the work already, and its user goes on building. */
  async init(workId: string, { isOpen = false } = {}): Promise<void> {
    this.disconnect()
    await this.start(workId, { isOpen })
  }

  /** Trouble that people shall hear of lasts through all starts. */
  async reconnect(): Promise<void> {
    const { client } = this
    await delay(500)
    if (this.client !== client) return
    this.close()
    await this.start(this.workerId)
  }

  disconnect(): void {
    this.trouble.end()
    this.close()
  }

  /** Nobody hears of it when nobody else edits the work. */
  applyClient(op: JSONOp): void {
    this.client?.applyClient(op)
  }

  /** The others get all that changes meanwhile as one operation. */
  together(change: () => void): void {
    if (this.client) this.client.together(change)
    else change()
  }

  getDoc(): Doc | undefined {
    return this.client?.adapter.getDoc()
  }

  getPreviousDoc(): Doc | undefined {
    return this.client?.adapter.getPreviousDoc()
  }

  private close(): void {
    if (!this.client) return
    this.client.disconnect()
    this.client = undefined
    this.parts!.tamberOTAdapter.stop()
    this.parts!.oTHelper.dispose()
  }

  private async start(workId: string, options?: { isOpen: boolean }): Promise<void> {
    const { oTHelper, tamberOTAdapter, connect } = this.parts!
    const adapter = new CoEditDocument(oTHelper)
    const client = new CoEditClient(workId, connect(workId), adapter, this.trouble, options)
    this.workerId = workId
    this.client = client
    const { status } = await client.waitInitial()
    if (this.client !== client) return
    if (status === 'fail') return this.reconnect()
    oTHelper.init()
    tamberOTAdapter.start()
    client.cover(false)

    if (client.hasSharedProject) await this.shareStartUpChanges(client)
    await client.waitForJoin()
  }

  /** Pictures may have got their addresses meanwhile, for instance. */
  private async shareStartUpChanges(client: CoEditClient): Promise<void> {
    const { adapter, initDocData } = client
    const now = await adapter.getProjectJsonWithoutSnapshots()
    if (this.client === client) client.applyClient(changes(initDocData!, now, adapter.getDoc()))
  }
}

export const coEditSession = new CoEditSession()
