import { useLayoutEffect } from 'react'
import { expect, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'

import { renderEditorWidget } from '#editor/onScreen/renderEditorWidget.tsx'
import type { OnWidgetEdit } from '#editor/onScreen/WidgetFrame.tsx'
import { editorStore } from '#editor/store/editorStore.ts'
import { compileExtensionWidget } from '#player/device/extension/compileExtensionWidget.ts'
import { createComponentRecord } from '#work/componentRecords.ts'
import { registerComponents, unregisterComponent, WidgetCategory } from '#work/componentRegistry.ts'
import { loadEditorWidgetMap } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'
import type { WidgetTypeDescriptor } from '#work/widgetTypeDescriptor.ts'

import { show, showChanging } from '../kit/show.ts'

const widget = (id: string, fields: Partial<WidgetRecord> = {}): WidgetRecord => ({
  id,
  type: id.replace(/_\d+$/, ''),
  position: { x: 10, y: 20 },
  size: { width: 120, height: 60 },
  visible: true,
  attributes: {},
  ...fields,
})
const types = (type: string) =>
  ({ type, isInvisibleWidget: false, properties: [] }) as unknown as WidgetTypeDescriptor

/** A widget whose texts can be edited as soon as it is drawn. */
let edit: OnWidgetEdit
function Note({ id, onEdit }: WidgetRecord & { onEdit: OnWidgetEdit }) {
  useLayoutEffect(() => {
    edit = onEdit
  })
  const style = { width: 120, height: 60, font: '16px/20px monospace' }
  return <div id={id} data-click-type={id === 'TEXT_WIDGET_2' ? 'NONE' : 'CLICK'} style={style} />
}
registerComponents(WidgetCategory.UI, [
  createComponentRecord(types('TEXT_WIDGET'), Note),
  createComponentRecord(types('IMAGE_WIDGET'), () => null),
])

function showWidget(record: WidgetRecord, forceRender = false): HTMLElement {
  return show(renderEditorWidget({ widget: record, forceRender }))
}

/** Opens the editor over a text, as a widget's own view does. */
function editText(text: string, options: Parameters<OnWidgetEdit>[2] = {}) {
  const place = showWidget(widget('TEXT_WIDGET_1'))
  const target = place.querySelector<HTMLElement>('#TEXT_WIDGET_1')!
  target.textContent = text
  const callback = vi.fn<(text: string) => void>()
  const open = async () => {
    edit(target, callback, options)
    await expect.poll(() => document.activeElement?.className).toMatch(/^tovi-widget-editor/)
    return document.activeElement as HTMLElement
  }
  return { place, target, callback, open }
}
const blur = () => (document.activeElement as HTMLElement).blur()
/** The letters of a Chinese word that isn't chosen yet. */
const spell = (text: string) =>
  cdp().send('Input.imeSetComposition', {
    text,
    selectionStart: text.length,
    selectionEnd: text.length,
  })

test.each([
  ['Q&A <b>', 'x', 'Q&A <b>x'],
  ['第一行\n', '二', '第一行\n二'],
  ['a', '{Enter}', 'a\n'],
  ['a\n', '{Enter}b', 'a\n\nb'],
  ['a', '{Enter}b{Backspace}', 'a\n'],
])('%j and the keys %j make %j', async (text, keys, result) => {
  const { target, callback, open } = editText(text)
  await open()
  expect(target.style.opacity).toBe('0')
  await userEvent.keyboard(keys)
  blur()
  await expect.poll(() => callback.mock.calls).toEqual([[result]])
  expect(target.style.opacity).toBe('1')
})

test('Chinese can be typed into an empty last line', async () => {
  const { callback, open } = editText('第一行\n')
  await open()
  await spell('n')
  await spell('ni')
  await cdp().send('Input.insertText', { text: '你' })
  blur()
  await expect.poll(() => callback.mock.calls).toEqual([['第一行\n你']])
})

test('a text that is only looked at stays, and can be opened again', async () => {
  const { callback, open, place } = editText('a\n\n')
  for (let time = 0; time < 2; time++) {
    const box = await open()
    blur()
    expect(getComputedStyle(box).display).toBe('none')
    editorStore.dispatch({ type: 'SET_STAGE_SCALE', payload: 2 + time })
    expect(getComputedStyle(box).display).toBe('none')
  }
  expect(place.querySelectorAll('.tovi-widget-editor')).toHaveLength(1)
  expect(callback).not.toHaveBeenCalled()
})

test('a growing box tells its text while one types, and holds no more than it may', async () => {
  const { callback, open } = editText('abc', { sizeAdaptive: 3, maxLength: 5 })
  const box = await open()
  await userEvent.keyboard('d')
  await expect.poll(() => callback.mock.calls).toEqual([['abcd']])
  await userEvent.keyboard('ef')
  expect(box.textContent).toBe('abcde')

  await userEvent.keyboard('{Backspace}{Backspace}')
  await spell('ni')
  await spell('ni hao')
  await cdp().send('Input.insertText', { text: '你好' })
  expect(box.textContent).toBe('abc你好')
})

test('one line ends with Enter, and tells its text once', async () => {
  const { callback, open, target } = editText('<i>', { isMultipleRow: false })
  const input = (await open()) as HTMLInputElement
  await userEvent.keyboard('!{Enter}')
  expect(callback.mock.calls).toEqual([['<i>!']])
  expect([target.style.opacity, input.style.display]).toEqual(['1', 'none'])
})

test('the editor lies over its text, also on a scaled stage', async () => {
  const { place, target, open } = editText('a')
  place.style.cssText = 'transform: scale(0.5); position: absolute; top: 30px; left: 40px'
  const box = await open()
  const boundsOf = (element: Element) => {
    const { left, top, width, height } = element.getBoundingClientRect()
    return [left, top, width, height].map(Math.round)
  }
  expect(boundsOf(box)).toEqual(boundsOf(target))
})

test('nothing is edited where a click means something else', () => {
  const place = showWidget(widget('TEXT_WIDGET_2'))
  edit(place.querySelector<HTMLElement>('#TEXT_WIDGET_2')!, () => {})
  expect(place.querySelector('.tovi-widget-editor')).toBeNull()
})

test('a child is drawn by its list viewer alone, and shows that it is chosen', () => {
  const child = widget('IMAGE_WIDGET_2', { parentId: 'LIST_VIEWER_WIDGET_1' })
  loadEditorWidgetMap({ [child.id]: child, LIST_VIEWER_WIDGET_1: widget('LIST_VIEWER_WIDGET_1') })
  editorStore.dispatch({ type: 'SELECT_PROJECT_WIDGET', payload: { widgetId: child.id } })
  expect(showWidget(child).innerHTML).toBe('')
  expect(showWidget(child, true).firstElementChild?.className).toBe(
    'tovi-widget-wrapper tovi-child-widget tovi-child-widget-full tovi-child-widget-selected',
  )
})

test("an extension widget's controls take no press on the stage, and its failure harms nothing else", async () => {
  vi.spyOn(console, 'error').mockReturnValue(undefined)
  const press = vi.fn<() => void>()
  class Map {
    props: { city: string; __width: number }
    constructor(props: Map['props']) {
      this.props = props
    }
    render() {
      const { city, __width } = this.props
      if (!city) throw new Error('no city')
      return <button onClick={press}>{`${city} ${__width}`}</button>
    }
  }
  registerComponents(WidgetCategory.EXTENSION, [createComponentRecord(types('EXTENSION_MAP'), Map)])
  const place = showWidget(widget('EXTENSION_MAP_1', { attributes: { city: '北京' } }))
  const button = place.querySelector('button')!
  expect(button.textContent).toBe('北京 120')
  await userEvent.click(button, { force: true })
  expect(press).not.toHaveBeenCalled()

  const reported = vi.fn<(event: Event) => void>((event) => event.preventDefault())
  window.addEventListener('error', reported, { capture: true })
  const broken = showWidget(widget('EXTENSION_MAP_2', { attributes: { city: '' } }))
  expect(broken.querySelector('#EXTENSION_MAP_2')?.textContent).toBe('')
  const count = reported.mock.calls.length
  await expect.poll(() => reported.mock.calls.length).toBe(count + 1)
  window.removeEventListener('error', reported, { capture: true })
})

test('a widget whose code failed is there once its author has brought a better version', async () => {
  vi.spyOn(console, 'error').mockReturnValue(undefined)
  const bring = (render: () => string) => {
    const record = createComponentRecord(
      types('EXTENSION_CLOCK'),
      class {
        render = render
      },
    )
    unregisterComponent(record.type)
    registerComponents(WidgetCategory.EXTENSION, [record])
  }
  const draw = () => renderEditorWidget({ widget: clock })
  const clock = widget('EXTENSION_CLOCK_1')
  bring(() => {
    throw new Error('no time')
  })
  window.addEventListener('error', (event) => event.preventDefault(), { once: true })
  const { place, redraw } = showChanging(draw())
  expect(place.textContent).toBe('')
  bring(() => '12:00')
  redraw(draw())
  expect(place.textContent).toBe('12:00')
})

test('what the code of an extension widget defines while it draws follows each change on the stage', async () => {
  const { types, widget: Sign } = await compileExtensionWidget(
    `exports.types = { type: 'SIGN', isInvisibleWidget: false }
    exports.widget = class extends VisibleWidget {
      constructor(props) { super(props); this.city = props.city }
      render = () => {
        const City = () => React.useState(this.city)[0]
        return <City />
      }
    }`,
    true,
  )
  registerComponents(WidgetCategory.EXTENSION, [createComponentRecord(types, Sign)])
  const draw = (city: string) =>
    renderEditorWidget({ widget: widget('EXTENSION_SIGN_1', { attributes: { city } }) })
  const { place, redraw } = showChanging(draw('北京'))
  redraw(draw('上海'))
  expect(place.textContent).toBe('上海')
})
