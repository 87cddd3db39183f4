/*
 * Checks how dispatched actions reach their handlers, first through the shared store and then by
 * calling one task directly. The first test relies on nothing having started the editor before it.
 */
import { expect, test, vi } from 'vitest'

import { startEditor } from '#editor/startEditor.ts'
import { dispatchAndWait, dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { createHandlerTask } from '#editor/store/handlerTask.ts'

const addSound = {
  type: 'ASYNC_ADD_SOUND_FROM_RESOURCE',
  payload: { soundFiles: [{ id: 'a', name: 'a', cdnUrl: '' }] },
} as const
const countSounds = () => editorStore.getState().resource.soundFileList.size

test('tasks run from the start on, once for each action, before its sender goes on', async () => {
  dispatchEditorAction(addSound)
  expect(countSounds()).toBe(0)
  // A second start must not add handlers again: the next dispatch would then add two sounds, and
  // the count would be 2 instead of 1.
  startEditor()
  startEditor()
  dispatchEditorAction(addSound)
  expect(countSounds()).toBe(1)
  await dispatchAndWait(addSound)
  expect(countSounds()).toBe(2)
})

test('a failure reaches who waits for it, else the console', async () => {
  const failure = new Error('no')
  const task = createHandlerTask({
    FAIL: () => {
      throw failure
    },
  })
  const logged = vi.spyOn(console, 'error').mockReturnValue(undefined)
  const [resolve, reject] = [vi.fn<() => void>(), vi.fn<() => void>()]
  await task({ type: 'FAIL', resolve, reject })
  expect(reject.mock.calls).toEqual([[failure]])
  expect(logged).not.toHaveBeenCalled()
  // A `reject` without its `resolve` does not count as somebody waiting, so this failure goes to
  // the console.
  await task({ type: 'FAIL', reject })
  expect(logged.mock.calls).toEqual([[failure]])
  expect(reject).toHaveBeenCalledTimes(1)
})
