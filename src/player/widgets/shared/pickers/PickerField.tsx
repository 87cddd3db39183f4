// The box of a date or time picker. Its dialogs are a large part of their own, which comes after the
// first drawing.
import { useEffect, useState, type ComponentType, type MouseEvent } from 'react'

import { toCssColor } from '#base/colours.ts'
import { reportFailure } from '#base/reportFailure.ts'
import type { WidgetRecord } from '#work/records.ts'
import { ClickType, SCREEN_HEIGHT, SCREEN_WIDTH } from '#work/widgetTypes.ts'

import { placeOf, spokenName, widgetElement } from '../widgetElement.ts'
import type { PickerAttributes, PickerDialogProps } from './pickerModel.ts'

import './pickers.css'

export interface PickerFieldProps {
  widget: WidgetRecord
  /** In the editor a tap selects or drags the field, unless the editor marks it as to be clicked. */
  isBeingEdited?: boolean
}

type PickerKind = 'date' | 'time'

interface Props extends PickerFieldProps {
  kind: PickerKind
  minWidth: number
  format: (timeStamp: number) => string
  onChange: (timeStamp: number) => void
}

export function PickerField({ widget, isBeingEdited, kind, minWidth, format, onChange }: Props) {
  const { timeStamp, color, backgroundColor, fontSize } = widget.attributes as PickerAttributes
  const { Dialog, setOpen } = useDialog(kind)
  const chosen = timeStamp && !Number.isNaN(new Date(timeStamp).getTime()) ? timeStamp : undefined
  const close = () => setOpen(false)
  return (
    <div
      {...widgetElement(widget, 'picker')}
      data-min-width={minWidth}
      data-max-width={SCREEN_WIDTH}
      data-min-height={30}
      data-max-height={SCREEN_HEIGHT}
      style={{
        ...placeOf(widget),
        color: toCssColor(color),
        backgroundColor: toCssColor(backgroundColor),
        fontSize,
      }}
    >
      {/* Programs open the dialog by a click on this element: it is there before the dialog's code. */}
      <button
        type="button"
        id={`${kind}-picker-${widget.id}`}
        className="picker-value"
        aria-label={chosen === undefined ? spokenName(widget) : undefined}
        style={{ color, backgroundColor, fontSize }}
        onClick={() => setOpen(true)}
      >
        {chosen === undefined ? '' : format(chosen)}
      </button>
      {isBeingEdited && <div className="picker-mask" onClick={clickWhenAllowed} />}
      {Dialog && (
        <Dialog
          timeStamp={chosen}
          onCancel={close}
          onConfirm={(value) => {
            close()
            onChange(value)
          }}
        />
      )}
    </div>
  )
}

function clickWhenAllowed({ currentTarget }: MouseEvent<HTMLElement>): void {
  const box = currentTarget.parentElement
  if (box?.dataset.clickType === ClickType.CLICK) box.querySelector('button')?.click()
}

/** A tap that comes before the dialogs waits for them; after a failure the next tap tries again. */
function useDialog(kind: PickerKind) {
  const [isOpen, setOpen] = useState(false)
  const [dialogs, setDialogs] = useState<Record<PickerKind, ComponentType<PickerDialogProps>>>()
  useEffect(() => {
    if (dialogs) return
    import('./pickerDialogs.tsx').then(
      (loaded) => setDialogs(loaded.pickerDialogs),
      (failure: unknown) => {
        setOpen(false)
        reportFailure(failure)
      },
    )
  }, [isOpen, dialogs])
  return { Dialog: isOpen ? dialogs?.[kind] : undefined, setOpen }
}
