import { useState } from 'react'

import {
  isValidColor,
  toColorPickerState,
  toHex8Color,
  validateColorFields,
  type ColorPickerState,
} from '#base/colours.ts'
import { clampNumber } from '#base/numbers.ts'

import { IconFont } from '../IconFont.tsx'
import { ToviInput } from '../ToviInput.tsx'

import './colorPicker.css'

/** What fields and picker tell of the colour that they made. */
export type PickedColor = Pick<ColorPickerState, 'hex' | 'hsl' | 'rgb'>

interface ToviColorFieldsProps {
  color: string
  onChange: (picked: PickedColor) => void
}

const FORMATS = ['HEX', 'HSVA', 'RGBA'] as const
type ColorInputFormat = (typeof FORMATS)[number]
type FieldLabel = 'HEX' | 'H' | 'S' | 'V' | 'R' | 'G' | 'B' | 'A'

const FIELDS: Record<ColorInputFormat, FieldLabel[]> = {
  HEX: ['HEX'],
  HSVA: ['H', 'S', 'V', 'A'],
  RGBA: ['R', 'G', 'B', 'A'],
}

/** The colour in figures, in one of three formats. */
export function ToviColorFields({ color, onChange }: ToviColorFieldsProps) {
  const [format, setFormat] = useState<ColorInputFormat>('HEX')
  const shown = describe(color)
  const turnFormat = (step: number) =>
    setFormat(FORMATS[(FORMATS.indexOf(format) + step + FORMATS.length) % FORMATS.length]!)
  return (
    <div className="tovi-color-fields">
      {FIELDS[format].map((label) => (
        <ColorField
          key={format + label}
          label={label}
          value={shown[label]}
          onEdit={(text) => {
            const picked = readEdit(color, label, text)
            if (picked) onChange(picked)
          }}
        />
      ))}
      <div className="tovi-color-fields-formats">
        {[-1, 1].map((step) => (
          <button
            key={step}
            type="button"
            className="tovi-platte-toggle-color-type"
            onClick={() => turnFormat(step)}
          >
            <IconFont type="icon-fold" />
          </button>
        ))}
      </div>
    </div>
  )
}

interface ColorFieldProps {
  label: FieldLabel
  value: string | number
  onEdit: (text: string) => void
}

/** Keeps what is typed until the field is left: the colour's own text would get in the way. */
function ColorField({ label, value, onEdit }: ColorFieldProps) {
  const [draft, setDraft] = useState<string>()
  return (
    <label>
      <ToviInput
        value={draft ?? value}
        onChange={(text) => {
          setDraft(text)
          onEdit(text)
        }}
        onBlur={() => setDraft(undefined)}
      />
      {label}
    </label>
  )
}

function describe(color: string): Record<FieldLabel, string | number> {
  const { hsv, rgb } = toColorPickerState({ HEX: color })
  return {
    HEX: toHex8Color(color),
    H: Math.round(hsv.h),
    S: Math.round(100 * hsv.s),
    V: Math.round(100 * hsv.v),
    R: rgb.r,
    G: rgb.g,
    B: rgb.b,
    A: Math.round(100 * rgb.a),
  }
}

/** Many pages and programs give colours without the "#". */
const BARE_HEX = /^([\da-f]{6}|[\da-f]{8})$/i

/** Only a typed hex colour keeps the current alpha; red, green, blue, hue and the like give an opaque one. */
function readEdit(color: string, label: FieldLabel, text: string): PickedColor | undefined {
  const { rgb, hsl, hsv } = toColorPickerState({ HEX: color })
  const { h, s, v } = hsv
  if (label === 'HEX') {
    const typed = BARE_HEX.test(text) ? `#${text}` : text
    if (!isValidColor(typed)) return undefined
    const hex = toHex8Color(typed).slice(0, 7)
    return { hex, hsl, rgb: { ...rgb, a: Math.round(100 * rgb.a) / 100 } }
  }
  const channel = label.toLowerCase()
  if (!validateColorFields({ [channel]: text })) return undefined
  switch (label) {
    case 'R':
    case 'G':
    case 'B': {
      const { r, g, b } = rgb
      return toColorPickerState({ r, g, b, [channel]: text, source: 'rgb' }, h)
    }
    case 'A':
      return toColorPickerState(
        { h, s, v, a: clampNumber(Number(text), 0, 100) / 100, source: 'hsv' },
        h,
      )
    case 'H':
      return toColorPickerState({ h: text, s, v, source: 'hsv' }, Number(text))
    case 'S':
    case 'V': {
      // Up to 1 a number counts as a fraction, and 1 as all of it.
      const percentage = Number(text) === 1 ? 0.01 : text
      return toColorPickerState({ h, s, v, [channel]: percentage, source: 'hsv' }, h)
    }
  }
}
