// Answers what blocks ask of the page around them.
import { useEffect, useRef, useState } from 'react'

import { dispatchEditorAction, editorStore, formatIntlMessage } from '#editor/editor.ts'
import { ToviPalette } from '#kit/colour/ToviPalette.tsx'
import { ConfirmDialog } from '#kit/dialogs/ConfirmDialog.tsx'
import { isInputMethodKey } from '#kit/inputMethod.ts'
import { ToviInput, type ToviInputHandle } from '#kit/ToviInput.tsx'
import { ToviSlider } from '#kit/ToviSlider.tsx'

import { useEditor, usePopUp } from '../useEditor.ts'
import { BlockDropdown } from './BlockDropdown.tsx'
import { PopUp } from './PopUp.tsx'

import './blocks.css'

export const BlockPopUps = () => (
  <>
    <BlockDropdown />
    <Palette />
    <Slider />
    <NameDialog />
  </>
)

function Palette() {
  const { visible, value, left, top, selectValue, setValue } = usePopUp('palette')
  const seen = useRef<string>()
  // Whatever closes the palette takes the colour seen last, as one step of undo, before it goes on.
  useEffect(() => {
    if (!visible) return
    seen.current = undefined
    return editorStore.subscribe(() => {
      if (editorStore.getState().block.palette.setValue === setValue) return
      const colour = seen.current
      seen.current = undefined
      if (colour) setValue(colour)
    })
  }, [visible, setValue])
  if (!visible) return null
  return (
    <PopUp left={left} top={top} close={closePalette}>
      <ToviPalette
        value={value}
        onChange={(colour) => {
          seen.current = colour
          selectValue(colour)
        }}
        onClose={closePalette}
      />
    </PopUp>
  )
}

const closePalette = () => dispatchEditorAction({ type: 'HIDE_BLOCK_PALETTE' })

function Slider() {
  const { visible, value, left, top, min, max, minText, maxText, setValue } = usePopUp('slider')
  if (!visible) return null
  return (
    <PopUp left={left} top={top} close={closeSlider}>
      <div className="block-slider">
        {minText}
        <ToviSlider
          aria-label={`${minText}–${maxText}`}
          min={min}
          max={max}
          value={Number(value)}
          onChange={(number) => setValue(String(number))}
        />
        {maxText}
      </div>
    </PopUp>
  )
}

const closeSlider = () => dispatchEditorAction({ type: 'HIDE_BLOCKS_SLIDER' })

const focus = (input: ToviInputHandle | null) => input?.focus()

function NameDialog() {
  const dialog = usePopUp('commonInputDialog')
  // A friend may take the name while the dialog is open.
  useEditor(({ project }) => project)
  const [typed, setTyped] = useState<string>()
  const text = typed ?? dialog.defaultValue ?? ''
  const close = (answer?: (text: string) => void) => {
    setTyped(undefined)
    dispatchEditorAction({ type: 'HIDE_COMMON_INPUT_DIALOG' })
    answer?.(text)
  }
  const cancel = () => close(dialog.cancelCallback)
  if (!dialog.visible) return null
  const fault = dialog.validator?.(text)
  const confirm = () => {
    if (fault) setTyped(text)
    else close(dialog.confirmCallback)
  }
  return (
    <ConfirmDialog
      title={formatIntlMessage(dialog.title ?? '')}
      content={
        <>
          <ToviInput
            aria-label={formatIntlMessage(dialog.title ?? '')}
            ref={focus}
            value={text}
            placeholder={formatIntlMessage(dialog.placeholder ?? '')}
            maxLength={dialog.maxLength}
            // Who renames something mostly writes all of it anew.
            onFocus={({ target }) => target.select()}
            onChange={setTyped}
            onKeyDown={({ key, nativeEvent }) => {
              // The key may also end the writing of a Chinese word.
              if (key === 'Enter' && !isInputMethodKey(nativeEvent)) confirm()
            }}
          />
          <p className="fault">{typed !== undefined && fault && formatIntlMessage(fault)}</p>
        </>
      }
      onConfirm={confirm}
      onCancel={cancel}
    />
  )
}
