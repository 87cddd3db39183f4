import { Fragment, type ReactNode } from 'react'

import { valueToText } from '#base/values.ts'
import type { WidgetRecord } from '#work/records.ts'

import { placeOf, spokenName, widgetElement } from '../widgetElement.ts'
import type { OptionGroupAttributes, OptionRecord } from './optionModel.ts'

import './options.css'

interface Props {
  widget: WidgetRecord
  role: 'radiogroup' | 'group'
  /** Tells the style sheet how far the options stand apart. */
  className: string
  spec: { headlineFontSize: number; optionFontSize: number; minWidth: number; maxWidth: number }
  renderOption: (option: OptionRecord, index: number) => ReactNode
}

/** As high as its options make it. */
export function OptionGroup({ widget, role, className, spec, renderOption }: Props) {
  const { headline, headlineVisible, options = [] } = widget.attributes as OptionGroupAttributes
  const { headlineFontSize, optionFontSize: fontSize, minWidth, maxWidth } = spec
  return (
    <div
      {...widgetElement(widget, `option-group ${className}`)}
      role={role}
      aria-label={(headlineVisible && valueToText(headline)) || spokenName(widget)}
      data-lock-height="true"
      data-min-width={minWidth}
      data-max-width={maxWidth}
      style={{ ...placeOf(widget), height: 'auto', minWidth, maxWidth, fontSize }}
    >
      {headlineVisible && (
        <div className="option-group-headline" dir="auto" style={{ fontSize: headlineFontSize }}>
          {valueToText(headline)}
        </div>
      )}
      {options.map((option, index) => (
        <Fragment key={index}>{renderOption(option, index)}</Fragment>
      ))}
    </div>
  )
}
