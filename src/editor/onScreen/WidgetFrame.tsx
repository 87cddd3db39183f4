import { type ReactNode, useState, useSyncExternalStore } from 'react'

import { asyncUpdateProjectWidgetCommonAttribute } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectProjectSelectedWidgetId } from '#editor/store/selectors.ts'
import { classNames } from '#kit/classNames.ts'
import { getParentWidget } from '#work/editorWidgetMap.ts'
import { isListViewer } from '#work/listViewerTemplates.ts'
import { CANVAS_CHILD_TYPES, ClickType, WidgetType } from '#work/widgetTypes.ts'

import { type TextEditRequest, WidgetTextEditor } from './WidgetTextEditor.tsx'

import './widgetFrame.css'

export type OnWidgetChange = (
  key: string,
  value: unknown,
  shouldUpdatePreviewArea?: boolean,
  shouldUpdateEditArea?: boolean,
) => void

export type OnWidgetEdit = (
  target: TextEditRequest['target'],
  callback: TextEditRequest['callback'],
  options?: TextEditRequest['options'],
) => void

interface Props {
  widgetId: string
  widgetType: string
  render: (onChange: OnWidgetChange, onEdit: OnWidgetEdit, selected: boolean) => ReactNode
}

/** Lets the author choose a widget on the stage, and change it and its texts there. */
export function WidgetFrame({ widgetId, widgetType, render }: Props) {
  const selected = useSyncExternalStore(
    watchStore,
    () => selectProjectSelectedWidgetId(editorStore.getState()) === widgetId,
  )
  const [edited, setEdited] = useState<TextEditRequest & { count: number }>()

  const onChange: OnWidgetChange = (...change) => {
    dispatchEditorAction(asyncUpdateProjectWidgetCommonAttribute(widgetId, ...change))
  }
  const onEdit: OnWidgetEdit = (target, callback, options = {}) => {
    if (!isClickEditable(widgetId)) return
    setEdited((last) => ({ target, callback, options, count: (last?.count ?? 0) + 1 }))
  }
  return (
    <div className={frameClasses(widgetId, widgetType, selected)}>
      {edited && <WidgetTextEditor key={edited.count} {...edited} />}
      {render(onChange, onEdit, selected)}
    </div>
  )
}

const watchStore = (listener: () => void) => editorStore.subscribe(listener)

/** The widget's row in the toolbox has the same id. */
const isClickEditable = (widgetId: string): boolean =>
  document.querySelector(`#${CSS.escape(widgetId)}[data-click-type="${ClickType.CLICK}"]`) !== null

function frameClasses(widgetId: string, widgetType: string, selected: boolean): string {
  const parent = getParentWidget(widgetId)
  const isInList = parent !== undefined && isListViewer(parent)
  return classNames(
    !CANVAS_CHILD_TYPES.includes(widgetType) && 'tovi-widget-wrapper',
    isInList && 'tovi-child-widget',
    isInList && widgetType === WidgetType.IMAGE_WIDGET && 'tovi-child-widget-full',
    isInList && selected && 'tovi-child-widget-selected',
  )
}
