import { useEffect } from 'react'

import { dispatchEditorAction, formatIntlMessage } from '#editor/editor.ts'
import { ToviOption, ToviSelect } from '#kit/choice/ToviSelect.tsx'
import { ToviFormItem } from '#kit/surfaces/ToviForm.tsx'
import type { TemplateSlotMap } from '#work/listViewerTemplates.ts'
import type { WidgetRecord } from '#work/records.ts'

import { changeWidget } from './changeWidget.ts'
import { useEditor } from './useEditor.ts'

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

/** Which of the user's dictionaries or tables in the cloud the widget works with. */
export function CloudSource({ widget }: { widget: WidgetRecord }) {
  const { id, type, attributes } = widget
  const binding = (bindings as Partial<Record<string, (typeof bindings)[keyof typeof bindings]>>)[
    type
  ]
  const cloudSpace = useEditor((state) => state.cloudSpace)
  const isBindable = Boolean(binding)
  useEffect(() => {
    if (isBindable) dispatchEditorAction({ type: 'ASYNC_FETCH_CLOUD_SPACE_LIST' })
  }, [isBindable])
  if (!binding) return null

  const { key, free, list, fetchDetail } = binding
  const choose = (sourceId: number | string) => {
    changeWidget(id, key, sourceId)
    if (sourceId === free) return
    dispatchEditorAction({ type: fetchDetail, payload: { id: sourceId, showToast: true } })
    if (type !== 'NEW_LIST_VIEWER_WIDGET') return
    dispatchEditorAction({ type: 'ASYNC_FETCH_CLOUD_TABLE_DATA', payload: { id: sourceId } })
  }
  return (
    <>
      <Choice
        label={formatIntlMessage('cloudSpace.DataSource')}
        value={(attributes[key] as number | string | undefined) ?? free}
        free={free}
        choices={cloudSpace[list]}
        choose={choose}
      />
      {type === 'NEW_LIST_VIEWER_WIDGET' && <Columns widget={widget} />}
    </>
  )
}

/** What each part of a list's row shows. */
function Columns({ widget: { id, attributes } }: { widget: WidgetRecord }) {
  const tables = useEditor(({ cloudSpace }) => cloudSpace.cloudTableColumnList)
  const columns = tables.find((one) => one.id === attributes.dataSource)?.columns
  const slots = (attributes.templateSlotMap ?? {}) as TemplateSlotMap
  if (!columns) return null
  return Object.entries(slots).map(([name, slot]) => (
    <Choice
      key={name}
      label={slot.label}
      value={slot.dataBindings}
      free=""
      choices={columns}
      choose={(dataBindings) =>
        changeWidget(id, 'templateSlotMap', { ...slots, [name]: { ...slot, dataBindings } })
      }
    />
  ))
}

interface ChoiceProps {
  label: string
  value: number | string
  /** Stands for no choice. */
  free: number | string
  choices: readonly { id: number | string; name?: string }[]
  choose: (id: number | string) => void
}

const Choice = ({ label, value, free, choices, choose }: ChoiceProps) => (
  <ToviFormItem label={label}>
    <ToviSelect value={value} onChange={choose}>
      <ToviOption value={free}>{formatIntlMessage('cloudSpace.NotBindDataSource')}</ToviOption>
      {choices.map(({ id, name }) => (
        <ToviOption key={id} value={id}>
          {name ?? id}
        </ToviOption>
      ))}
    </ToviSelect>
  </ToviFormItem>
)
