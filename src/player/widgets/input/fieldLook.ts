import type { CSSProperties } from 'react'

import { toCssColor, withOpacity } from '#base/colours.ts'
import { cssUrl } from '#base/cssUrl.ts'
import { settings } from '#base/settings.ts'
import type { WidgetRecord } from '#work/records.ts'

import { pictureOr } from '../shared/pictureOr.ts'
import { hasErrorMessage, INPUT_ERROR_COLOR, type InputAttributes } from './inputModel.ts'

/** The field's box: a template in one colour, or a picture. */
export function fieldLook(
  { size, attributes }: WidgetRecord,
  templateColour: string | undefined,
  isFocused: boolean,
): CSSProperties {
  const { backgroundMode, templateMode, disabled } = attributes as InputAttributes
  const focusColour = hasErrorMessage(attributes) ? INPUT_ERROR_COLOR : templateColour
  const isContained = templateMode === 'CONTAINED_NORMAL' || templateMode === 'CONTAINED_ROUND'
  if (backgroundMode === 'IMAGE') {
    if (disabled && isContained) return { background: DISABLED_FILL }
    return {
      background: pictureBackground(attributes),
      filter: disabled ? 'saturate(0) brightness(1.1)' : undefined,
    }
  }
  if (isContained) {
    const tint = isFocused ? withOpacity(focusColour, 0.3) : withOpacity(templateColour, 0.14)
    const fill = disabled ? DISABLED_FILL : (tint ?? 'transparent')
    return {
      // White below, so that faded colours are light on any screen.
      background: `linear-gradient(${fill}, ${fill}) white`,
      borderRadius: templateMode === 'CONTAINED_ROUND' ? size.height / 2 : 4,
    }
  }
  const line = isFocused ? toCssColor(focusColour) : withOpacity(templateColour, 0.5)
  const border = `2px solid ${disabled ? DISABLED_LINE : (line ?? 'transparent')}`
  if (templateMode === 'OUTLINED_FLAT') return { borderBottom: border }
  return { background: 'white', border, borderRadius: 4 }
}

const DISABLED_FILL = '#E7E7E7'
const DISABLED_LINE = '#E9E9E9'

function pictureBackground({ backgroundImage, imageResizeMode }: InputAttributes): string {
  const picture = pictureOr(settings.defaultInputBackgroundAddress, backgroundImage)
  const size = imageResizeMode === 'contain' ? 'contain' : '100% 100%'
  return `${cssUrl(picture)} center / ${size} no-repeat`
}
