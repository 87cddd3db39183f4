import { type } from 'ot-json1'

import { onWidgetImport } from '#editor/blocklang/extensionImport.ts'
import { connectToService } from './coeditSocket.ts'
import { oTHelper } from './oTHelper.ts'
import { coEditSession } from './session.ts'

// Until it stands, blocks are not shared.
const tamberOTAdapter = { start() {}, stop() {} }

/** Lets the editor open works that several people edit. */
export function startCoEditing(): void {
  coEditSession.handIn({ oTHelper, tamberOTAdapter, connect: connectToService })
  onWidgetImport((widget) => oTHelper.extensionWidget?.clientOp.addUnsafeExtensionWidget(widget))
  // Whoever looks into a running session finds it by these names.
  Object.assign(globalThis, { oT: coEditSession, json: type })
}
