// A button that nobody has named goes by its text, in the toolbox and in the blocks that name it.
import { NAME_FORBIDDEN_CHARS_PATTERN } from '#base/names.ts'
import { rateLimit } from '#base/rateLimit.ts'
import { toText } from '#base/values.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import { makeWidgetTitle } from '#editor/store/widgets/widgetTitles.ts'
import { getComponent } from '#work/componentRegistry.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'
import { getWidgetDisplayTitle } from '#work/widgetDisplayTitle.ts'

import { toolboxManager } from '../toolbox/toolboxManager.ts'
import { renameWidgetReferences } from './refreshers.ts'

/** What the widget is called when its attribute changes so; undefined when that names nothing. */
export function makeContentTitle(
  { id, type, title }: WidgetRecord,
  key: string,
  value: unknown,
): string | undefined {
  const component = getComponent(type)
  if (title || !component || component.contentTextField !== key) return undefined
  const text = toText(value ?? '').replace(NAME_FORBIDDEN_CHARS_PATTERN, '')
  const name = text.trim() || getEditorMessage(component.previewAreaWidgetTitle)
  return makeWidgetTitle(id, type, name)
}

export function setContentTitle(widget: WidgetRecord, contentTitle: string | undefined): void {
  if (contentTitle === undefined || contentTitle === widget.contentTitle) return
  widget.contentTitle = contentTitle
  toolboxManager.updateToolBoxWidgetTitle(widget.id, contentTitle)
  renamed.add(widget.id)
  showNewNames()
}

const renamed = new Set<string>()
const FRAME_MS = 16

/** Looks at all blocks: while somebody types, once a frame is enough. */
const showNewNames = rateLimit(() => {
  for (const id of renamed) {
    const widget = getWidgetById(id)
    if (widget) renameWidgetReferences(id, getWidgetDisplayTitle(id), widget.type)
  }
  renamed.clear()
}, FRAME_MS)
