import { editorStore } from '#editor/store/editorStore.ts'
import { selectFontFileList, selectProjectScreens } from '#editor/store/selectors.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'
import type { FontFileRecord, WidgetRecord } from '#work/records.ts'
import { extractRichTextFonts } from '#work/richTextFonts.ts'

/** The fonts that the open work's screens need and that have to be fetched, each once. */
export function findUsedFonts(): FontFileRecord[] {
  const state = editorStore.getState()
  const widgetIds = selectProjectScreens(state)
    .toArray()
    .flatMap((screen) => screen.widgetIds)
  const fontIds = new Set(widgetIds.flatMap((id) => fontsOf(getWidgetById(id))))
  const fonts = selectFontFileList(state)
  return [...fontIds].flatMap(
    (id) => fonts.find((font) => font.id === id && font.cdnUrl !== '') ?? [],
  )
}

function fontsOf(widget: WidgetRecord | undefined): unknown[] {
  switch (widget?.type) {
    case 'TEXT_WIDGET':
    case 'NEW_BUTTON_WIDGET':
    case 'INPUT_WIDGET':
      return [widget.attributes.fontFamily]
    case 'EXTENSION_QUILL_RICH_TEXT_WIDGET':
      return extractRichTextFonts(widget.attributes.content)
    default:
      return []
  }
}
