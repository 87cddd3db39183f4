/*
 * Builds a small program in the block editor with real mouse drags, then plays the work and taps
 * the button that the program listens to. Each drag opens a toolbox category, waits for the wanted
 * block in the flyout, and drops it at a place worked out from blocks that already lie in the
 * workspace, so the drags have to run in this order. What comes out is packed together with its
 * blocks and played on the same page, where the counted presses must show up as the button's text.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { type BlockSvg, Tamber } from '#blocks/tamber.ts'
import { toolboxManager } from '#editor/blocklang/toolbox/toolboxManager.ts'
import { startBlockEditor } from '#editor/startBlockEditor.ts'
import { editorStore } from '#editor/store/editorStore.ts'
import { selectCurrentScreen } from '#editor/store/selectors.ts'
import { getComponent } from '#work/componentRegistry.ts'

import { gripOf, makeMouse, pull } from '../../blocks/hand.ts'
import { packagedWork, widgetRecord } from '../../player/openWork.ts'
import { playWork } from '../../player/playWork.ts'
import { tap } from '../../touch.ts'
import { openWorkInEditor, packWithBlocks } from '../openWorkInEditor.ts'

const mouse = makeMouse()

async function openCategory(name: string): Promise<void> {
  // A second tap right after the first one counts for nothing.
  vi.advanceTimersByTime(200)
  await userEvent.click(document.getElementById(name)!)
}

/** Opens a category and takes its first block that is `isWanted` to the place. */
async function take(
  category: string,
  isWanted: (block: BlockSvg) => boolean,
  place: [x: number, y: number],
) {
  await openCategory(category)
  const flyout = toolboxManager.getToolbox()!.get_flyout().get_workspace()
  // The flyout is filled some time after the click, so the block is polled for before anything
  // measures it.
  await expect.poll(() => flyout.get_top_blocks().find(isWanted)).toBeDefined()
  // The drawer slides in.
  for (const animation of document.getAnimations()) animation.finish()
  const grip = gripOf(flyout.get_top_blocks().find(isWanted)!)
  // The mouse is moved by a distance, not to a point, so the place of the grip is taken off the
  // target. A grip at [150, 300] and a target of [700, 100] make a pull of [550, -200].
  await pull(mouse, grip, [place[0] - grip[0], place[1] - grip[1]])
  await mouse.release()
}

/** Just below the block, where the next one joins it. */
function below(type: string): [x: number, y: number] {
  const block = Tamber.mainWorkspace!.get_all_blocks().find((each) => each.type === type)!
  const { left, bottom } = block.svg_path.getBoundingClientRect()
  return [left + 8, bottom + 14]
}

test('a button counts its presses, with blocks that somebody has put together', async () => {
  // Only Date is faked. Timers and polling run on in real time, while the clock stands still until
  // a test step moves it.
  vi.useFakeTimers({ toFake: ['Date'] })
  // Events take their time from the same faked clock, so the 200 ms added before each category
  // click also lie between the time stamps of the clicks.
  vi.spyOn(Event.prototype, 'timeStamp', 'get').mockImplementation(() => Date.now())
  await page.viewport(1100, 700)
  document.body.style.height = '680px'
  startBlockEditor(document.body)
  const { attributes, size } = getComponent('NEW_BUTTON_WIDGET')!.widget
  const buttons = ['其他', '计数'].map((title, index) => {
    // The toolbox stays above the played work.
    const position = { x: 200, y: 100 * index }
    return widgetRecord({ id: `NEW_BUTTON_WIDGET_${index}`, title, position, attributes, size })
  })
  const work = packagedWork(buttons, { variableMap: { VARIABLE_次数: 0 } })
  await openWorkInEditor(work)
  toolboxManager.update(selectCurrentScreen(editorStore.getState()))
  await openCategory('toolbox-widget')

  const counter = buttons[1]!.id
  // Used for the flyout and for the workspace alike, as both hold blocks with a type.
  const isOfType = (type: string) => (block: BlockSvg) => block.type === type
  await take(counter, isOfType('widget_event'), [700, 100])
  await take('toolbox-primitive', isOfType('variables_change'), below('widget_event'))
  const setsText = (block: BlockSvg) => block.to_string().includes('文本 内容')
  await take(counter, setsText, below('variables_change'))
  const slot = Tamber.mainWorkspace!.get_all_blocks().find(isOfType('text'))!
  // The text block sits in the value slot of the block dropped before, so its grip is the spot
  // where the variable has to land.
  await take('toolbox-primitive', isOfType('variables_get'), gripOf(slot))

  const played = await playWork(packWithBlocks(work))
  const button = played.document.getElementById(counter)!
  await tap(button)
  await tap(button)
  // The variable starts at 0 and each tap runs the handler once, so two taps must end at 2.
  await expect.poll(() => button.textContent).toBe('2')
})
