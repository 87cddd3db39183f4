/*
 * Draws an on/off button that holds its state through useFollowedState, beginning with checked,
 * where a missing one counts as off.
 */
import { classNames } from '../classNames.ts'
import { useFieldName } from '../useFieldName.ts'
import { useFollowedState } from '../useFollowedState.ts'

import './switch.css'

interface ToviSwitchProps {
  checked?: boolean
  onChange?: (isOn: boolean) => void
}

export function ToviSwitch({ checked, onChange }: ToviSwitchProps) {
  const [isOn, setOn] = useFollowedState(Boolean(checked))
  const name = useFieldName()
  return (
    <button
      {...name}
      type="button"
      role="switch"
      aria-checked={isOn}
      className={classNames('tovi-switch', isOn && 'tovi-switch-checked')}
      onClick={() => {
        // isOn keeps this render's value after setOn, so both lines mean the same new state: from
        // false, both pass true.
        setOn(!isOn)
        onChange?.(!isOn)
      }}
    >
      <span className={classNames('tovi-switch-handle', isOn && 'tovi-switch-handle-checked')} />
    </button>
  )
}
