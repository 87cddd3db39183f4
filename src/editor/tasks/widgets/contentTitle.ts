/*
 * Keeps the content title of an unnamed widget in step with the attribute that holds its text. A
 * change reaches the record and the toolbox at once, while the blocks that refer to the widget
 * follow in a rate-limited pass. Both share a set of ids that fills up between passes and is
 * emptied by each pass.
 */
import { NAME_FORBIDDEN_CHARS_PATTERN } from '#base/names.ts'
import { rateLimit } from '#base/rateLimit.ts'
import { toText } from '#base/values.ts'
import { renameWidgetReferences } from '#editor/blocklang/references/refreshers.ts'
import { toolboxManager } from '#editor/blocklang/toolbox/toolboxManager.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import { makeWidgetTitle } from '#editor/store/widgets/widgetTitles.ts'
import { getComponent } from '#work/componentRegistry.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'
import { getWidgetDisplayTitle } from '#work/widgetDisplayTitle.ts'

/** A button that nobody has named goes by its text. */
export function applyContentTitle(widget: WidgetRecord, key: string, value: unknown): void {
  const { id, type, title } = widget
  const component = getComponent(type)
  if (title || !component || component.contentTextField !== key) return
  const text = toText(value ?? '').replace(NAME_FORBIDDEN_CHARS_PATTERN, '')
  // Text made up only of spaces or forbidden characters ends up empty here, so the component's own
  // message stands in.
  const name = text.trim() || getEditorMessage(component.previewAreaWidgetTitle)
  const contentTitle = makeWidgetTitle(id, type, name)
  if (contentTitle === widget.contentTitle) return
  widget.contentTitle = contentTitle
  toolboxManager.updateToolBoxWidgetTitle(id, contentTitle)
  renamed.add(id)
  showNewNames()
}

const renamed = new Set<string>()
const FRAME_MS = 16

/** Looks at all blocks: while somebody types, once a frame is enough. */
const showNewNames = rateLimit(() => {
  for (const id of renamed) {
    // The widget may have gone since its id was noted. Its title is read only now, so several
    // quick changes cost one renaming, with the latest text.
    const widget = getWidgetById(id)
    if (widget) renameWidgetReferences(id, getWidgetDisplayTitle(id), widget.type)
  }
  renamed.clear()
}, FRAME_MS)
