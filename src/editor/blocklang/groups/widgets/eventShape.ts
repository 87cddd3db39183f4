import escape from 'lodash/escape.js'

import { type BlockSvg, Tamber } from '#blocks/tamber.ts'
import { getWidgetTypeTitle } from '#work/widgetTypeMessages.ts'
import { getWidgetEvent } from '#work/widgetTypeRegistry.ts'

import { messageText } from '../../registry/definitions.ts'
import { getOutputCheckTypes, makeWidgetCheckType } from './checkTypes.ts'
import {
  appendRow,
  appendWidgetChooser,
  choice,
  labelField,
  mutationXml,
  registerWidgetMutator,
  showAsInvalid,
  showTooltip,
  textOf,
  widgetDropdownOptions,
} from './widgetShapes.ts'

/** Handlers for any widget of a type learn from this value which one it was. */
export const ANY_WIDGET_PARAM_KEY = 'widget'
const ANY_WIDGET_PARAM_LABEL = '控件'

export function registerEventMutators(): void {
  registerWidgetMutator(
    'widget_event_mutator',
    { event: 'event', widget_type: '', is_any_widget: 'false' },
    shapeEvent,
  )
  registerWidgetMutator(
    'widget_event_param_mutator',
    { param: '', event: '', widget_type: '' },
    shapeEventParam,
  )
}

interface EventMutation {
  event: string
  widget_type: string
}

function shapeEvent(
  block: BlockSvg,
  { event: key, widget_type: type, is_any_widget }: EventMutation & { is_any_widget: string },
): void {
  const event = getWidgetEvent(type, key)
  if (!event) {
    console.error('WIDGET_EVENT_MUTATOR getWidgetEvent error', type, key)
    showAsInvalid(block, 'EVENT')
    if (!block.get_input('DO')) block.append_statement_input('DO')
    return
  }
  block.set_disabled(false)
  const isAny = is_any_widget === 'true'
  if (isAny) {
    const words = labelField(block, `任意${getWidgetTypeTitle(type)}`)
    block.get_input('WIDGET_ID_CONTAINER')!.append_field(words)
  } else {
    appendWidgetChooser(block, type, false)
  }
  showTooltip(block, type, event.tooltip)
  const { icon } = event.blockOptions ?? {}
  if (icon) block.get_field_icon()?.set_value(Tamber.utils.replace_message_references(icon))

  const words = textOf(type, event.label)
  block.set_field_value(
    event.subTypes ? words : words + messageText('WIDGET_EVENT_SUFFIX'),
    'EVENT',
  )
  for (const subType of event.subTypes ?? []) {
    appendRow(block, choice(widgetDropdownOptions(type, subType.dropdown)), `PARAM_${subType.key}`)
  }
  const appendReporter = (param: string, text: string) =>
    block.append_value_input(
      `PARAM_${param}`,
      undefined,
      undefined,
      reporterXml({ param, event: key, widget_type: type }, text),
    )
  for (const { key: param, label: paramLabel, dropdown } of event.params) {
    const text = textOf(type, paramLabel)
    if (!dropdown) {
      appendReporter(param, text)
      continue
    }
    const row = block.append_dummy_input()
    if (text) row.append_field(labelField(block, text), `PARAM_${param}_LABEL`)
    row.append_field(choice(widgetDropdownOptions(type, dropdown)), `PARAM_${param}`)
  }
  if (isAny) appendReporter(ANY_WIDGET_PARAM_KEY, ANY_WIDGET_PARAM_LABEL)
  block.append_statement_input('DO', undefined, makeWidgetCheckType(type, key))
}

const reporterXml = (mutation: EventMutation & { param: string }, text: string) =>
  `<shadow type="widget_event_param">${mutationXml(mutation)}<field name="PARAM_NAME">${escape(text)}</field></shadow>`

/** Runs twice for each shadow block that is loaded. */
function shapeEventParam(
  block: BlockSvg,
  { event: key, widget_type: type, param }: EventMutation & { param: string },
): void {
  if (!type && !key) {
    block.set_output(true)
    return
  }
  const event = getWidgetEvent(type, key)
  const found = event?.params.find((each) => each.key === param)
  if (!event || (!found && param !== ANY_WIDGET_PARAM_KEY)) {
    const missing = event ? 'get param' : 'getWidgetEvent'
    console.error(`WIDGET_EVENT_PARAM_MUTATOR ${missing} error`, type, key, param)
    // Without an output it would fall out of its place, and begin a program of its own.
    block.set_output(true)
    block.set_disabled(true)
    return
  }
  block.set_disabled(false)
  // A widget's id fits only into inputs that take everything, as those for widgets do.
  const check = found ? getOutputCheckTypes(found.valueType) : 'string'
  block.set_output(true, check, makeWidgetCheckType(type, key))
}
