import { blockGroup } from '../../registry/blockGroup.ts'
import { dropdown, expression, message } from '../../registry/definitions.ts'

/** The blocks that fit every type of widget. */
export const widgetBlocks = blockGroup([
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
    code: ({ field }) => [field('BOOL') === 'TRUE' ? 'true' : 'false', 'ORDER_ATOMIC'],
  },
])
