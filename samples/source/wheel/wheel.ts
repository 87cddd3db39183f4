// What shall we eat today? A wheel decides that its author wrote as a widget of his own.
import { readFileSync } from 'node:fs'

import { compileExtensionWidget } from '#player/device/extension/compileExtensionWidget.ts'
import { registerWidgetTypeEntry } from '#work/widgetTypeRegistry.ts'

import { join, text } from '../savedBlocks.ts'
import { callMethod, setWidget, whenPressed, whenWidgetTells } from '../widgetBlocks.ts'
import { button, extensionWidget, label } from '../widgets.ts'
import { packWork } from '../work.ts'

/**
 * One name in three roles: the type in the registry, the key of the code within the work, and the
 * type of the placed widget. They have to agree for the widget to find its code.
 */
const TYPE = 'UNSAFE_EXTENSION_LUCKY_WHEEL'
/**
 * The blocks get the type from this id by cutting off the last underscore and what follows, so the
 * ending must not contain another underscore.
 */
const WHEEL = `${TYPE}_1`
const SPIN = 'NEW_BUTTON_WIDGET_spin'
/**
 * A label is a button without a visible background, so its id has the prefix of a button and its
 * words are changed through the property text.
 */
const ANSWER = 'NEW_BUTTON_WIDGET_answer'

/**
 * The path starts from the working directory, not from this module, so the program has to be
 * started where samples lies. The same text is registered and packed. Registration is awaited
 * before the work is put together, as its blocks need the type.
 */
const code = readFileSync('samples/source/wheel/luckyWheel.jsx', 'utf8')
// The blocks of a widget are made from what its code tells of it.
registerWidgetTypeEntry({ type: TYPE, code, ...(await compileExtensionWidget(code, false)) })

const table = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 360 640">
<path d="M0 0h360v640H0z" fill="#FFE9CF"/>
<path d="M0 0h360v640H0z" fill="url(#cloth)"/>
<defs><pattern id="cloth" width="48" height="48" patternUnits="userSpaceOnUse">
<path d="M0 0h24v48H0zM0 0h48v24H0z" fill="#FFD9AE" opacity=".45"/></pattern></defs>
</svg>`

/**
 * A press calls spin, and the answer is written only when the wheel tells onStop. The key option
 * in that event is the one that the widget's code declares. The six dishes here take the place of
 * its default options.
 */
export const wheel = packWork({
  id: '1005',
  pictures: { '桌布.svg': table },
  extensionWidgets: { [TYPE]: code },
  screens: [
    {
      id: 'SCREEN_wheel',
      title: '今天吃什么',
      backgroundColor: '#FFE9CFFF',
      backgroundImage: '桌布.svg',
      widgets: [
        label(ANSWER, {
          title: '答案',
          at: [20, 24],
          size: [320, 56],
          text: '今天吃什么？',
          textColor: '#5A3E2BFF',
          maxFontSize: 30,
        }),
        extensionWidget(WHEEL, TYPE, {
          title: '转盘',
          at: [20, 96],
          size: [320, 400],
          options: '火锅\n饺子\n炒饭\n寿司\n汤面\n沙拉',
          angle: 0,
        }),
        button(SPIN, {
          title: '转一转',
          at: [90, 528],
          size: [180, 56],
          text: '转一转',
          textColor: '#FFFFFFFF',
          maxFontSize: 20,
          templateMode: 'CIRCLE_FILL',
          backgroundColor: '#E4573DFF',
        }),
      ],
      blocks: [
        whenPressed(SPIN, callMethod(WHEEL, 'spin')),
        whenWidgetTells(WHEEL, 'onStop', ['option', '选中的选项'], (option) => [
          setWidget(ANSWER, 'text', join(text('今天吃'), option, text('！'))),
        ]),
      ],
    },
  ],
})
