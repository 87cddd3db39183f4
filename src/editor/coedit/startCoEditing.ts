import { type } from 'ot-json1'

import { onWidgetImport } from '#editor/blocklang/extensionImport.ts'

import { tamberOTAdapter, watchFunctions } from './blocks/binding.ts'
import { connectToService } from './coeditSocket.ts'
import { oTHelper } from './oTHelper.ts'
import { coEditSession } from './session.ts'

/** Lets the editor open works that several people edit. */
export function startCoEditing(): void {
  coEditSession.handIn({ oTHelper, tamberOTAdapter, connect: connectToService })
  watchFunctions()
  onWidgetImport((widget) => oTHelper.extensionWidget?.clientOp.addUnsafeExtensionWidget(widget))
  // Other pages, and people who look into a running session, find it by these names.
  Object.assign(globalThis, { oT: coEditSession, json: type })
}
