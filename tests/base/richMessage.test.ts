import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'

import { DEFAULT_LOCALE, mergeMessages } from '#base/messages.ts'
import { formatRichMessage } from '#base/richMessage.ts'

test('the tags of a text become elements, those of a value stay text', () => {
  mergeMessages({ [DEFAULT_LOCALE]: { rich: '<p>有<b>{n}</b>个</p><p>{m}</p>完' } })
  const content = formatRichMessage('rich', { n: 3, m: '<b>x</b>' })
  expect(renderToStaticMarkup(createElement('i', null, ...content))).toBe(
    '<i><p>有<b>3</b>个</p><p>&lt;b&gt;x&lt;/b&gt;</p>完</i>',
  )
})
