import { memo, useState, type CSSProperties } from 'react'
import { shallowEqual } from 'react-redux'

import { toCssColor } from '#base/colours.ts'
import type { RuntimeMessageId } from '#base/messages.ts'
import { useFollowedState } from '#kit/useFollowedState.ts'
import { runtimeLog } from '#player/core/runtimeLog.ts'
import type { WidgetRecord } from '#work/records.ts'

import { useReadableColour } from '../shared/useReadableColour.ts'
import { resetWidgetAnimations } from '../shared/widgetAnimation.ts'
import { placeOf, spokenName } from '../shared/widgetElement.ts'
import { fieldLook } from './fieldLook.ts'
import {
  hasErrorMessage,
  INPUT_ERROR_COLOR,
  INPUT_VALUE_COLOR,
  type InputAttributes,
} from './inputModel.ts'
import { emitInputBlur, emitInputFocus, getInputWidgetDisabled } from './inputOperations.ts'
import { useTypedText } from './useTypedText.ts'

import './input.css'

interface Props {
  widget: WidgetRecord
}

/** Letters go from the field to the record and back without a drawing. */
export const InputView = memo(function InputView({ widget }: Props) {
  const { id, type } = widget
  const attributes = widget.attributes as InputAttributes
  const { errorMessage, placeholder, placeholderColor, valueColor } = attributes
  const isDisabled = Boolean(attributes.disabled)
  const [isFocused, setFocused] = useState(false)
  /** The placeholder that shows: none while the field has the focus, unless the program sets a new one. */
  const [hint, setHint] = useFollowedState(placeholder)

  const templateColour = useReadableColour(
    widget,
    errorMessage ? INPUT_ERROR_COLOR : attributes.backgroundColor,
  )

  const log = (message: RuntimeMessageId) =>
    runtimeLog.playerWidgetLog({ widgetId: id, widgetType: type, message })
  const focus = () => {
    setHint('')
    setFocused(true)
    emitInputFocus(id)
    log('onInputFocus')
  }
  const blur = () => {
    setHint(placeholder)
    setFocused(false)
    // A field that the program disables loses the focus after that.
    if (getInputWidgetDisabled(id)) return
    resetWidgetAnimations(id)
    emitInputBlur(id)
    log('onInputBlur')
  }
  return (
    <div
      id={id}
      data-role="WIDGET"
      data-type={type}
      className={classOf(widget)}
      style={
        {
          ...placeOf(widget),
          fontSize: attributes.fontSize,
          fontFamily: attributes.fontFamily,
          ...fieldLook(widget, templateColour, isFocused),
          '--input-placeholder-color': toCssColor(placeholderColor),
        } as CSSProperties
      }
    >
      <div className="input-field">
        <input
          dir="auto"
          {...useTypedText(id)}
          // No empty one: it costs a pass over the styles for each letter.
          placeholder={hint || undefined}
          aria-label={placeholder || spokenName(widget)}
          disabled={isDisabled}
          style={{
            color: isDisabled ? INPUT_VALUE_COLOR : toCssColor(valueColor),
            textAlign: attributes.textAlign,
          }}
          onFocus={focus}
          onBlur={blur}
        />
        {hasErrorMessage(attributes) && (
          <div className="input-error" dir="auto">
            {errorMessage}
          </div>
        )}
        {isDisabled && <div className="input-mask" />}
      </div>
    </div>
  )
}, isAlikeButForText)

function isAlikeButForText({ widget: before }: Props, { widget: after }: Props) {
  return (
    shallowEqual({ ...before, attributes: null }, { ...after, attributes: null }) &&
    shallowEqual({ ...before.attributes, value: null }, { ...after.attributes, value: null })
  )
}

const classOf = ({ visible, attributes }: WidgetRecord) =>
  ['input-view', attributes.backgroundMode === 'IMAGE' && 'input-view-picture', !visible && 'hide']
    .filter(Boolean)
    .join(' ')
