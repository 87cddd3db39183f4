import { RgbaColorPicker } from 'react-colorful'

import { isTransparentColor, toColorPickerState } from '#base/colours.ts'
import { clampNumber, roundToTwoDecimals } from '#base/numbers.ts'

import './colorPicker.css'
import { ToviColorFields, type PickedColor } from './ToviColorFields.tsx'

interface ToviColorPickerProps {
  color: string
  handleColorChange: (color: string) => void
}

export function ToviColorPicker({ color, handleColorChange }: ToviColorPickerProps) {
  const { r, g, b, a } = toColorPickerState({ HEX: color }).rgb
  const report = (picked: PickedColor) => handleColorChange(toColorText(picked))
  return (
    <div className="tovi-color-picker">
      <RgbaColorPicker
        // Only with an alpha of two decimals the picker knows its own colour again, and keeps the hue of a grey.
        color={{ r, g, b, a: roundToTwoDecimals(a) }}
        onChange={(rgba) => report(toColorPickerState({ ...rgba, source: 'rgb' }))}
      />
      <div className="tovi-color-picker-preview">
        <span style={{ background: color }} />
      </div>
      <ToviColorFields color={color} onChange={report} />
    </div>
  )
}

/** "#" and eight digits, the alpha's in small letters, or "transparent". */
function toColorText({ hex, rgb }: PickedColor): string {
  if (isTransparentColor(hex)) return hex
  const alpha = Math.round(255 * clampNumber(rgb.a, 0, 1))
  return hex + alpha.toString(16).padStart(2, '0')
}
