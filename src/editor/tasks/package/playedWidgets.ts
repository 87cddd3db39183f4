// What the author should hear of the widgets and blocks when the work plays.
import type { MessageValues } from '#base/messages.ts'
import type { EditorMessageId } from '#base/messages/editorMessages.ts'
import { findOpenChoices } from '#editor/blocklang/workspaces/storedBlocks.ts'
import { appendMessageToConsole } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import { FORBIDDEN_CODE_PATTERNS } from '#player/device/extension/sandboxGlobals.ts'
import { getComponent } from '#work/componentRegistry.ts'
import type { PackagedWork, WidgetRecord } from '#work/records.ts'
import { getWidgetTypeEntry, isExtensionType } from '#work/widgetTypeRegistry.ts'
import { WidgetType } from '#work/widgetTypes.ts'

/**
 * Keyed by something the functions here never read: they go through the values only.
 */
type WidgetMap = Readonly<Record<string, WidgetRecord>>

/**
 * Reduces the widgets to their distinct types, so ten copies of one extension are looked up once
 * and named once.
 */
const listTypes = (widgets: WidgetMap) => [
  ...new Set(Object.values(widgets).map(({ type }) => type)),
]

/** Extension widgets whose code reaches out of the app, with the words that tell it. */
export function findForbiddenCode(widgets: WidgetMap): { titles: string[]; keywords: string[] } {
  // One entry per offending type; types without a match vanish through the empty array.
  const found = listTypes(widgets).flatMap((type) => {
    const entry = type.includes('UNSAFE_EXTENSION_') ? getWidgetTypeEntry(type) : undefined
    // A type that isn't registered, or whose entry has no code, is searched as an empty text
    // instead of failing.
    const code = entry && 'code' in entry ? entry.code : ''
    const keywords = FORBIDDEN_CODE_PATTERNS.filter((pattern) => code.includes(pattern))
    return keywords.length ? [{ title: entry!.types.title, keywords }] : []
  })
  return {
    titles: found.map(({ title }) => title),
    keywords: [...new Set(found.flatMap(({ keywords }) => keywords))],
  }
}

/** The names of those that need a real phone. */
export const findPhoneOnlyWidgets = (widgets: WidgetMap): string[] =>
  listTypes(widgets).flatMap((type) => {
    const types = getWidgetTypeEntry(type)?.types
    // A type that lists no platforms at all counts as running everywhere; only a list without
    // 'web' makes it phone-only.
    if (!types?.platforms || types.platforms.includes('web')) return []
    // An extension brings its title as finished text, while the title of a built-in component is a
    // message key that still has to be looked up.
    return isExtensionType(type) ? types.title : getEditorMessage(getComponent(type)?.title ?? '')
  })

/**
 * Looks at each slider, not at each type, since the limits belong to the single widget and its
 * title tells the author which one is meant.
 */
export function checkSliderWidgets(widgets: WidgetMap): void {
  for (const { type, title, attributes } of Object.values(widgets)) {
    if (type !== WidgetType.SLIDER_WIDGET) continue
    const { minValue, maxValue, step } = attributes as Record<string, number>
    if (maxValue === minValue) warn('slider.maxValueEqualMinValue', { title })
    // Independent of the check above: with both limits at 10 and a step of 1, the range is 0 and
    // the author gets both warnings. From 0 to 10, a step of 10 still passes.
    if (step! > maxValue! - minValue!) warn('slider.stepGreaterThanRange', { title })
  }
}

/** Leads to the first one: newcomers wonder why nothing happens. */
export function checkOpenChoices({ variableMap, widgetMap, screenList }: PackagedWork): void {
  // The two relative targets are no real screen ids, but a block that names them has been filled
  // in.
  const screenIds = ['nextScreen', 'prevScreen', ...screenList.map(({ id }) => id)]
  const known = new Set([...Object.keys({ ...variableMap, ...widgetMap }), ...screenIds])
  const choices = findOpenChoices((id) => known.has(id))
  // A single warning carries the total, and the first choice supplies the place it points to.
  if (choices[0]) warn('Play.openChoices', { count: choices.length }, choices[0])
}

/**
 * The blank place is for warnings that belong to no block. As a `const`, this exists only once the
 * module has been evaluated, which is early enough for the functions above, as they run later.
 */
const warn = (key: EditorMessageId, values: MessageValues, place = { screenId: '', blockId: '' }) =>
  dispatchEditorAction(
    appendMessageToConsole({ type: 'warning', message: getEditorMessage(key, values), ...place }),
  )
