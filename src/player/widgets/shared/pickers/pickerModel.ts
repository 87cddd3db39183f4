export interface PickerAttributes {
  /** The chosen moment in milliseconds; none while it is missing or 0. */
  timeStamp?: number
  color?: string
  backgroundColor?: string
  fontSize?: number
}

export interface PickerDialogProps {
  timeStamp: number | undefined
  onConfirm: (timeStamp: number) => void
  onCancel: () => void
}
