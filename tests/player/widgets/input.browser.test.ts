import { expect, test } from 'vitest'
import { cdp } from 'vitest/browser'

import { pressMouseOn } from '../../mouse.ts'
import { packagedWork, widgetRecord } from '../openWork.ts'
import { playWork } from '../playWork.ts'

const ID = 'INPUT_WIDGET_1'
const VALUE = `Tovi.getInputWidgetValue('${ID}')`

async function click(element: Element) {
  const release = await pressMouseOn(element)
  await release()
}

/** Key by key; "<" is the left arrow. */
async function type(keys: string) {
  for (const key of keys) {
    const event = key === '<' ? { key: 'ArrowLeft', windowsVirtualKeyCode: 37 } : { text: key }
    await cdp().send('Input.dispatchKeyEvent', { type: 'keyDown', ...event })
    await cdp().send('Input.dispatchKeyEvent', { type: 'keyUp', ...event })
  }
}

async function playInput(blockCode: string, attributes = {}) {
  const input = widgetRecord({
    id: ID,
    size: { width: 200, height: 48 },
    attributes: {
      value: '',
      placeholder: '姓名',
      templateMode: 'OUTLINED_NORMAL',
      backgroundColor: '#5DC5FB',
      ...attributes,
    },
  })
  const played = await playWork(packagedWork([input], { blockCode }))
  const root = played.document.getElementById(ID)!
  return { ...played, root, field: root.querySelector('input')! }
}

test('every letter is stored before the program hears of it, and the caret stays', async () => {
  const { field, printed } = await playInput(`
    Tovi.onInputChange('${ID}', async () => Tovi.consoleLog('', '', ${VALUE}))`)
  await click(field)
  await type('ac<b')
  expect(field.value).toBe('abc')
  expect(field.selectionStart).toBe(2)
  await expect.poll(printed).toEqual(['a', 'ac', 'abc'])
})

test('a program that rewrites the text leaves the caret inside it', async () => {
  const { field } = await playInput(`
    Tovi.onInputChange('${ID}', asyncScheduler.plan(async () => {
      Tovi.setInputWidgetValue('${ID}', ${VALUE}.toUpperCase())
    }))`)
  await click(field)
  await type('ac<b')
  await expect.poll(() => field.value).toBe('ABC')
  expect(field.selectionStart).toBe(2)
})

test('an input method composes its word although the program cuts the text meanwhile', async () => {
  const { field } = await playInput(`
    Tovi.onInputChange('${ID}', async () => {
      Tovi.setInputWidgetValue('${ID}', ${VALUE}.slice(0, 3))
    })`)
  await click(field)
  for (const text of ['n', 'ni', 'ni h', 'ni ha', 'ni hao']) {
    await cdp().send('Input.imeSetComposition', {
      text,
      selectionStart: text.length,
      selectionEnd: text.length,
    })
    expect(field.value).toBe(text)
  }
  await cdp().send('Input.insertText', { text: '你好' })
  expect(field.value).toBe('你好')
  await cdp().send('Input.insertText', { text: '小猫' })
  await expect.poll(() => field.value).toBe('你好小')
})

test('a field that is disabled while someone types is at rest when it is enabled again', async () => {
  const { field, root, printed } = await playInput(`
    const tell = (name) => async () => Tovi.consoleLog('', '', name)
    Tovi.onInputFocus('${ID}', tell('focus'))
    Tovi.onInputBlur('${ID}', tell('blur'))
    Tovi.onInputChange('${ID}', async () => {
      Tovi.setInputWidgetValue('${ID}', '')
      Tovi.setInputWidgetDisabled('${ID}', true)
      await AsyncScheduler.sleep(100)
      Tovi.setInputWidgetDisabled('${ID}', false)
      Tovi.consoleLog('', '', 'enabled')
    })`)
  const atRest = root.style.border
  await click(field)
  expect(field.placeholder).toBe('')
  expect(root.style.border).not.toBe(atRest)
  await type('a')
  await expect.poll(printed).toEqual(['focus', 'enabled'])
  expect(field).toMatchObject({ placeholder: '姓名', value: '', disabled: false })
  expect(root.style.border).toBe(atRest)
})

test('a placeholder that is set while the field has the focus shows, also when it is the same as before', async () => {
  const { field, window } = await playInput(`
    Tovi.onInputFocus('${ID}', async () => {
      Tovi.setInputWidgetPlaceholder('${ID}', '昵称')
      while (!window.isSeen) await AsyncScheduler.sleep(10)
      Tovi.setInputWidgetPlaceholder('${ID}', '姓名')
    })`)
  await click(field)
  await expect.poll(() => field.placeholder).toBe('昵称')
  Object.assign(window, { isSeen: true })
  await expect.poll(() => field.placeholder).toBe('姓名')
})

test('a long error message wraps at the width of its field', async () => {
  const { root } = await playInput('', {
    errorMessage: '请填写您的真实姓名，不要使用昵称或者特殊符号',
  })
  const message = root.querySelector('.input-error')!
  expect(message.scrollWidth).toBe(message.clientWidth)
  expect(message.getBoundingClientRect().right).toBeLessThanOrEqual(
    root.getBoundingClientRect().right,
  )
})
