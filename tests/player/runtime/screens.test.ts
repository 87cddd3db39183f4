import { beforeEach, expect, test } from 'vitest'

import type { RuntimeLogRecord } from '#player/core/runtimeLog.ts'
import { getStore } from '#player/core/store.ts'

import { openWork, runProgram, screenRecord, watchLog } from '../openWork.ts'

let log: RuntimeLogRecord[]

beforeEach(() => {
  const screenList = [
    screenRecord({ id: 'SCREEN_1', title: '首页' }),
    screenRecord({ id: 'SCREEN_2', title: '同名' }),
    screenRecord({ id: 'SCREEN_3', title: '同名' }),
  ]
  openWork([], { screenList, initialScreenId: 'SCREEN_1' })
  log = watchLog()
})

test.each([
  ['navigateToScreen(3)', 'SCREEN_3', ''],
  ["navigateToScreen('同名', 0)", 'SCREEN_2', 0],
  ["navigateToScreen('SCREEN_3', null)", 'SCREEN_3', null],
  ["navigateToNextScreen('SCREEN_2', 'hi')", 'SCREEN_3', 'hi'],
  ["navigateToNextScreen('SCREEN_3')", 'SCREEN_1', ''],
  ["navigateToPrevScreen('SCREEN_1')", 'SCREEN_1', ''],
  ["navigateToNextScreen('SCREEN_none')", 'SCREEN_1', ''],
  ['navigateToScreen(0)', 'SCREEN_1', '', 'screenIndexNotExist'],
  ['navigateToScreen(1.5)', 'SCREEN_1', '', 'screenIndexNotExist'],
  ['navigateToScreen(NaN)', 'SCREEN_1', '', 'screenIndexNotExist'],
  ["navigateToScreen('无')", 'SCREEN_1', '', 'screenTitleNotExist'],
  ['navigateToScreen(true)', 'SCREEN_1', '', 'screenTypeNotNumberAndString'],
])('%s shows %s with the parameter %j', (call, screenId, param, messageId = '') => {
  runProgram(`Tovi.${call}`)
  expect(getStore().getState()).toMatchObject({
    currentScreenId: screenId,
    currentScreenParam: param,
  })
  expect(log.map(({ message }) => message)).toEqual(
    messageId ? [`%{TOVI_player/${messageId}}`] : [],
  )
})
