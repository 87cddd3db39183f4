/*
 * Drives one shared `DialogQueue`, and two `ConfirmDialog`s without a queue, with real clicks and
 * keys in the browser. What is on screen is read from the headings in the page, and the answers
 * are seen through mock handlers. A dialog may come or go some time after the call that causes it,
 * so the tests wait with `showsOnly` before they act again. The queue outlives each test and has
 * to be emptied after it.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'

import { ConfirmDialog } from '#kit/dialogs/ConfirmDialog.tsx'
import { DialogQueue } from '#kit/dialogs/dialogQueue.tsx'

import { show } from './show.ts'

const queue = new DialogQueue()

afterEach(() => {
  // The waiting dialogs go first, so that none is left to follow the one that is destroyed next.
  queue.boxQueue.length = 0
  queue.destroyCurrentBox()
})

const titles = () => [...document.querySelectorAll('.tovi-dialog h2')].map((h2) => h2.textContent)

/**
 * Polls until the headings match, so it must be awaited. Without arguments it waits for an empty
 * list, which means that no dialog is left.
 */
const showsOnly = (...expected: string[]) => expect.poll(titles).toEqual(expected)

/**
 * Searches the whole page for the exact text and takes the first match. The `!` only quiets the
 * type checker: a wrong label gives undefined to the caller.
 */
const button = (label: string) =>
  [...document.querySelectorAll('button')].find(({ textContent }) => textContent === label)!

/** A handler that runs until the test ends it. */
function slowHandler() {
  // Holds the two ends of each call that is still running. The promise runs its executor at once,
  // so an entry is there as soon as the handler has been called.
  const ends: { resolve: () => void; reject: (reason: Error) => void }[] = []
  const handler = vi.fn<() => Promise<void>>(
    () => new Promise((resolve, reject) => ends.push({ resolve, reject })),
  )
  return {
    handler,
    // Takes the latest running call off the list, so each call is ended once. It throws if no call
    // is running.
    succeed: () => ends.pop()!.resolve(),
    fail: () => ends.pop()!.reject(Error('x')),
  }
}

test('dialogs come one after another, and a removed one opens no other', async () => {
  const ids = ['a', 'b', 'c', 'd'].map((title) => queue.appendDialog({ title }))
  await showsOnly('a')
  await userEvent.click(button('确定'))
  await showsOnly('b')
  // `c` is still waiting and `b` stays on screen; the id of the removed dialog comes back.
  expect(queue.removeDialog(ids[2]!)).toBe(ids[2])
  // Removing the shown dialog leaves the screen empty although `d` still waits.
  queue.removeDialog(ids[1]!)
  await showsOnly()
  // The new dialog starts the queue again, but `d` was there before it and comes first.
  queue.appendDialog({ title: 'e', confirmBtnVisible: false })
  await showsOnly('d')
  await userEvent.keyboard('{Escape}')
  await showsOnly('e')
  // `e` has no confirm button, and Enter closes it all the same.
  await userEvent.keyboard('{Enter}')
  await showsOnly()
})

test('Enter confirms after a click on the text, but presses a button that has the focus', async () => {
  const onConfirm = vi.fn<() => void>()
  const onCancel = vi.fn<() => void>()
  queue.appendDialog({ title: 'a', content: 'text', onConfirm, onCancel })
  await showsOnly('a')
  // With the focus on the cancel button Enter is a press of that button, so `onCancel` runs and
  // `onConfirm` does not.
  button('取消').focus()
  await userEvent.keyboard('{Enter}')
  await showsOnly()
  expect(onConfirm).not.toHaveBeenCalled()
  expect(onCancel).toHaveBeenCalledTimes(1)

  queue.appendDialog({ title: 'b', content: 'text', onConfirm })
  await showsOnly('b')
  // The click puts the focus on no button, so this time Enter falls to the dialog itself and
  // confirms.
  await userEvent.click(document.querySelector('.tovi-confirm-dialog-text')!)
  await userEvent.keyboard('{Enter}')
  await showsOnly()
  expect(onConfirm).toHaveBeenCalledTimes(1)
})

test('a key that is held since before the dialog came answers nothing', async () => {
  const onConfirm = vi.fn<() => void>()
  const ask = () => void queue.appendDialog({ title: 'a', isDangerous: true, onConfirm })
  show(
    <button type="button" onClick={ask}>
      delete
    </button>,
  )
  button('delete').focus()
  // Presses Enter three times over without letting go. The first press opens the dialog through
  // the focused button, and the repeats arrive while the key is still down.
  await userEvent.keyboard('{Enter>3}')
  await showsOnly('a')
  await userEvent.keyboard('{/Enter}')
  expect(onConfirm).not.toHaveBeenCalled()
  // Only this fresh press, after the release, counts as an answer.
  await userEvent.keyboard('{Enter}')
  await showsOnly()
  expect(onConfirm).toHaveBeenCalledTimes(1)
})

test.each([
  ['a button', 'button'],
  ['what acts as a button', '[role=button]'],
  ['a drawing', 'svg'],
])('Tab never leaves a dialog that opens while %s has the focus', async (_, selector) => {
  const place = show(
    <>
      <svg tabIndex={-1} />
      <button type="button">behind</button>
      <div role="button" tabIndex={0}>
        behind
      </div>
    </>,
  )
  // The drawing has a `tabIndex` of -1, so a script can focus it though Tab never stops there.
  place.querySelector<HTMLElement>(selector)!.focus()
  queue.appendDialog({ title: 'a' })
  await showsOnly('a')
  const focused: (string | null | undefined)[] = []
  for (const keys of [
    '{Tab}',
    '{Tab}',
    '{Tab}',
    '{Shift>}{Tab}{/Shift}',
    '{Shift>}{Tab}{/Shift}',
  ]) {
    await userEvent.keyboard(keys)
    // Noted after every key, so that a single step out of the dialog would show up as some other
    // text.
    focused.push(document.activeElement?.textContent)
  }
  // Two buttons make a ring: Tab goes from the first to the second and round to the first, then
  // Shift and Tab goes back round to the second and on to the first.
  expect(focused).toEqual(['取消', '确定', '取消', '确定', '取消'])
})

test('while a handler runs a dialog takes no second answer, and after a failure it does', async () => {
  const { handler, succeed, fail } = slowHandler()
  const onCancel = vi.fn<() => void>()
  const onDeny = vi.fn<() => void>()
  queue.appendDialog({ title: 'a', onConfirm: handler, onCancel, onDeny, denyText: '不了' })
  queue.appendDialog({ title: 'b' })
  await showsOnly('a')
  const answerAll = async () => {
    for (const label of ['确定', '取消', '不了']) await userEvent.click(button(label))
    // The last click may leave the focus on this button, and Enter would then press it instead of
    // asking the dialog to confirm.
    button('不了').blur()
    await userEvent.keyboard('{Enter}')
  }
  await answerAll()
  // Of the three clicks and the Enter only the first click got through.
  expect(handler).toHaveBeenCalledTimes(1)

  const failures: unknown[] = []
  // The failed handler is expected to surface as an error event on the window. Stopping it in the
  // capture phase keeps it from listeners that would report it as a failure of the test.
  const note = (event: ErrorEvent) => {
    event.preventDefault()
    event.stopImmediatePropagation()
    failures.push(event.error)
  }
  window.addEventListener('error', note, { capture: true })
  // The same `capture` has to be given here, or the listener would not be found and would stay.
  onTestFinished(() => window.removeEventListener('error', note, { capture: true }))
  fail()
  await expect.poll(() => failures.length).toBe(1)
  // The failure leaves `a` open and `b` waiting, so the user can answer again.
  expect(titles()).toEqual(['a'])

  await answerAll()
  expect(handler).toHaveBeenCalledTimes(2)
  succeed()
  await showsOnly('b')
  expect(onCancel).not.toHaveBeenCalled()
  expect(onDeny).not.toHaveBeenCalled()
})

test('a handler that ends late does not take the next dialog away', async () => {
  const { handler, succeed } = slowHandler()
  const id = queue.appendDialog({ title: 'a', onConfirm: handler })
  await showsOnly('a')
  await userEvent.click(button('确定'))
  queue.removeDialog(id)
  queue.appendDialog({ title: 'b' })
  await showsOnly('b')
  succeed()
  // Lets everything that follows the promise run first. The check after it is a plain one, since a
  // poll would pass at once, before a late ending could do harm.
  await new Promise((resolve) => setTimeout(resolve))
  expect(titles()).toEqual(['b'])
})

test('Enter answers the dialog on top alone', async () => {
  const onConfirm = vi.fn<() => void>()
  const onTopConfirm = vi.fn<() => void>()
  show(<ConfirmDialog title="below" onConfirm={onConfirm} />)
  // Drawn later, so this one lies on top. Both are on the page when Enter comes, and the lower one
  // must not react.
  show(<ConfirmDialog title="top" onConfirm={onTopConfirm} />)
  await userEvent.keyboard('{Enter}')
  expect(onConfirm).not.toHaveBeenCalled()
  expect(onTopConfirm).toHaveBeenCalledTimes(1)
})
