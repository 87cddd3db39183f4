import { insertOp, type JSONOp, replaceOp } from 'ot-json1'
import { beforeEach, expect, test, vi } from 'vitest'

import { httpClient } from '#base/httpClient.ts'
import '#base/messages/editorMessages.ts'
import { settings } from '#base/settings.ts'
import { delay } from '#base/timing.ts'
import {
  importExtensionWidgetCode,
  loadProjectExtensionWidgets,
  onWidgetImport,
} from '#editor/blocklang/extensionImport.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { coEditSession } from '#editor/coedit/session.ts'
import { closeConfirmDialog } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getComponent } from '#work/componentRegistry.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'
import { getUnsafeExtensionWidgetList } from '#work/widgetTypeRegistry.ts'

import { SharedWork } from '../../../stand-ins/services/sharedWork.ts'
import { makeDice } from '../../dice.ts'
import { widgetRecord } from '../../player/openWork.ts'
import { openBlankProject } from '../tasks/openBlankProject.ts'
import { MemoryConnection } from './memoryConnection.ts'

const CODE = `
  exports.types = { type: 'dice', title: '骰子', isInvisibleWidget: true,
    properties: [], methods: [], events: [] }
  exports.widget = class extends InvisibleWidget {}`
const ENTRY = { type: 'EXTENSION_DICE', id: 3, cdnUrl: `${settings.WIDGET_CATALOGUE_BASE}dice.js` }
const getNotice = () => editorStore.getState().common.confirmDialogInfo

let work: SharedWork
const friend = { send() {} }
const changeAsFriend = (op: JSONOp) =>
  work.receive(friend, 'operation', { revision: work.history.length, op: [[op]] })

beforeEach(async () => {
  vi.spyOn(console, 'debug').mockReturnValue()
  await loadProjectExtensionWidgets([], [])
  openBlankProject('首页')
  work = new SharedWork()
  const connect = () => new MemoryConnection(work, makeDice(1))
  coEditSession.handIn({ oTHelper, tamberOTAdapter: { start() {}, stop() {} }, connect })
  void coEditSession.init('1')
  await coEditSession.client!.waitInitial()
  await delay(0)
  work.receive(friend, 'join', undefined)
})

test('what one imports is offered to the others, too', async () => {
  onWidgetImport((entry) => oTHelper.extensionWidget?.clientOp.addUnsafeExtensionWidget(entry))
  const entry = { type: 'UNSAFE_EXTENSION_DICE', code: CODE }
  changeAsFriend(insertOp(['unsafeExtensionWidgetList', 0], entry))
  await expect.poll(() => getNotice().title).toBe('控件 骰子（DICE） 加载完成')
  expect(getComponent(entry.type)).toBeDefined()

  const newer = { ...entry, code: CODE.replace('骰子', '大骰子') }
  changeAsFriend(replaceOp(['unsafeExtensionWidgetList', 0], entry, newer))
  await expect.poll(() => getNotice().title).toBe('控件 大骰子（DICE） 加载完成')
  expect(getUnsafeExtensionWidgetList()).toEqual([newer])

  await importExtensionWidgetCode(CODE.replace('dice', 'coin'), false)
  await expect
    .poll(() => work.doc)
    .toMatchObject({
      unsafeExtensionWidgetList: [newer, { type: 'UNSAFE_EXTENSION_COIN' }],
    })
  expect(work.history).toHaveLength(3)
})

test("a friend's widget leaves the question that somebody is just answering", async () => {
  await importExtensionWidgetCode(CODE, false)
  const imported = importExtensionWidgetCode(CODE.replace('骰子', '大骰子'), false)
  await expect.poll(() => getNotice().visible).toBe(true)
  const cup = { type: 'UNSAFE_EXTENSION_CUP', code: CODE.replace('dice', 'cup') }
  changeAsFriend(insertOp(['unsafeExtensionWidgetList', 0], cup))
  await expect.poll(() => getComponent(cup.type)).toBeDefined()
  await delay(0)
  const { onConfirm } = getNotice()
  dispatchEditorAction(closeConfirmDialog())
  onConfirm!()
  expect(await imported).toMatchObject({ title: '大骰子' })
})

test.each([
  ['comes', { data: new Blob([CODE]) }],
  ["can't be fetched", undefined],
])('a widget whose type %s is there as it is by then', async (_, answer) => {
  vi.spyOn(console, 'error').mockReturnValue()
  let settle = () => {}
  vi.spyOn(httpClient, 'get').mockImplementation(
    () =>
      new Promise((resolve, reject) => {
        settle = () => (answer ? resolve(answer as never) : reject(new Error('Network Error')))
      }),
  )
  const [screenId] = Object.keys((work.doc as { screens: object }).screens)
  const path = ['screens', screenId!, 'widgets', 'EXTENSION_DICE_1']
  const widget = widgetRecord({ id: 'EXTENSION_DICE_1', attributes: { dots: 1 } })
  changeAsFriend(insertOp(['extensionWidgetList', 0], ENTRY))
  changeAsFriend(insertOp(path, { ...widget, type: ENTRY.type } as never))
  await expect.poll(() => getNotice().title).toBe('正在加载控件...')
  changeAsFriend(insertOp([...path, 'attributes', 'colour'], 'red'))
  await expect.poll(() => coEditSession.getDoc()).toEqual(work.doc)
  settle()
  await expect.poll(() => getWidgetById(widget.id)?.attributes).toEqual({ dots: 1, colour: 'red' })
  expect(Boolean(getComponent(ENTRY.type))).toBe(Boolean(answer))
  expect(getNotice().visible).toBe(Boolean(answer))
})
