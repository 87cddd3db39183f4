import { Provider } from 'react-redux'
import { expect, test } from 'vitest'

import { importExtensionWidgetCode } from '#editor/blocklang/extensionImport.ts'
import { replaceProject, setProjectCurrentScreenIndex } from '#editor/store/actions/creators.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { loadEditorWidgetMap } from '#work/editorWidgetMap.ts'

import { ScreenDesign } from '../../stand-ins/editor/screen/ScreenDesign.tsx'
import { show } from '../kit/show.ts'
import { widgetRecord } from '../player/openWork.ts'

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

test('a widget shows the look of the newer version that takes the place of its own, with what that has gained', async () => {
  const { type } = await importDice('1点')
  const dice = widgetRecord({ id: `${type}_1`, type })
  loadEditorWidgetMap({ [dice.id]: dice })
  const screen = { ...createScreenRecord('屏幕1'), widgetIds: [dice.id] }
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
  const design = show(
    <Provider store={editorStore}>
      <ScreenDesign onChoose={() => {}} />
    </Provider>,
  )
  await expect.poll(() => design.textContent).toContain('1点')

  const imported = importDice('6点')
  const question = () => editorStore.getState().common.confirmDialogInfo
  await expect.poll(() => question().visible).toBe(true)
  question().onConfirm!()
  await imported
  await expect.poll(() => design.textContent).toContain('6点')
})
