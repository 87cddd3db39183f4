import { expect, test } from 'vitest'

import { buildWidgetBlockTemplate } from '#editor/blocklang/groups/widgets/toolboxTemplate.ts'
import type { PropertyBlockOptions, WidgetPropertyDescriptor } from '#work/widgetTypeDescriptor.ts'

const property = (
  key: string,
  blockOptions?: PropertyBlockOptions,
  readonly = false,
): WidgetPropertyDescriptor => ({ key, label: key, valueType: 'string', readonly, blockOptions })
const method = (key: string, blockOptions = {}) => ({ key, label: key, params: [], blockOptions })

test('the toolbox lists events, methods, setters and getters as the type orders them', () => {
  const template = buildWidgetBlockTemplate(
    'w',
    'DICE',
    {
      type: 'DICE',
      icon: '',
      title: '',
      properties: [
        property('__visible'),
        property('readonly', undefined, true),
        property('settable', { setter: {} }, true),
        property('hidden', { generateBlock: false }),
        property('written', { generateBlock: false, setter: { space: 20 } }),
        property('first', { getter: { generateBlock: false }, setter: { order: 30_000.5 } }),
      ],
      methods: [
        method('last', { order: 29_000, line: '更多' }),
        method('none', { generateBlock: false }),
        method('roll'),
      ],
      events: [{ key: 'onRoll', label: '', params: [] }],
    },
    false,
  )
  const names = template.map((xml) =>
    [...xml.matchAll(/<sep gap="\d+"|<label|(?:event|method|property)="\w+"|widget_[gs]et/g)].join(
      ' ',
    ),
  )
  expect(names).toEqual([
    'event="onRoll"',
    '<sep gap="45"',
    'method="roll"',
    '<label method="last"',
    '<sep gap="45"',
    'widget_set property="first"',
    'widget_set property="settable"',
    'widget_set property="written" <sep gap="20"',
    'widget_set property="__visible"',
    '<sep gap="45"',
    'widget_get property="readonly"',
    'widget_get property="settable"',
    '<sep gap="45"',
    'widget_get property="__visible"',
  ])
})
