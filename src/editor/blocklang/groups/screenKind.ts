import { DROPDOWN_PLACEHOLDER_OPTION_VALUE } from '#work/widgetTypes.ts'

import type { BlockConfig } from '../blockConfigs.ts'
import { TOOLBOX_GAP_SEPARATOR } from '../registry/toolboxXml.ts'
import { screenKindBlocks } from './screenKindBlocks.ts'

const imageShadow = `<shadow type="image_file_list_dropdown"><field name="IMAGE_FILE_ID">${DROPDOWN_PLACEHOLDER_OPTION_VALUE}</field></shadow>`

/** The screen as an owner of blocks. */
export const screenBlockConfig: BlockConfig = {
  type: 'SCREEN',
  category: { iconId: 'icon-screen', blocks: 'SCREEN' },
  categoryClass: { text: '', iconId: 'icon-screen', blocks: [] },
  getTemplate: () => [
    '<block type="screen_on_press" uncache="true"></block>',
    TOOLBOX_GAP_SEPARATOR,
    '<block type="new_screen_set_background_color" uncache="true"><value name="COLOR"><shadow type="color_picker"><field name="COLOR_PALETTE">#ffffffff</field></shadow></value></block>',
    `<block type="new_screen_set_background_image" uncache="true"><value name="IMAGE_FILE_ID">${imageShadow}</value></block>`,
    TOOLBOX_GAP_SEPARATOR,
    '<block type="new_screen_get_size" uncache="true"></block>',
    '<block type="new_screen_get_color" uncache="true"></block><block type="new_screen_get_background_image" uncache="true"></block>',
    TOOLBOX_GAP_SEPARATOR,
    '<block type="screen_check_if_pressed" uncache="true"></block>',
  ],
  blockDeclareGroup: screenKindBlocks,
  renameBlocksInfo: {
    fieldName: 'SCREEN_ID',
    blocksList: [
      'screen_get_size',
      'screen_on_open_get_param',
      'screen_set_background_color',
      'screen_get_color',
      'screen_navigate_to',
      'screen_navigate_to_by_value',
      'screen_set_background_image',
      'screen_get_background_image',
      'new_screen_navigate_to',
      'new_screen_navigate_to_by_value',
      'screen_check_if_pressed',
      'screen_input',
    ],
  },
  topBlocks: [
    'screen_on_open_get_param',
    'screen_on_open',
    'screen_on_press',
    'app_on_switch_background',
    'broadcast_on_receive',
    'widget_event',
  ],
}
