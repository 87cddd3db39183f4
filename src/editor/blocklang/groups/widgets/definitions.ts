import { quoteJson } from '../../program/callTexts.ts'
import { blockGroup } from '../../registry/blockGroup.ts'
import {
  dropdown,
  dummyInput,
  expression,
  hat,
  label,
  message,
  shape,
  statement,
} from '../../registry/definitions.ts'
import { registerEventMutators } from './eventShape.ts'
import { registerMethodMutator } from './methodShape.ts'
import { registerPropertyMutators } from './propertyShape.ts'
import {
  colourPickerCode,
  eventCode,
  eventParamCode,
  getterCode,
  methodCode,
  setterCode,
} from './widgetCode.ts'

/**
 * One family for all types of widgets: a block's mutation names the type and its event, property or
 * method, and from the type's descriptor come the words and inputs. So the toolbox makes their
 * entries anew for each widget.
 */
export const widgetBlocks = blockGroup(
  [
    {
      type: 'widget_event',
      definition: hat(
        'EVENTS_HUE',
        'WIDGET_EVENT_MSG',
        'BLOCK_TAB_ICON',
        [dummyInput('WIDGET_ID_CONTAINER'), label('EVENT')],
        { mutator: 'widget_event_mutator' },
      ),
      code: eventCode,
    },
    {
      type: 'widget_event_param',
      definition: shape(
        'PARAM_BLOCK_COLOR',
        'WIDGET_EVENT_PARAM_MSG',
        [{ type: 'field_label_serializable', name: 'PARAM_NAME', text: '' }],
        { mutator: 'widget_event_param_mutator', extensions: ['param_block'] },
      ),
      code: eventParamCode,
    },
    {
      type: 'widget_get',
      definition: expression(
        'APPEARANCE_HUE',
        'WIDGET_GET_MSG',
        [dummyInput('WIDGET_ID_CONTAINER'), label('PROPERTY', 'property')],
        'String',
        { mutator: 'widget_get_mutator' },
      ),
      code: getterCode,
    },
    {
      type: 'widget_set',
      definition: statement(
        'APPEARANCE_HUE',
        'WIDGET_SET_MSG',
        [dummyInput('WIDGET_ID_CONTAINER'), label('PROPERTY', 'property')],
        { mutator: 'widget_set_mutator' },
      ),
      code: setterCode,
    },
    {
      type: 'widget_method',
      definition: statement(
        'VARIABLES_HUE',
        'WIDGET_METHOD_MSG',
        [dummyInput('WIDGET_ID_CONTAINER')],
        { mutator: 'widget_method_mutator' },
      ),
      code: methodCode,
    },
    {
      type: 'widget_color',
      definition: expression(
        '#ffffff',
        'WIDGET_COLOR_MSG',
        [{ type: 'field_colour', name: 'COLOR', colour: '#ffffff' }],
        'Color',
      ),
      code: ({ field }) => quoteJson(field('COLOR')),
    },
    // The library defines its block.
    { type: 'color_picker', code: colourPickerCode },
    {
      type: 'widget_boolean',
      definition: expression(
        'LOGIC_HUE',
        'WIDGET_BOOLEAN_MSG',
        [
          dropdown('BOOL', [
            [message('WIDGET_BOOLEAN_TRUE'), 'TRUE'],
            [message('WIDGET_BOOLEAN_FALSE'), 'FALSE'],
          ]),
        ],
        'Boolean',
      ),
      code: ({ field }) => [String(field('BOOL') === 'TRUE'), 'ORDER_ATOMIC'],
    },
    {
      type: 'widget_dropdown',
      definition: expression('APPEARANCE_HUE', '', [], ['String', 'Boolean', 'Number'], {
        mutator: 'widget_dropdown_mutator',
      }),
      code: ({ field }) => quoteJson(field('VALUE')),
    },
    {
      type: 'widget_any_id',
      definition: { message0: '', output: 'String' },
      code: () => quoteJson(''),
    },
  ],
  () => {
    registerEventMutators()
    registerPropertyMutators()
    registerMethodMutator()
  },
)
