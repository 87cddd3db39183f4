// Which view draws which type of widget. Types without a view, such as sensors, draw nothing.
import type { ComponentType } from 'react'

import type { WidgetRecord } from '#work/records.ts'

import { ButtonView } from './button/ButtonView.tsx'
import { CheckboxView } from './checkbox/CheckboxView.tsx'
import { DatePickerView } from './datePicker/DatePickerView.tsx'
import { ImageView } from './image/ImageView.tsx'
import { InputView } from './input/InputView.tsx'
import { NewButtonView } from './newButton/NewButtonView.tsx'
import { RadioView } from './radio/RadioView.tsx'
import { SliderView } from './slider/SliderView.tsx'
import { SwitchView } from './switch/SwitchView.tsx'
import { TextView } from './text/TextView.tsx'
import { TimePickerView } from './timePicker/TimePickerView.tsx'

export interface WidgetViewProps {
  widget: WidgetRecord
  /** Tells the screen that a canvas is ready. */
  onload?: (canvasId: string) => void
}

type WidgetView = ComponentType<WidgetViewProps>

function NullView() {
  return null
}

const widgetViews = new Map<string, WidgetView>([
  ['BUTTON_WIDGET', ButtonView],
  ['NEW_BUTTON_WIDGET', NewButtonView],
  ['RADIO_WIDGET', RadioView],
  ['CHECKBOX_WIDGET', CheckboxView],
  ['TEXT_WIDGET', TextView],
  ['IMAGE_WIDGET', ImageView],
  ['INPUT_WIDGET', InputView],
  ['SWITCH_WIDGET', SwitchView],
  ['SLIDER_WIDGET', SliderView],
  ['DATE_PICKER_WIDGET', DatePickerView],
  ['TIME_PICKER_WIDGET', TimePickerView],
  ['AUDIO_WIDGET', NullView],
  ['CAMERA_WIDGET', NullView],
  ['GYROSCOPE_WIDGET', NullView],
  ['VOLUME_SENSOR_WIDGET', NullView],
  ['TIMER_WIDGET', NullView],
  ['HTTP_CLIENT_WIDGET', NullView],
  ['CLOUD_ROOM_WIDGET', NullView],
  ['LOCAL_STORAGE_WIDGET', NullView],
  ['NEW_LOCAL_STORAGE_WIDGET', NullView],
  ['CLOUD_STORAGE_WIDGET', NullView],
  ['CLOUD_SPACE_DICT_WIDGET', NullView],
  ['DATABASE_WIDGET', NullView],
  ['CLOUD_DB_WIDGET', NullView],
  ['CLOUD_SPACE_TABLE_WIDGET', NullView],
  ['TABLE_DATA_WIDGET', NullView],
])

export const getWidgetView = (type: string): WidgetView | undefined => widgetViews.get(type)

/** For views that are loaded only when the work has such widgets. */
export function addWidgetView(type: string, view: WidgetView): void {
  widgetViews.set(type, view)
}
