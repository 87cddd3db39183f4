import {
  dispatchAndWait,
  editorStore,
  formatIntlMessage,
  getAllComponents,
  getComponent,
  getWidgetById,
  getWidgetDisplayTitle,
  selectCurrentScreen,
} from '#editor/editor.ts'
import { ToviDropdown } from '#kit/choice/ToviDropdown.tsx'
import { IconFont } from '#kit/IconFont.tsx'
import type { ComponentRecord } from '#work/componentRecords.ts'
import type { Position, ScreenRecord, Size, WidgetRecord } from '#work/records.ts'
import { SCREEN_HEIGHT, SCREEN_WIDTH } from '#work/widgetTypes.ts'

import { changeWidget, chooseWidget, isDrawerOpen } from '../work/changeWidget.ts'
import { LongRow } from '../controls/LongRow.tsx'
import { useEditor } from '../useEditor.ts'
import { widgetsOf } from './shownScreen.ts'
import './screen.css'

/** Below the phone: what one can put into the app, and what is in it without showing on the screen. */
export function WidgetTray({ onChoose }: { onChoose: () => void }) {
  const others = getAllComponents()
    .filter(({ type }) => !FIRST_TYPES.includes(type))
    .sort((one, other) => Number(one.isInvisibleWidget) - Number(other.isInvisibleWidget))
  const tile = (component: ComponentRecord) => (
    <Tile key={component.type} component={component} onChoose={onChoose} />
  )
  return (
    <div className="tray">
      <InvisibleWidgets onChoose={onChoose} />
      <div className="tray-tiles">
        {FIRST_TYPES.flatMap((type) => getComponent(type) ?? []).map(tile)}
        <ToviDropdown
          showDropdownIcon={false}
          overlay={<div className="tray-more">{others.map(tile)}</div>}
        >
          <span className="tile">
            <IconFont type="icon-page-more" />
            更多
          </span>
        </ToviDropdown>
      </div>
    </div>
  )
}

/** With these alone one can already make an app that shows, asks and answers. */
const FIRST_TYPES = ['NEW_BUTTON_WIDGET', 'IMAGE_WIDGET', 'DIALOG_WIDGET']

function InvisibleWidgets({ onChoose }: { onChoose: () => void }) {
  const globalIds = useEditor(({ project }) => project.globalWidgetIds)
  const ownIds = useEditor(selectCurrentScreen)?.invisibleWidgetIds ?? []
  const chosenId = useEditor(({ project }) => project.selectedWidgetId)
  useEditor(({ common }) => common.editAreaUpdatedAt)
  const ids = [...globalIds, ...ownIds]
  if (ids.length === 0) return null
  return (
    <LongRow className="tray-invisible" chosenId={chosenId}>
      {ids.map((id) => (
        <button
          key={id}
          type="button"
          className="chip"
          aria-pressed={id === chosenId}
          onClick={() => chooseWidget(id) && onChoose()}
        >
          <IconFont type={iconOf(getWidgetById(id)?.type ?? '')} />
          {getWidgetDisplayTitle(id)}
        </button>
      ))}
    </LongRow>
  )
}

const iconOf = (type: string) =>
  getAllComponents().find((component) => component.type === type)?.icon ?? 'icon-toolbox-feature'

function Tile({ component, onChoose }: { component: ComponentRecord; onChoose: () => void }) {
  const add = async () => {
    await addWidget(component)
    // Else its blocks are there already.
    if (!isDrawerOpen()) onChoose()
  }
  return (
    <button type="button" className="tile" onClick={() => void add()}>
      <IconFont type={component.icon} />
      {formatIntlMessage(component.previewAreaWidgetTitle)}
    </button>
  )
}

async function addWidget({ type, widget }: ComponentRecord): Promise<void> {
  const screen = selectCurrentScreen(editorStore.getState())!
  const { size = widget.size, ...attributes } = firstLooks[type] ?? {}
  const added = await dispatchAndWait({
    type: 'ASYNC_INSERT_PROJECT_WIDGET',
    payload: { widgetType: type, screenId: screen.id, position: findPlace(screen, size), size },
  })
  if (!added) return
  const { id } = added as WidgetRecord
  for (const [key, value] of Object.entries(attributes)) {
    changeWidget(id, key, value)
  }
}

/**
 * Nobody would find an input field without a border, or paint on a stamp. Who stretches a button mostly
 * wants room for a question, not for larger letters.
 */
const firstLooks: Record<string, { size: Size; [attribute: string]: unknown } | undefined> = {
  NEW_BUTTON_WIDGET: { size: { width: 120, height: 40 }, maxFontSize: 24 },
  INPUT_WIDGET: {
    size: { width: 240, height: 44 },
    backgroundColor: '#2F6FEDFF',
    placeholder: '请输入',
  },
  IMAGE_WIDGET: { size: { width: 274, height: 160 } },
  CANVAS_WIDGET: { size: { width: 320, height: 240 } },
}

const FIRST_TOP = 120
const GAP = 20

/** In the middle, below all others while there is room. */
function findPlace(
  screen: ScreenRecord,
  { width, height }: Size = { width: 0, height: 0 },
): Position {
  const ends = widgetsOf(screen).map(({ position, size }) => position.y + size.height + GAP)
  const top = Math.max(FIRST_TOP, ...ends)
  return {
    x: Math.max(0, Math.round((SCREEN_WIDTH - width) / 2)),
    y: top + height > SCREEN_HEIGHT ? FIRST_TOP : top,
  }
}
