import { beforeEach, expect, test } from 'vitest'

import type { RuntimeLogRecord } from '#player/core/runtimeLog.ts'
import { registerWidgetPackages } from '#player/registerWidgetPackages.ts'

import { openWork, runProgram, watchLog, widgetRecord } from '../openWork.ts'

registerWidgetPackages()

const CAT = { id: 'cat.png', extension: '.png', cdnUrl: 'https://files.test/小猫.png', source: '' }

let log: RuntimeLogRecord[]

beforeEach(() => {
  openWork([widgetRecord({ id: 'IMAGE_WIDGET_1', attributes: { fileId: CAT.id } })], {
    imageFileMap: { [CAT.id]: CAT },
    iconFileMap: { i1: { id: 'i1', name: 'star', cdnUrl: 'https://files.test/star.svg', md5: '' } },
  })
  log = watchLog()
})

const REFUSED = 'refused'

test.each([
  ["setImageWidgetImageId('IMAGE_WIDGET_1', '')", 'getImageWidgetImageId', ''],
  ["setImageWidgetImageId('IMAGE_WIDGET_1', 'star.svg')", 'getImageWidgetImageId', 'star.svg'],
  ["setImageWidgetImageId('IMAGE_WIDGET_1', 'dog.png')", 'getImageWidgetImageId', CAT.id, REFUSED],
  ["setImageWidgetSourceFile('IMAGE_WIDGET_1')", 'getImageWidgetImageId', CAT.id, REFUSED],
  ["setProperty('IMAGE_WIDGET_1', 'fileId', 'dog.png')", 'getImageWidgetImageId', CAT.id, REFUSED],
  [
    "setImageWidgetBackgroundColor('IMAGE_WIDGET_1', 'red')",
    'getImageWidgetBackgroundColor',
    'red',
  ],
  [
    "setImageWidgetBackgroundColor('IMAGE_WIDGET_1', 5)",
    'getImageWidgetBackgroundColor',
    undefined,
    REFUSED,
  ],
])('after %s %s gives %j', (call, getter, value, isRefused = '') => {
  runProgram(`Tovi.${call}`)
  expect(runProgram(`return Tovi.${getter}('IMAGE_WIDGET_1')`)).toBe(value)
  expect(log).toHaveLength(isRefused ? 1 : 0)
})

test('the address of a picture of the work is fit for a request', () => {
  expect(runProgram(`return Tovi.getImageFileUri(${JSON.stringify(CAT)})`)).toBe(
    'https://files.test/%E5%B0%8F%E7%8C%AB.png',
  )
  expect(runProgram('return Tovi.getImageFileUri()')).toBeUndefined()
})
