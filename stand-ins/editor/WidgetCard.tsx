import {
  getWidgetById,
  getWidgetDisplayTitle,
  getWidgetTypeEntry,
  selectCurrentScreen,
} from '#editor/editor.ts'
import { IconFont } from '#kit/IconFont.tsx'
import { ToviForm } from '#kit/surfaces/ToviForm.tsx'
import { ToviInput } from '#kit/ToviInput.tsx'

import { changeWidget, chooseWidget, deleteWidget, renameWidget } from './changeWidget.ts'
import { PropertyEditor } from './PropertyEditor.tsx'
import { useEditor } from './useEditor.ts'
import { PlaceEditors } from './PlaceEditors.tsx'
import { listProperties } from './widgetProperties.ts'

/** Beside the phone: what the chosen widget is like. */
export function WidgetCard({ close }: { close: () => void }) {
  const id = useEditor(({ project }) => project.selectedWidgetId)
  const screen = useEditor(selectCurrentScreen)
  useEditor(({ common }) => common.editAreaUpdatedAt)
  useEditor(({ common }) => common.previewAreaUpdatedAt)
  const widget = getWidgetById(id ?? '')
  if (!widget || !screen) return null
  const { attributes, type, widgetIds = [] } = widget
  const name = getWidgetDisplayTitle(widget.id)
  const types = getWidgetTypeEntry(type)?.types
  const isOnScreen = screen.widgetIds.includes(widget.id)
  return (
    <section className="card" key={widget.id}>
      <header>
        <ToviInput
          defaultValue={name}
          dependency={name}
          maxLength={20}
          isTrimmed
          onBlur={(text) => text && text !== name && renameWidget(widget.id, text)}
        />
        <button type="button" aria-label="删除" onClick={() => deleteWidget(widget.id, screen.id)}>
          <IconFont type="icon-page-delete" />
        </button>
        <button type="button" aria-label="关闭" onClick={close}>
          <IconFont type="icon-close" />
        </button>
      </header>
      <ToviForm>
        {types &&
          listProperties(types).map((property) => (
            <PropertyEditor
              key={property.key}
              property={property}
              value={attributes[property.key]}
              change={(value) => changeWidget(widget.id, property.key, value)}
            />
          ))}
        {isOnScreen && <PlaceEditors widget={widget} />}
      </ToviForm>
      {widgetIds.length > 0 && (
        <nav>
          {widgetIds.map((childId) => (
            <button
              key={childId}
              type="button"
              className="chip"
              onClick={() => chooseWidget(childId)}
            >
              {getWidgetDisplayTitle(childId)}
            </button>
          ))}
        </nav>
      )}
    </section>
  )
}
