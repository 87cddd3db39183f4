/*
 * Runs an editor in the browser against started services and compares what the service holds with
 * what the editor's session holds. The steps build on one another: the work created first is the
 * one that is edited while an upload and an operation fail. The service is read by a request of
 * its own, past the editor, so a poll passes only once a change has arrived there.
 */
import { replaceOp } from 'ot-json1'
import { expect, test } from 'vitest'

import { environmentConfig } from '#base/settings.ts'
import { coEditSession } from '#editor/coedit/session.ts'
import type { ProjectDocument } from '#editor/project/savedProject.ts'
import { startEditor } from '#editor/startEditor.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { dispatchAndWait, dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'

import { startServices } from '../../services.ts'

const services = await startServices()
startEditor()

const DOT = '<svg xmlns="http://www.w3.org/2000/svg" width="1" height="1"/>'

async function getShared(workId: string) {
  const reply = await fetch(`${environmentConfig.serverHost}/coediting/${workId}`)
  return ((await reply.json()) as { data: { doc?: ProjectDocument } }).data.doc
}

test('a shared work reaches the service whole, and so does what a break holds up', async () => {
  // The note of two million characters makes the first document large, so that sending it whole
  // takes more than a trifle.
  const screen = { ...createScreenRecord('首页'), id: 'S', widgets: {}, note: 'x'.repeat(2e6) }
  const json = { title: '钟', version: 3, screens: { S: screen }, screenIds: ['S'] }
  await dispatchAndWait({
    type: 'ASYNC_CREATE_PROJECT',
    payload: { json, projectId: '8', isCollWork: true },
  })
  const isOpen = () => editorStore.getState().common.isProjectFinishedOpen
  expect(isOpen()).toBe(false)
  await expect.poll(isOpen).toBe(true)
  // Nobody waits longer than five seconds for a slow service: it gets the work later then.
  await expect.poll(() => getShared('8')).toEqual(coEditSession.getDoc())

  // With the connection the upload of a picture fails.
  dispatchEditorAction({ type: 'SET_USER_INFO', payload: { id: 1, nickname: '小满' } })
  // The catch lets the test go on if the import rejects. The last poll then waits until the
  // picture has an address after all.
  await services.fail('GET /cdn/qi-niu/tokens/uploading', { status: 500 })
  await dispatchAndWait({
    type: 'ASYNC_IMPORT_IMAGE_TO_RESOURCE_LIBRARY',
    payload: { fileList: [new File([DOT], '点.svg', { type: 'image/svg+xml' })] },
  }).catch(() => {})
  // Set up before the title changes, so that the operation for the new title is there to be
  // dropped.
  await services.fail('SOCKET operation', 'drop')
  coEditSession.applyClient(replaceOp(['title'], true, '表'))
  await expect.poll(async () => (await getShared('8'))?.title).toBe('表')
  await expect
    .poll(async () => (await getShared('8'))?.imageFileList[0]?.cdnUrl)
    .toMatch(/^http.*svg$/)

  await dispatchAndWait({ type: 'ASYNC_CREATE_PROJECT', payload: {} })
  expect([coEditSession.client, isOpen()]).toEqual([undefined, true])
})
