/*
 * Builds the record of a new widget from its component's template, without storing it or telling
 * anybody. Message keys among the default attributes become texts in the editor's language, and
 * the widgets it will stand among decide which titles are taken. The store is only read, so the
 * caller has to put the record in its place.
 */
import { deepCopy } from '#base/deepValues.ts'
import { generateId } from '#base/ids.ts'
import { translateMessageKey } from '#base/messages.ts'
import { isPlainObject, toText } from '#base/values.ts'
import { withoutEmptyError } from '#editor/project/withoutEmptyError.ts'
import { editorStore, getEditorLanguage } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import { selectGlobalWidgetIds, selectScreenById } from '#editor/store/selectors.ts'
import { getUniqueWidgetTitle } from '#editor/store/widgets/widgetTitles.ts'
import { getComponent } from '#work/componentRegistry.ts'
import type { Position, WidgetAttributes, WidgetRecord } from '#work/records.ts'

/** A new widget that stands nowhere yet; nothing for types that the editor doesn't offer. */
export function createWidgetRecord(
  type: string,
  position: Position,
  screenId?: string,
): WidgetRecord | undefined {
  const component = getComponent(type)
  if (!component) return undefined
  const { isInvisibleWidget, contentTextField } = component
  const { attributes: defaults, isGlobalWidget: isForWholeProject, ...template } = component.widget
  const attributes = localise(defaults) as WidgetAttributes
  // Only screens draw widgets: a visible one must stand on one, whatever its author says.
  const isGlobalWidget = isForWholeProject && isInvisibleWidget
  // A title has to be unique only among its neighbours: global widgets are compared with global
  // ones, others with those of their screen.
  const others = isGlobalWidget ? listGlobalWidgets() : listScreenWidgets(screenId)
  const makeUnique = (title: string) => getUniqueWidgetTitle(type, others, title)
  // The order of the spreads matters: a template with its own size replaces the 10 by 10, but
  // can't replace the id, type or position that follow it. The template is copied deeply because
  // all widgets of the type share it. Where a content text field exists, the title stays empty,
  // which lets the content title follow the text later on.
  return withoutEmptyError({
    animationRecord: {},
    size: { width: 10, height: 10 },
    ...(!isInvisibleWidget && { opacity: 100 }),
    ...deepCopy(template),
    id: generateId(type),
    ...(contentTextField
      ? { title: '', contentTitle: makeUnique(toText(attributes[contentTextField] ?? '')) }
      : { title: makeUnique(getEditorMessage(component.title)) }),
    type,
    position,
    visible: true,
    attributes,
    isGlobalWidget,
  })
}

const listGlobalWidgets = () => selectGlobalWidgetIds(editorStore.getState())

function listScreenWidgets(screenId = ''): string[] {
  const screen = selectScreenById(editorStore.getState(), screenId)
  // Without a known screen no title counts as taken.
  return screen ? [...screen.widgetIds, ...screen.invisibleWidgetIds] : []
}

/** A copy in which references to messages, at any depth, have become texts. */
function localise(value: unknown): unknown {
  // A string that is no message key stays as it is.
  if (typeof value === 'string') return translateMessageKey(getEditorLanguage(), value) ?? value
  if (Array.isArray(value)) return value.map(localise)
  if (!isPlainObject(value)) return value
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, localise(member)]))
}
