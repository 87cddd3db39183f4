import type { CreateProjectOptions } from '#editor/store/actions/taskActions.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { dispatchAndWait } from '#editor/store/editorStore.ts'
import type { WidgetRecord } from '#work/records.ts'

import { type SavedBlock, savedBlocks } from '../../../samples/source/savedBlocks.ts'

/** A saved project with one screen, whose id is "S". */
export function projectWith(widgets: WidgetRecord[] = [], more: object = {}) {
  const byId = Object.fromEntries(widgets.map((one) => [one.id, one]))
  const screen = { ...createScreenRecord('首页'), id: 'S', widgetIds: Object.keys(byId) }
  const screens = { S: { ...screen, widgets: byId } }
  return { title: '钟', version: 3, screens, screenIds: ['S'], ...more }
}

export const withBlocks = (...stacks: (SavedBlock | SavedBlock[])[]) => ({
  tamber: { S: { workspaceJson: savedBlocks(...stacks) } },
})

export const open = (payload: CreateProjectOptions = {}): Promise<unknown> =>
  dispatchAndWait({ type: 'ASYNC_CREATE_PROJECT', payload })
