/*
 * Tests dialogs, buttons, popovers, the upload button and columns as a user meets them: by mouse,
 * keyboard, file chooser and measured width. Small components inside the tests hold the state that
 * a real caller would hold, such as whether a dialog is visible. `show` removes what was drawn
 * when a test ends.
 */
import { createRef, useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'

import { ToviButton } from '#kit/surfaces/ToviButton.tsx'
import { ToviDialog } from '#kit/surfaces/ToviDialog.tsx'
import { ToviPopover, type ToviPopoverHandle } from '#kit/surfaces/ToviPopover.tsx'
import { ToviCol, ToviRow } from '#kit/surfaces/ToviRow.tsx'
import { ToviUploadButton } from '#kit/surfaces/ToviUploadButton.tsx'

import { answerChooser, chooseFile } from '../fileChooser.ts'
import { sendMouse } from '../mouse.ts'
import { show } from './show.ts'

test('a press beside a dialog asks to close it, but not the end of a text selection', async () => {
  const onClose = vi.fn<() => void>()
  const place = show(
    <ToviDialog visible maskClosable onClose={onClose}>
      Some text
    </ToviDialog>,
  )
  // The place of the content is measured next, and it could still be moving while the dialog
  // opens.
  await Promise.all(document.getAnimations().map(({ finished }) => finished))
  const { x, y } = place.querySelector('.tovi-dialog-content')!.getBoundingClientRect()
  // Pressed inside the content and released beside it, as when a text selection runs out of the
  // dialog. Only a press that also begins outside asks to close.
  await sendMouse('mousePressed', x + 2, y + 10)
  await sendMouse('mouseMoved', 20, 20)
  await sendMouse('mouseReleased', 20, 20)
  expect(onClose).not.toHaveBeenCalled()
  await sendMouse('mousePressed', 20, 20)
  await sendMouse('mouseReleased', 20, 20)
  expect(onClose).toHaveBeenCalledTimes(1)
})

test('only keys from its content leave a dialog, and none press the button behind it', async () => {
  const keys: string[] = []
  const note = ({ key }: KeyboardEvent) => keys.push(key)
  // Notes what gets as far as the document, so a key that the dialog holds back is missing from
  // `keys`.
  document.addEventListener('keydown', note)
  onTestFinished(() => document.removeEventListener('keydown', note))
  const onOpen = vi.fn<() => void>()
  function Opener() {
    const [isVisible, setVisible] = useState(false)
    const open = () => {
      onOpen()
      setVisible(true)
    }
    return (
      <>
        <button onClick={open}>open</button>
        <ToviDialog visible={isVisible} onClose={() => setVisible(false)}>
          <input />
        </ToviDialog>
      </>
    )
  }
  const place = show(<Opener />)
  const opener = place.querySelector('button')!
  await userEvent.click(opener)
  // The opener was clicked just before. Had it kept the focus, the space would press it again and
  // `onOpen` would count 2.
  await userEvent.keyboard(' ')
  await userEvent.click(place.querySelector('input')!)
  await userEvent.keyboard('a')
  expect(onOpen).toHaveBeenCalledTimes(1)
  // The space is missing and the `a` typed into the field is there.
  expect(keys).toEqual(['a'])
  await userEvent.click(place.querySelector('.tovi-dialog-close')!)
  // Closing gives the focus back to the button that opened the dialog.
  expect(document.activeElement).toBe(opener)
})

test('a button that is off for a while takes no press, and keeps the keys', async () => {
  const onClick = vi.fn<() => void>()
  function Worker() {
    const [isWorking, setWorking] = useState(false)
    const work = () => {
      onClick()
      // The button goes off during its own click, so the second Enter and the space meet it
      // disabled.
      setWorking(true)
    }
    return (
      <ToviButton disabled={isWorking} onClick={work}>
        work
      </ToviButton>
    )
  }
  const worker = show(<Worker />).querySelector('button')!
  worker.focus()
  await userEvent.keyboard('{Enter}{Enter} ')
  expect(onClick).toHaveBeenCalledTimes(1)
  // The focus has to stay, or the user would lose their place once the button is on again.
  expect(document.activeElement).toBe(worker)
})

test('a key that is held presses a button once', async () => {
  const onClick = vi.fn<() => void>()
  show(<ToviButton onClick={onClick}>start or stop</ToviButton>)
    .querySelector('button')!
    .focus()
  // Three presses without a release between them, then the release.
  await userEvent.keyboard('{Enter>3/}')
  expect(onClick).toHaveBeenCalledTimes(1)
})

test('a popover that is opened from elsewhere stays until the next click', async () => {
  const popover = createRef<ToviPopoverHandle>()
  const place = show(
    <>
      <button onClick={() => popover.current!.showContent()}>open</button>
      <ToviPopover ref={popover} content="content" />
    </>,
  )
  // The click that opens the popover comes from outside it, and must not count as the click that
  // closes it.
  await userEvent.click(place.querySelector('button')!)
  expect(popover.current!.visible).toBe(true)
  // Lands on the body, away from the opener.
  await userEvent.click(document.body, { position: { x: 300, y: 0 } })
  expect(popover.current!.visible).toBe(false)
})

test('the same file can be chosen twice, and lasts longer than the field', async () => {
  // Set up before the click, so that the chooser is cancelled as soon as it opens.
  await answerChooser({ cancel: true })
  const chosen: File[][] = []
  const onCancel = vi.fn<() => void>()
  const place = show(
    <ToviUploadButton onChange={(files) => chosen.push(files)} onCancel={onCancel}>
      import
    </ToviUploadButton>,
  )
  await userEvent.click(place.querySelector('.tovi-upload-button')!)
  await expect.poll(() => onCancel.mock.calls.length).toBe(1)

  const field = place.querySelector('input')!
  const file = new File(['a'], 'a.png')
  chooseFile(field, file)
  chooseFile(field, file)
  // Both choices arrive although the file is the same. The names are read only now, so the first
  // list must have outlived the second choice.
  expect(chosen.map((files) => files.map(({ name }) => name))).toEqual([['a.png'], ['a.png']])
})

// The row is 480 wide and has 48 shares of 10 each, so 12 gives 120. In the second case '25' takes
// 120, and '33' and undefined halve the remaining 360. A text that is no number, like 'wide',
// takes what is left: 480 less 240.
test.each<[(number | string | undefined)[], number[]]>([
  [
    ['50', 12, 12],
    [240, 120, 120],
  ],
  [
    ['33', '25', undefined],
    [180, 120, 180],
  ],
  [
    [0, 24, 'wide'],
    [0, 240, 240],
  ],
])('columns of %j are %j wide', (spans, widths) => {
  const place = show(
    <div style={{ width: 480 }}>
      <ToviRow>
        {spans.map((span, index) => (
          <ToviCol key={index} span={span} />
        ))}
      </ToviRow>
    </div>,
  )
  const columns = [...place.querySelectorAll('.tovi-col')]
  expect(columns.map((column) => column.getBoundingClientRect().width)).toEqual(widths)
})
