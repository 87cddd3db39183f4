import type { ReactNode } from 'react'

import { toText } from '#base/values.ts'
import { dispatchEditorAction, getImageFileMap } from '#editor/editor.ts'
import { ToviOption, ToviSelect } from '#kit/choice/ToviSelect.tsx'
import { ToviSwitch } from '#kit/choice/ToviSwitch.tsx'
import { ToviButton } from '#kit/surfaces/ToviButton.tsx'
import { ToviFormItem } from '#kit/surfaces/ToviForm.tsx'

import { TypedInput, TypedTextarea } from '../controls/TypedInput.tsx'
import { NumberField } from './NumberField.tsx'
import type { ShownProperty } from './widgetProperties.ts'

interface Props {
  property: ShownProperty
  value: unknown
  change: (value: unknown) => void
}

export const PropertyEditor = (props: Props) => (
  <ToviFormItem label={props.property.label}>{controlOf(props)}</ToviFormItem>
)

function controlOf({ property, value, change }: Props): ReactNode {
  const { label, type, choices, min, max } = property
  const picture = type === 'image' ? getImageFileMap(true)[toText(value)] : undefined
  if (type === 'boolean') return <ToviSwitch checked={Boolean(value)} onChange={change} />
  if (choices) {
    return (
      <ToviSelect
        value={toText(value)}
        onChange={(text) => change(choices.find((choice) => toText(choice.value) === text)?.value)}
      >
        {choices.map((choice) => (
          <ToviOption key={toText(choice.value)} value={toText(choice.value)}>
            {choice.label}
          </ToviOption>
        ))}
      </ToviSelect>
    )
  }
  switch (type) {
    case 'color':
      return <ColourButton label={label} colour={toText(value)} change={change} />
    case 'image':
      return (
        <ToviButton
          shape="square"
          className="picture"
          onClick={({ currentTarget }) =>
            choosePicture(toText(value), change, currentTarget.getBoundingClientRect())
          }
        >
          {/* A friend's picture has no address while it is on its way up. */}
          {picture?.cdnUrl ? (
            <img src={picture.cdnUrl} alt={picture.id} />
          ) : (
            (picture?.id ?? '选一张图片')
          )}
        </ToviButton>
      )
    case 'number':
      return <NumberField value={value} min={min} max={max} change={change} />
    case 'multilineString':
      return <TypedTextarea rows={4} defaultValue={toText(value)} onChange={change} />
    default:
      return <TypedInput defaultValue={toText(value)} onChange={change} />
  }
}

/** As blocks let one choose: among the pictures of the work, or a new one. */
function choosePicture(
  value: string,
  setValue: (id: string) => void,
  { left, bottom }: DOMRect,
): void {
  dispatchEditorAction({
    type: 'SHOW_BLOCKS_DROPDOWN',
    payload: {
      type: 'IMAGE_DROPDOWN',
      value,
      setValue,
      options: [
        ...(value ? [['不用图片', '']] : []),
        ...Object.keys(getImageFileMap()).map((id) => [id, id]),
      ],
      position: { left, top: bottom + 8 },
      blockInfo: { scale: 1, fieldWidth: 0, blockHeight: 0, sourceBlockId: '', fieldName: '' },
      onHide() {},
    },
  })
}

interface ColourButtonProps {
  label: string
  colour: string
  change: (colour: string) => void
}

function ColourButton({ label, colour, change }: ColourButtonProps) {
  const choose = ({ right, bottom }: DOMRect) =>
    dispatchEditorAction({
      type: 'SHOW_BLOCK_PALETTE',
      payload: {
        value: colour,
        // The phone stays in sight.
        left: right - PALETTE_WIDTH,
        top: bottom + 8,
        selectValue: change,
        setValue: change,
      },
    })
  return (
    <button
      type="button"
      className="colour"
      aria-label={`${label} ${colour}`}
      style={{ background: colour }}
      onClick={({ currentTarget }) => choose(currentTarget.getBoundingClientRect())}
    />
  )
}

const PALETTE_WIDTH = 296
