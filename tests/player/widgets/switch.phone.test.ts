import { expect, test } from 'vitest'

import type { WidgetAttributes } from '#work/records.ts'

import { putFingerOn } from '../../touch.ts'
import { packagedWork, widgetRecord } from '../openWork.ts'
import { playWork } from '../playWork.ts'

const ID = 'SWITCH_WIDGET_1'

async function playSwitch(attributes: WidgetAttributes, whenChanged = '') {
  const widget = widgetRecord({ id: ID, size: { width: 60, height: 34 }, attributes })
  const played = await playWork(
    packagedWork([widget], {
      blockCode: `Tovi.argsOnSwitchWidgetChange('${ID}', async (state) => {
        Tovi.consoleLog('', '', state)
        ${whenChanged}
      })`,
    }),
  )
  const root = played.document.getElementById(ID)!
  const tap = async () => (await putFingerOn(root))()
  return { ...played, root, tap }
}

test('a tap flips the switch, tells the program, then the log', async () => {
  const { log, tap } = await playSwitch({ value: false })
  await tap()
  await expect
    .poll(() => log)
    .toMatchObject([
      { type: 'print', message: 'true ' },
      { message: '%{TOVI_player/onSwitchChangeTrue}', widgetId: ID },
    ])
})

test('a tap on a disabled switch does nothing', async () => {
  const { log, tap, root } = await playSwitch({ value: true, disabled: true })
  const isTapped = new Promise((done) => root.addEventListener('click', done))
  await tap()
  await isTapped
  expect(log).toEqual([])
})

test('the pictures change place, and the record has the last word', async () => {
  const [on, off] = ['data:image/svg+xml,on', 'data:image/svg+xml,off']
  const { root, tap, printed } = await playSwitch(
    {
      value: false,
      backgroundMode: 'IMAGE',
      backgroundOpenImage: on,
      backgroundCloseImage: off,
    },
    `Tovi.setSwitchWidgetState('${ID}', false)`,
  )
  const box = root.querySelector<HTMLElement>('.switch-picture')!
  const shown: (string | undefined)[] = []
  const watch = new MutationObserver(() => {
    shown.push(/svg\+xml,(\w+)/.exec(box.style.backgroundImage)?.[1])
  })
  watch.observe(box, { attributeFilter: ['style'] })
  await tap()
  await expect.poll(() => shown).toEqual(['on', 'off'])
  expect(printed()).toEqual(['true', 'false'])
})
