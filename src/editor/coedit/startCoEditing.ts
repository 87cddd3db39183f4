import { type } from 'ot-json1'

import { connectToService } from './coeditSocket.ts'
import { coEditSession } from './session.ts'

// Until they stand: nobody tells the others anything, and nothing of theirs is shown.
const oTHelper = { init() {}, dispose() {}, pick() {}, drop() {} }
const tamberOTAdapter = { start() {}, stop() {} }

/** Lets the editor open works that several people edit. */
export function startCoEditing(): void {
  coEditSession.handIn({ oTHelper, tamberOTAdapter, connect: connectToService })
  // Whoever looks into a running session finds it by these names.
  Object.assign(globalThis, { oT: coEditSession, json: type })
}
