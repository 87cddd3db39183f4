import { useEffect } from 'react'

import { hasOwn, toText } from '#base/values.ts'
import {
  dispatchEditorAction,
  formatIntlMessage,
  getWidgetById,
  getWidgetsByType,
} from '#editor/editor.ts'
import { ToviOption, ToviSelect } from '#kit/choice/ToviSelect.tsx'
import { ToviFormItem } from '#kit/surfaces/ToviForm.tsx'
import type { TemplateSlotMap } from '#work/listViewerTemplates.ts'
import type { GridRecord, WidgetRecord } from '#work/records.ts'

import { useEditor } from '../useEditor.ts'
import { changeWidget } from '../work/changeWidget.ts'

const table = {
  list: 'cloudTableList',
  fetchDetail: 'ASYNC_FETCH_CLOUD_TABLE_COLUMNS_DETAIL',
} as const

/** By type: the attribute that names the data in the cloud, and what it holds without any. */
const bindings = {
  CLOUD_SPACE_DICT_WIDGET: {
    key: 'cloudDictId',
    free: 0,
    list: 'cloudDictList',
    fetchDetail: 'ASYNC_FETCH_CLOUD_DICT_KEYS_DETAIL',
  },
  CLOUD_SPACE_TABLE_WIDGET: { key: 'cloudTableId', free: 0, ...table },
  NEW_LIST_VIEWER_WIDGET: { key: 'dataSource', free: '', ...table },
} as const

const isBound = (type: string): type is keyof typeof bindings => hasOwn(bindings, type)

/** Where the widget's data come from: from the user's cloud, and for lists also from the work's tables. */
export function DataSource({ widget }: { widget: WidgetRecord }) {
  const { id, type, attributes } = widget
  const binding = isBound(type) ? bindings[type] : undefined
  const cloudSpace = useEditor((state) => state.cloudSpace)
  const isBindable = Boolean(binding)
  useEffect(() => {
    if (isBindable) dispatchEditorAction({ type: 'ASYNC_FETCH_CLOUD_SPACE_LIST' })
  }, [isBindable])
  if (!binding) return null

  const { key, free, list, fetchDetail } = binding
  const isList = type === 'NEW_LIST_VIEWER_WIDGET'
  const value = (attributes[key] as number | string | undefined) ?? free
  const choose = (sourceId: number | string) => {
    if (sourceId === value) return
    changeWidget(id, key, sourceId)
    if (isList) bindSlots(widget, () => '')
    if (typeof sourceId === 'string' || sourceId === free) return
    dispatchEditorAction({ type: fetchDetail, payload: { id: sourceId, showToast: true } })
    if (!isList) return
    dispatchEditorAction({ type: 'ASYNC_FETCH_CLOUD_TABLE_DATA', payload: { id: sourceId } })
  }
  const tables = isList ? getWidgetsByType('TABLE_DATA_WIDGET') : []
  return (
    <>
      <Choice
        label={formatIntlMessage('cloudSpace.DataSource')}
        value={value}
        free={free}
        choices={[
          ...tables.map((table) => ({ id: table.id, name: table.title })),
          ...cloudSpace[list],
        ]}
        choose={choose}
      />
      {isList && <Columns widget={widget} />}
    </>
  )
}

/** What each part of a list's row shows. */
function Columns({ widget }: { widget: WidgetRecord }) {
  const { dataSource } = widget.attributes
  const cloudTables = useEditor(({ cloudSpace }) => cloudSpace.cloudTableColumnList)
  const table = getWidgetById(toText(dataSource))?.attributes.db as GridRecord | undefined
  const columns = table
    ? Object.entries(table.header).map(([id, { field }]) => ({ id, name: field }))
    : cloudTables.find(({ id }) => id === dataSource)?.columns
  if (!columns) return null
  return Object.entries(slotsOf(widget)).map(([name, slot]) => (
    <Choice
      key={name}
      label={slot.label}
      value={slot.dataBindings}
      free=""
      choices={columns}
      choose={(columnId) =>
        bindSlots(widget, (one, bound) => (one === name ? toText(columnId) : bound))
      }
    />
  ))
}

const slotsOf = ({ attributes }: WidgetRecord) =>
  (attributes.templateSlotMap ?? {}) as TemplateSlotMap

const bindSlots = (widget: WidgetRecord, columnOf: (name: string, bound: string) => string) =>
  changeWidget(
    widget.id,
    'templateSlotMap',
    Object.fromEntries(
      Object.entries(slotsOf(widget)).map(([name, slot]) => [
        name,
        { ...slot, dataBindings: columnOf(name, slot.dataBindings) },
      ]),
    ),
  )

interface ChoiceProps {
  label: string
  value: number | string
  /** Stands for no choice. */
  free: number | string
  choices: readonly { id: number | string; name?: string }[]
  choose: (id: number | string) => void
}

function Choice({ label, value, free, choices, choose }: ChoiceProps) {
  const isKnown = value === free || choices.some(({ id }) => id === value)
  return (
    <ToviFormItem label={label}>
      <ToviSelect value={value} onChange={choose}>
        <ToviOption value={free}>{formatIntlMessage('cloudSpace.NotBindDataSource')}</ToviOption>
        {/* The list may not have come: the widget has its data all the same. */}
        {(isKnown ? choices : [{ id: value }, ...choices]).map(({ id, name }) => (
          <ToviOption key={id} value={id}>
            {name ?? id}
          </ToviOption>
        ))}
      </ToviSelect>
    </ToviFormItem>
  )
}
