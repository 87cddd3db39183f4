import type { Doc } from 'ot-json1'

// People add a widget or a screen at the same moment: all get one name, and the widgets one place.
import { isDeepEqual } from '#base/deepValues.ts'
import { setContentTitle } from '#editor/blocklang/references/contentTitles.ts'
import { readWidget } from '#editor/project/readProjectJson.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectProjectScreens, selectScreenById } from '#editor/store/selectors.ts'
import { getUniqueScreenTitle } from '#editor/store/widgets/widgetTitles.ts'
import { getComponent } from '#work/componentRegistry.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'
import type { Position, WidgetRecord } from '#work/records.ts'
import { getUniqueName } from '#work/uniqueNames.ts'
import { SCREEN_HEIGHT } from '#work/widgetTypes.ts'

import { lookUp } from '../operations.ts'
import { widget as widgetArea } from './widgets.ts'

/** As others have sent them. */
type Screens = Record<string, { title: string; widgets: Record<string, object> } | null>
const readScreens = (doc: Doc) => (lookUp(doc, ['screens']) ?? {}) as unknown as Screens

/**
 * Whoever hears of the other's renames and moves his own. A third one may do the same at that moment: so all
 * new names and places count, also those of old widgets. `known` is what everybody had before.
 */
export function makeRoomForAdditions(known: Doc, theirs: Doc): void {
  const [before, after] = [readScreens(known), readScreens(theirs)]
  // Most changes leave the screens alone.
  if (before === after) return
  renameOwnScreens(before, after)
  for (const [screenId, screen] of Object.entries(after)) {
    const [old, widgets] = [before[screenId]?.widgets, screen?.widgets]
    if (old && widgets && old !== widgets) makeRoomOnScreen(screenId, old, widgets)
  }
}

function renameOwnScreens(before: Screens, after: Screens): void {
  const isRenamed = (id: string, title?: string) => title !== before[id]?.title
  const renamed = Object.entries(after).flatMap(([id, screen]) =>
    screen && isRenamed(id, screen.title) ? { id, title: screen.title } : [],
  )
  if (!renamed.length) return
  const listScreens = () => selectProjectScreens(editorStore.getState()).toArray()
  for (const { id: screenId, title } of listScreens()) {
    const isOther = ({ id }: { id: string }) => id !== screenId
    const theirs = renamed.filter(isOther)
    if (!isRenamed(screenId, title) || !theirs.some((one) => one.title === title)) continue
    const value = getUniqueScreenTitle(title, [...listScreens().filter(isOther), ...theirs])
    dispatchEditorAction({
      type: 'ASYNC_UPDATE_PROJECT_SCREEN_COMMON_ATTRIBUTE',
      payload: { screenId, key: 'title', value },
    })
  }
}

function makeRoomOnScreen(
  screenId: string,
  before: Record<string, object>,
  after: Record<string, object>,
): void {
  const known = before as Record<string, WidgetRecord | undefined>
  const isRenamed = (widget: WidgetRecord) => nameOf(widget) !== nameOf(known[widget.id])
  const isMoved = ({ id, position }: WidgetRecord) => !isDeepEqual(position, known[id]?.position)
  const changed = Object.entries(after).flatMap(([id, widget]) =>
    widget === before[id] ? [] : (readWidget(id, { ...widget }) ?? []),
  )
  const shown = listWidgets(screenId)
  for (const own of shown) {
    const theirs = changed.filter(({ id }) => id !== own.id)
    const others = [...shown.filter((one) => one !== own), ...theirs]
    if (isRenamed(own) && theirs.some((one) => isRenamed(one) && isNamesake(one, own))) {
      rename(own, others, screenId)
    }
    if (isMoved(own) && theirs.some((one) => isMoved(one) && isCovering(one, own))) {
      move(own, others)
    }
  }
}

function listWidgets(screenId: string): WidgetRecord[] {
  const screen = selectScreenById(editorStore.getState(), screenId)
  const ids = screen ? [...screen.widgetIds, ...screen.invisibleWidgetIds] : []
  return ids.flatMap((id) => getWidgetById(id) ?? [])
}

const nameOf = (widget?: WidgetRecord) => widget?.title || widget?.contentTitle || ''
const isNamesake = (one: WidgetRecord, other: WidgetRecord) =>
  one.type === other.type && nameOf(one) === nameOf(other)

function rename(own: WidgetRecord, others: WidgetRecord[], screenId: string): void {
  const taken = others.filter(({ type }) => type === own.type).map(nameOf)
  const title = getUniqueName(nameOf(own), taken)
  if (own.title) {
    const payload = { widgetId: own.id, title, shouldUpdateEditArea: true }
    dispatchEditorAction({ type: 'ASYNC_UPDATE_PROJECT_WIDGET_TITLE', payload })
  } else {
    setContentTitle(own, title)
    widgetArea.clientOp.replaceWidgetAttributeOp(screenId, own.id, 'contentTitle', title)
  }
}

const GAP = 20

const isInRow = ({ position, size }: WidgetRecord, { position: place, size: room }: WidgetRecord) =>
  position.x < place.x + room.width && place.x < position.x + size.width

const isOnScreen = ({ type, parentId }: WidgetRecord) =>
  !parentId && !getComponent(type)?.isInvisibleWidget

/** New widgets begin at the same height. What somebody has moved there himself may stay. */
const isCovering = (one: WidgetRecord, own: WidgetRecord) =>
  isOnScreen(one) && isOnScreen(own) && one.position.y === own.position.y && isInRow(one, own)

function move(own: WidgetRecord, others: WidgetRecord[]): void {
  dispatchEditorAction({
    type: 'ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE',
    payload: { widgetId: own.id, key: 'position', value: findPlace(own, others) },
  })
}

/** Below the others, or a little beside them when there is no room: then all can be seen. */
function findPlace(own: WidgetRecord, others: WidgetRecord[]): Position {
  const { position, size } = own
  const inWay = others.filter((one) => isOnScreen(one) && isInRow(one, own))
  let { y } = position
  for (const one of inWay.sort((a, b) => a.position.y - b.position.y)) {
    const end = one.position.y + one.size.height + GAP
    if (one.position.y < y + size.height && y < end) y = end
  }
  if (y + size.height <= SCREEN_HEIGHT) return { x: position.x, y }
  let beside = position
  const isTaken = ({ position: { x, y } }: WidgetRecord) => x === beside.x && y === beside.y
  do beside = { x: beside.x + GAP, y: beside.y + GAP }
  while (others.some(isTaken))
  return beside
}
