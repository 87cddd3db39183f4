import { Provider } from 'react-redux'
import { expect, test, vi } from 'vitest'

import { delay } from '#base/timing.ts'
import { importExtensionWidgetCode } from '#editor/blocklang/extensionImport.ts'
import {
  replaceProject,
  setProjectCurrentScreenIndex,
  updatePreviewArea,
} from '#editor/store/actions/creators.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectCurrentScreen } from '#editor/store/selectors.ts'
import { deleteProjectWidget } from '#editor/tasks/widgets/deleteWidget.ts'
import { getStage } from '#player/widgets/stages/stages.ts'
import { loadEditorWidgetMap, replaceWidgetAttribute } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'

import { ScreenDesign } from '../../stand-ins/editor/screen/ScreenDesign.tsx'
import { show } from '../kit/show.ts'
import { widgetRecord } from '../player/openWork.ts'
import { CANVAS_ID, onCanvas } from '../player/widgets/openCanvas.ts'

const importDice = (look: string) =>
  importExtensionWidgetCode(
    `exports.types = { type: 'DICE', title: '骰子', isInvisibleWidget: false,
      properties: [{ key: '${look}', label: '', defaultValue: '${look}' }] }
    exports.widget = class extends VisibleWidget {
      constructor(props) { super(props); this.look = props['${look}'] }
      render = () => <b>{this.look.trim()}</b>
    }`,
    false,
  )

/** The screen with these widgets on it, as one sees it in the editor. */
function showOnScreen(...widgets: WidgetRecord[]): HTMLElement {
  openScreen(...widgets)
  return show(
    <Provider store={editorStore}>
      <ScreenDesign onChoose={() => {}} />
    </Provider>,
  )
}

function openScreen(...widgets: WidgetRecord[]): void {
  loadEditorWidgetMap(Object.fromEntries(widgets.map((widget) => [widget.id, widget])))
  const screen = { ...createScreenRecord('屏幕1'), widgetIds: widgets.map(({ id }) => id) }
  dispatchEditorAction(
    replaceProject({
      title: '',
      screens: [screen],
      globalWidgetIds: [],
      globalVariableList: [],
      globalArrayList: [],
      globalObjectList: [],
    }),
  )
  dispatchEditorAction(setProjectCurrentScreenIndex(0))
}

test('a widget shows the look of a newer version of its type', async () => {
  const { type } = await importDice('1点')
  const design = showOnScreen(widgetRecord({ id: `${type}_1`, type }))
  await expect.poll(() => design.textContent).toContain('1点')

  const imported = importDice('6点')
  const question = () => editorStore.getState().common.confirmDialogInfo
  await expect.poll(() => question().visible).toBe(true)
  question().onConfirm!()
  await imported
  await expect.poll(() => design.textContent).toContain('6点')
})

test('a widget with a timer shows what one changes in its card, and is quiet once another screen shows', async () => {
  const { type } = await importExtensionWidgetCode(
    `exports.types = { type: 'CLOCK', title: '钟', isInvisibleWidget: false }
    exports.widget = class extends VisibleWidget {
      constructor(props) {
        super(props)
        this.city = props.city
        this.ticks = 0
        setInterval(() => this.setProps({ city: this.city, ticks: this.ticks + 1 }))
      }
      render = () => <b>{this.city} {this.ticks}</b>
    }`,
    false,
  )
  const clock = widgetRecord({ id: `${type}_1`, type, attributes: { city: '北京' } })
  const design = showOnScreen(clock)
  await expect.poll(() => design.textContent).toMatch(/北京 [1-9]/)
  replaceWidgetAttribute(clock.id, 'city', '上海')
  dispatchEditorAction(updatePreviewArea())
  await expect.poll(() => design.textContent).toMatch(/上海 \d\d/)

  const complaint = vi.spyOn(console, 'error')
  openScreen()
  await expect.poll(() => design.textContent).not.toContain('上海')
  // The widget's timer has its turn before this one.
  await delay(20)
  expect(complaint).not.toHaveBeenCalled()
  complaint.mockRestore()
})

test('actors and brushes leave the stage when somebody deletes them, and the others stay', async () => {
  const ids = ['ACTOR_WIDGET_1', 'ACTOR_WIDGET_2', 'BRUSH_WIDGET_1', 'BRUSH_WIDGET_2']
  showOnScreen(widgetRecord({ id: CANVAS_ID, widgetIds: ids }), ...ids.map((id) => onCanvas(id)))
  const listShown = () => getStage(CANVAS_ID)?.actors.get_actor_ids().sort()
  await expect.poll(listShown).toEqual(ids)
  const screenId = selectCurrentScreen(editorStore.getState())!.id
  for (const widgetId of ['ACTOR_WIDGET_1', 'BRUSH_WIDGET_2']) {
    await deleteProjectWidget({ widgetId, screenId, isEmitOT: false })
  }
  await expect.poll(listShown).toEqual(['ACTOR_WIDGET_2', 'BRUSH_WIDGET_1'])
})
