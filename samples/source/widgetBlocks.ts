// The saved blocks of widgets.
import { block, type SavedBlock } from './savedBlocks.ts'

type Contents = Parameters<typeof block>[1]

/**
 * The part is the name of an attribute in the mutation, which is property, method or event, and
 * the key is its value. The contents are laid beside WIDGET_ID as the block's own inputs.
 */
const widgetBlock = (type: string, part: string, key: string, id: string, contents?: Contents) =>
  block(type, { WIDGET_ID: id, ...contents }, { mutation: mutation({ [part]: key }, id) })

/**
 * The widget's type is taken from its id by dropping the last underscore and the rest:
 * NEW_BUTTON_WIDGET_spin gives NEW_BUTTON_WIDGET. Ids must therefore be a type, an underscore and
 * an ending without underscores.
 */
function mutation(parts: Record<string, string>, id: string): string {
  const widget_type = id.replace(/_[^_]*$/, '')
  const attributes = Object.entries({ ...parts, widget_type, is_any_widget: 'false' })
  const written = attributes.map(([name, value]) => `${name}="${value}"`).join(' ')
  return `<mutation xmlns="http://www.w3.org/1999/xhtml" ${written}></mutation>`
}

/** The value is a text where the block offers a fixed choice. */
export const setWidget = (
  id: string,
  property: string,
  value: SavedBlock | number | string,
  choice: Record<string, string> = {},
): SavedBlock => widgetBlock('widget_set', 'property', property, id, { ...choice, VALUE: value })

/**
 * Visibility is set like any other property, with a word of a fixed choice as its value instead of
 * a boolean.
 */
export const show = (id: string): SavedBlock => setWidget(id, '__visible', 'show')
export const hide = (id: string): SavedBlock => setWidget(id, '__visible', 'hide')

/**
 * Passes no arguments, so it suits methods without parameters, like spin of the wheel.
 */
export const callMethod = (id: string, method: string): SavedBlock =>
  widgetBlock('widget_method', 'method', method, id)

export const whenPressed = (id: string, ...steps: SavedBlock[]): SavedBlock =>
  widgetBlock('widget_event', 'event', 'onButtonPress', id, {
    PARAM_pressType: 'Press',
    DO: steps,
  })

/** The steps get the block of the value that the event brings. */
export function whenWidgetTells(
  id: string,
  event: string,
  [param, PARAM_NAME]: [key: string, label: string],
  steps: (value: SavedBlock) => SavedBlock[],
): SavedBlock {
  // Made twice: the shadow fills the event's own parameter slot, and the other is handed to the
  // steps for use as a value.
  const value = (isShadow: boolean) =>
    block(
      'widget_event_param',
      { PARAM_NAME },
      { is_shadow: isShadow, mutation: mutation({ param, event }, id) },
    )
  // The slot is named after the parameter, so option becomes PARAM_option.
  return widgetBlock('widget_event', 'event', event, id, {
    [`PARAM_${param}`]: value(true),
    DO: steps(value(false)),
  })
}
