import { expect, onTestFinished, test, vi } from 'vitest'

import { createUploads, type Line } from '#editor/tasks/uploads/createUploads.ts'

test('to wait for uploads takes as long as one of them moves, whatever uploads begin meanwhile', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const uploads = createUploads(() => {})
  const ends: (() => void)[] = []
  let noteMove = () => {}
  const upload = ({ onprogress }: Line) => {
    noteMove = onprogress
    return new Promise<void>((resolve) => void ends.push(resolve))
  }
  void uploads.start('slow', upload)
  // An upload whose picture has been removed since.
  void uploads.start('removed', () => new Promise(() => {}))
  const outcome = vi.fn<(error: Error | void) => void>()
  const wait = () => void uploads.settle(['slow', 'later']).then(outcome, outcome)

  wait()
  void uploads.start('later', upload)
  for (let step = 0; step < 9; step++) {
    await vi.advanceTimersByTimeAsync(15_000)
    noteMove()
  }
  expect(outcome).not.toHaveBeenCalled()
  ends[0]!()
  await vi.advanceTimersByTimeAsync(0)
  expect(outcome.mock.lastCall).toEqual([undefined])

  wait()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(outcome.mock.lastCall).toEqual([new Error('the uploads make no progress')])
  // Other transfers on the line don't count as progress of these uploads.
  uploads.noteMove()
  wait()
  await vi.advanceTimersByTimeAsync(0)
  expect(outcome).toHaveBeenCalledTimes(3)
})
