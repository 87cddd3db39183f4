import { number_value } from '#blocks/tamber.ts'

import { awaitCallExpression, awaitCallStatement, callStatement } from '../program/callTexts.ts'
import { blockGroup } from '../registry/blockGroup.ts'
import { expression, statement, valueInput } from '../registry/definitions.ts'

/** What the phone itself can do. */
export const phoneBlocks = blockGroup([
  {
    type: 'phone_vibrate',
    definition: statement('BLUE_6', 'PHONE_VIBRATE', [valueInput('SECONDS', ['Number'])]),
    toolbox: number_value('SECONDS', 1, '0,,0.1'),
    code: ({ value }) =>
      callStatement('startDeviceVibrating', [`${value('SECONDS') || '0'} * 1000`]),
  },
  {
    type: 'brightness_set_brightness',
    definition: statement('BLUE_6', 'BRIGHTNESS_SET_BRIGHTNESS', [valueInput('VALUE', ['Number'])]),
    toolbox: number_value('VALUE', 50, '0,100,1'),
    code: ({ value, inContext }) =>
      inContext(awaitCallStatement('brightness.setBrightness', [value('VALUE')])),
  },
  {
    type: 'brightness_get_brightness',
    definition: expression('BLUE_6', 'BRIGHTNESS_GET_BRIGHTNESS', [], ['Number']),
    toolbox: '',
    code: ({ valueInContext }) => valueInContext(awaitCallExpression('brightness.getBrightness')),
  },
  {
    type: 'brightness_set_keep_screen_on',
    definition: statement('BLUE_6', 'BRIGHTNESS_SET_KEEP_SCREEN_ON', [
      valueInput('VALUE', ['Boolean']),
    ]),
    toolbox:
      '<value name="VALUE"><shadow type="widget_boolean"><field name="BOOL">TRUE</field></shadow></value>',
    code: ({ value, inContext }) =>
      inContext(callStatement('brightness.setKeepScreenOn', [value('VALUE')])),
  },
  {
    type: 'phone_battery_level',
    definition: expression('BLUE_6', 'PHONE_BATTERY_LEVEL', [], ['Number']),
    toolbox: '',
    code: ({ valueInContext }) => valueInContext(awaitCallExpression('device.getBatteryLevel')),
  },
])
