/*
 * Shows a radio group, a switch and a select that share one size, so a change in one is seen in
 * the other two. A second select keeps its own value and begins at 16.
 */
import { useState } from 'react'

import { ToviRadioGroup, ToviRadioItem } from '#kit/choice/ToviRadioGroup.tsx'
import { ToviOption, ToviSelect } from '#kit/choice/ToviSelect.tsx'
import { ToviSwitch } from '#kit/choice/ToviSwitch.tsx'

export function Choices() {
  // The switch is on only for `large`. Turning it off gives `small`, even if `medium` was chosen
  // before. `huge` is disabled in the group and missing from the select.
  const [size, setSize] = useState('medium')
  return (
    <>
      <div className="example-row">
        <ToviRadioGroup value={size} onChange={setSize}>
          <ToviRadioItem value="small">小</ToviRadioItem>
          <ToviRadioItem value="medium">中</ToviRadioItem>
          <ToviRadioItem value="large">大</ToviRadioItem>
          <ToviRadioItem value="huge" disabled>
            超大
          </ToviRadioItem>
        </ToviRadioGroup>
        <ToviSwitch
          checked={size === 'large'}
          onChange={(isOn) => setSize(isOn ? 'large' : 'small')}
        />
      </div>
      <div className="example-row">
        <ToviSelect value={size} onChange={setSize} style={{ width: 200 }}>
          <ToviOption value="small">小字号</ToviOption>
          <ToviOption value="medium">中字号</ToviOption>
          <ToviOption value="large">大字号</ToviOption>
        </ToviSelect>
        <ToviSelect defaultValue={16} style={{ width: 100 }}>
          {[12, 14, 16, 18, 20, 24, 28, 32, 40, 48, 56, 64].map((value) => (
            <ToviOption key={value} value={value} suffix="px" />
          ))}
        </ToviSelect>
      </div>
    </>
  )
}
