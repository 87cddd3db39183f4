import type { ReactNode } from 'react'

import {
  formatIntlMessage,
  getWidgetById,
  getWidgetDisplayTitle,
  getWidgetTypeEntry,
  selectCurrentScreen,
} from '#editor/editor.ts'
import { IconFont } from '#kit/IconFont.tsx'
import { ToviForm } from '#kit/surfaces/ToviForm.tsx'
import type { ScreenRecord, WidgetRecord } from '#work/records.ts'
import { completeAttributes } from '#work/widgetTypeRegistry.ts'

import { TypedInput } from '../controls/TypedInput.tsx'
import { useEditor } from '../useEditor.ts'
import { changeScreen } from '../work/changeScreen.ts'
import { changeLook, chooseWidget, deleteWidget, renameWidget } from '../work/changeWidget.ts'
import { DataSource } from './DataSource.tsx'
import { PlaceEditors } from './PlaceEditors.tsx'
import { PropertyEditor } from './PropertyEditor.tsx'
import { listProperties } from './widgetProperties.ts'

import './card.css'

/** Beside the phone: what the chosen widget is like, or the bare screen. */
export function Card({ close }: { close: () => void }) {
  const id = useEditor(({ project }) => project.selectedWidgetId)
  const screen = useEditor(selectCurrentScreen)
  useEditor(({ common }) => common.editAreaUpdatedAt)
  useEditor(({ common }) => common.previewAreaUpdatedAt)
  const widget = getWidgetById(id ?? '')
  if (!screen) return null
  return (
    <section className="card" key={widget?.id ?? screen.id}>
      {widget ? (
        <WidgetProperties widget={widget} screen={screen} close={close} />
      ) : (
        <ScreenProperties screen={screen} close={close} />
      )}
    </section>
  )
}

interface HeadProps {
  name: string
  rename: (name: string) => void
  close: () => void
  children?: ReactNode
}

const Head = ({ name, rename, close, children }: HeadProps) => (
  <header>
    <TypedInput
      aria-label={formatIntlMessage('name')}
      defaultValue={name}
      maxLength={20}
      isTrimmed
      onBlur={(text) => text && text !== name && rename(text)}
    />
    {children}
    <button type="button" aria-label="关闭" onClick={close}>
      <IconFont type="icon-close" />
    </button>
  </header>
)

interface WidgetProps {
  widget: WidgetRecord
  screen: ScreenRecord
  close: () => void
}

function WidgetProperties({ widget, screen, close }: WidgetProps) {
  const { id, type, widgetIds = [] } = widget
  const attributes = completeAttributes(widget)
  const types = getWidgetTypeEntry(type)?.types
  return (
    <>
      <Head
        name={getWidgetDisplayTitle(id)}
        rename={(name) => renameWidget(id, name)}
        close={close}
      >
        <button type="button" aria-label="删除" onClick={() => deleteWidget(id, screen.id)}>
          <IconFont type="icon-page-delete" />
        </button>
      </Head>
      <ToviForm>
        {types &&
          listProperties(types, attributes).map((property) => (
            <PropertyEditor
              key={property.key}
              property={property}
              value={attributes[property.key] ?? ''}
              change={(value) => changeLook(widget, property.key, value)}
            />
          ))}
        <DataSource widget={widget} />
        {screen.widgetIds.includes(id) && <PlaceEditors widget={widget} />}
      </ToviForm>
      {/* Actors and the like have no frame of their own on the screen. */}
      {widgetIds.map((childId) => (
        <button key={childId} type="button" className="chip" onClick={() => chooseWidget(childId)}>
          {getWidgetDisplayTitle(childId)}
        </button>
      ))}
    </>
  )
}

function ScreenProperties({ screen, close }: { screen: ScreenRecord; close: () => void }) {
  const change = (key: keyof ScreenRecord) => (value: unknown) =>
    changeScreen(screen.id, key, value)
  const editor = (key: 'backgroundColor' | 'backgroundImage', type: 'color' | 'image') => (
    <PropertyEditor
      property={{ key, label: formatIntlMessage(key), type }}
      value={screen[key]}
      change={change(key)}
    />
  )
  return (
    <>
      <Head name={screen.title} rename={change('title')} close={close} />
      <ToviForm>
        {editor('backgroundColor', 'color')}
        {editor('backgroundImage', 'image')}
      </ToviForm>
    </>
  )
}
