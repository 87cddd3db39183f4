// Answers what blocks ask of the page around them.
import { useState } from 'react'
import { Provider, useSelector } from 'react-redux'

import { formatIntlMessage } from '#base/messages.ts'
import { flatten_options, read_option } from '#blocks/blocks/fields/dropdownOptions.ts'
import type { DropdownOption } from '#blocks/tamber.ts'
import { hideBlockPalette } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore, type EditorState } from '#editor/store/editorStore.ts'
import { ToviMenu, ToviMenuItem } from '#kit/choice/ToviMenu.tsx'
import { ToviColorPicker } from '#kit/colour/ToviColorPicker.tsx'
import { ConfirmDialog } from '#kit/dialogs/ConfirmDialog.tsx'
import { ToviInput } from '#kit/ToviInput.tsx'

const usePopUp = <Key extends keyof EditorState['block']>(key: Key) =>
  useSelector(({ block }: EditorState) => block[key])

export const PopUps = () => (
  <Provider store={editorStore}>
    <Dropdown />
    <Palette />
    <NameDialog />
  </Provider>
)

function Dropdown() {
  const { visible, position, options, setValue } = usePopUp('dropdown')
  if (!visible) return null
  const close = () => dispatchEditorAction({ type: 'HIDE_BLOCKS_DROPDOWN' })
  const choices = flatten_options([...(options as DropdownOption[])]).map(read_option)
  return (
    <div className="backdrop" onClick={close}>
      <div className="pop-up" style={position}>
        <ToviMenu onClick={setValue}>
          {choices.map(({ text, value }) => (
            <ToviMenuItem key={value} value={value}>
              {text}
            </ToviMenuItem>
          ))}
        </ToviMenu>
        {choices.length === 0 && <p>没有可以选择的</p>}
      </div>
    </div>
  )
}

function Palette() {
  const { visible, value, left, top, selectValue, setValue } = usePopUp('palette')
  const [colour, setColour] = useState<string>()
  if (!visible) return null
  const choose = (picked: string) => {
    setColour(picked)
    selectValue(picked)
  }
  const close = () => {
    setValue(colour ?? value)
    setColour(undefined)
    dispatchEditorAction(hideBlockPalette())
  }
  return (
    <div className="backdrop" onClick={close}>
      <div className="pop-up" style={{ left, top }} onClick={(event) => event.stopPropagation()}>
        <ToviColorPicker color={colour ?? value} handleColorChange={choose} />
      </div>
    </div>
  )
}

function NameDialog() {
  const dialog = usePopUp('commonInputDialog')
  const [typed, setTyped] = useState<string>()
  if (!dialog.visible) return null
  const text = typed ?? dialog.defaultValue ?? ''
  const fault = dialog.validator?.(text)
  const close = (answer?: (text: string) => void) => {
    setTyped(undefined)
    dispatchEditorAction({ type: 'HIDE_COMMON_INPUT_DIALOG' })
    answer?.(text)
  }
  return (
    <ConfirmDialog
      title={formatIntlMessage(dialog.title ?? '')}
      content={
        <>
          <ToviInput
            value={text}
            placeholder={formatIntlMessage(dialog.placeholder ?? '')}
            maxLength={dialog.maxLength}
            onChange={setTyped}
          />
          <p>{typed !== undefined && fault && formatIntlMessage(fault)}</p>
        </>
      }
      onConfirm={() => {
        if (!fault) close(dialog.confirmCallback)
      }}
      onCancel={() => close(dialog.cancelCallback)}
    />
  )
}
