// Widgets of screens and those of the whole project keep their properties in the same places.
import type { Doc, JSONOp, Path } from 'ot-json1'

import { hasOwn } from '#base/values.ts'
import { makeContentTitle, setContentTitle } from '#editor/blocklang/references/contentTitles.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import { getWidgetById, replaceWidgetAttribute } from '#work/editorWidgetMap.ts'
import { WIDGET_RECORD_KEYS, type WidgetRecord } from '#work/records.ts'
import { getWidgetProperty } from '#work/widgetTypeRegistry.ts'

import { changes, composeAll } from '../changes.ts'
import { coEditSession } from '../session.ts'
import { copyShared, readRemoved, readShared, send, setOp } from './sharedValues.ts'

/** These lie on the record itself; every other property is an attribute, unless the record has it. */
const WIDGET_BASE_KEYS = ['size', 'position', 'visible', 'title', 'widgetIds']
const RECORD_KEYS = [...WIDGET_BASE_KEYS, ...WIDGET_RECORD_KEYS]
/** These lie on the record, too, but older editors send them among the attributes. */
const MISPLACED_KEYS = ['opacity', 'animationRecord']

export function widgetPropertyOp(
  widget: Path,
  key: string,
  value: unknown,
  isBasePropertyPriority = true,
): JSONOp {
  const record = readShared<WidgetRecord>(widget)
  if (!record) return null
  const isOnRecord = isBasePropertyPriority && (RECORD_KEYS.includes(key) || hasOwn(record, key))
  if (!isOnRecord) {
    const change = setOp([...widget, 'attributes', key], value)
    const contentTitle = makeContentTitle(record, key, value)
    return contentTitle === undefined
      ? change
      : composeAll([change, setOp([...widget, 'contentTitle'], contentTitle)])
  }
  if (key === 'widgetIds') return childrenOp(widget, value as string[])
  const change = setOp([...widget, key], value)
  // Renaming a widget changes both, unless its type has a property of that name for itself.
  return key === 'title' && !getWidgetProperty(record.type, 'name')
    ? composeAll([change, setOp([...widget, 'attributes', 'name'], value)])
    : change
}

/** Properties inside the record's attributes have a second key. */
export function showWidgetProperty(
  widget: Path,
  [key, attribute]: readonly string[],
  redraw: { shouldUpdatePreviewArea: boolean; shouldUpdateEditArea: boolean },
): void {
  const widgetId = widget.at(-1) as string
  if (key === 'title') {
    const title = readShared<string>([...widget, key])!
    const areas = { shouldUpdatePreviewArea: false, shouldUpdateEditArea: true }
    dispatchEditorAction({
      type: 'ASYNC_UPDATE_PROJECT_WIDGET_TITLE',
      payload: { widgetId, title, ...areas, isEmitOT: false },
    })
    followTitle(widget, title)
    return
  }
  if (key === 'contentTitle') return showContentTitle(widget)
  const isAttribute = key === 'attributes'
  const name = isAttribute ? attribute : key
  if (name === undefined) return
  const value = copyShared([...widget, ...(isAttribute ? [key, name] : [name])])
  const type = getWidgetById(widgetId)?.type ?? ''
  const isMisplaced =
    value !== undefined && MISPLACED_KEYS.includes(name) && !getWidgetProperty(type, name)
  dispatchEditorAction({
    type: 'ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE',
    payload: {
      widgetId,
      key: name,
      value,
      ...redraw,
      isEmitOT: false,
      isBasePropertyPriority: !isAttribute || isMisplaced,
    },
  })
  if (isAttribute) showContentTitle(widget)
}

/**
 * Renaming gives the attribute the title, too. An earlier version may lack the attribute. Otherwise the others get it:
 * older editors send the title alone, and so may a merge.
 */
function followTitle(widget: Path, title: string): void {
  const shown = getWidgetById(widget.at(-1) as string)
  if (!shown || getWidgetProperty(shown.type, 'name')) return
  const name = [...widget, 'attributes', 'name']
  const isGone = readShared(name) === undefined && readRemoved(name) !== undefined
  if (isGone) replaceWidgetAttribute(shown.id, 'name', undefined)
  else send(setOp(name, title))
}

/** By itself each editor would make another title, from what stands on its own screen. */
function showContentTitle(path: Path): void {
  const widget = getWidgetById(path.at(-1) as string)
  if (widget) setContentTitle(widget, readShared([...path, 'contentTitle']))
}

/** Single ids come and go: others may add children at the same moment. */
export function childrenOp(widget: Path, widgetIds: readonly string[]): JSONOp {
  const shared = coEditSession.getDoc()!
  return changes(shared, withValue(shared, [...widget, 'widgetIds'], [...widgetIds]))
}

function withValue(holder: Doc, [key, ...rest]: Path, value: Doc): Doc {
  const members = holder as Record<string, Doc>
  const member = rest.length ? withValue(members[key!]!, rest, value) : value
  return { ...members, [key!]: member }
}
