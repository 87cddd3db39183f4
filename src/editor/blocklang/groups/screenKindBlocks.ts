import { callExpression, callStatement, quoteJson } from '../program/callTexts.ts'
import type { OperationName } from '../program/operationNames.ts'
import type { BlockCode } from '../registry/blockCode.ts'
import { blockGroup } from '../registry/blockGroup.ts'
import {
  dropdown,
  dummyInput,
  editorDropdown,
  expression,
  hat,
  message,
  statement,
  statementInput,
  valueInput,
} from '../registry/definitions.ts'
import { getEditorContext } from '../registry/editorContext.ts'

const screenDropdown = editorDropdown('SCREEN_ID', () => getEditorContext().getScreenList())
const colourInput = valueInput('COLOR', ['Color', 'String'])
const imageInput = valueInput('IMAGE_FILE_ID', ['String'])
const sizeDropdown = dropdown('PROPERTY', [
  [message('SCREEN_HEIGHT'), 'height'],
  [message('SCREEN_WIDTH'), 'width'],
])

const PRESS_OPERATIONS: Record<string, OperationName | undefined> = {
  press: 'argsOnScreenPress',
  pressIn: 'argsOnScreenPressIn',
  pressHold: 'argsOnScreenPressHold',
}

/**
 * What a screen is and does. Older works name a screen in the block; the newer blocks mean the one that
 * they lie on.
 */
export const screenKindBlocks = blockGroup([
  {
    type: 'screen_on_press',
    definition: hat('EVENTS_HUE', 'SCREEN_ON_PRESS_MSG0', 'BLOCK_TAB_ICON', [
      dropdown('PRESS_EVENT', [
        [message('PRESS'), 'press'],
        [message('PRESS_IN'), 'pressIn'],
        [message('PRESS_HOLD'), 'pressHold'],
        [message('PRESS_OUT'), 'pressOut'],
      ]),
      valueInput('POSITION_X', undefined, {
        default_shadow: '<shadow type="screen_on_press_positionX"></shadow>',
      }),
      valueInput('POSITION_Y', undefined, {
        default_shadow: '<shadow type="screen_on_press_positionY"></shadow>',
      }),
      dummyInput(),
      statementInput('DO', 'screen_on_press_DO'),
    ]),
    code({ body, field, screenId, value }) {
      const steps = body('DO')
      if (!steps) return ''
      const operation = PRESS_OPERATIONS[field('PRESS_EVENT')] ?? 'argsOnScreenPressOut'
      const params = [value('POSITION_X'), value('POSITION_Y')]
      return callStatement(operation, [quoteJson(screenId)], steps, params)
    },
  },
  {
    type: 'screen_on_press_positionX',
    definition: pressPosition('PARAM_POSITION_X'),
    code: () => 'screenPressPositionX',
  },
  {
    type: 'screen_on_press_positionY',
    definition: pressPosition('PARAM_POSITION_Y'),
    code: () => 'screenPressPositionY',
  },
  {
    type: 'screen_field_color',
    definition: expression(
      '#ffffff',
      '%1',
      [{ type: 'field_colour', name: 'COLOR_VALUE', colour: '#ffffff' }],
      ['Color'],
    ),
    code: ({ field }) => quoteJson(field('COLOR_VALUE')),
  },
  {
    type: 'screen_set_background_color',
    definition: statement('APPEARANCE_HUE', 'SCREEN_UPDATE_BACKGROUND_COLOR', [
      screenDropdown,
      colourInput,
    ]),
    code: (block) => setColour(block, block.field('SCREEN_ID')),
  },
  {
    type: 'screen_check_if_pressed',
    definition: expression('APPEARANCE_HUE', 'SCREEN_CHECK_IF_PRESSED', [], 'Boolean'),
    code: ({ screenId }) => callExpression('checkIfScreenPressed', [quoteJson(screenId)]),
  },
  {
    type: 'screen_set_background_image',
    definition: statement('APPEARANCE_HUE', 'SCREEN_SET_BACKGROUND_IMAGE', [
      screenDropdown,
      imageInput,
    ]),
    code: (block) => setImage(block, block.field('SCREEN_ID')),
  },
  {
    type: 'screen_get_color',
    definition: expression(
      'APPEARANCE_HUE',
      'SCREEN_GET_COLOR',
      [screenDropdown],
      ['String', 'Color'],
    ),
    code: ({ field }) =>
      callExpression('getScreenBackgroundColor', [quoteJson(field('SCREEN_ID'))]),
  },
  {
    type: 'screen_get_size',
    definition: expression(
      'APPEARANCE_HUE',
      'SCREEN_GET_SIZE',
      [screenDropdown, sizeDropdown],
      ['Number'],
    ),
    code: (block) => getSize(block, block.field('SCREEN_ID')),
  },
  {
    type: 'screen_get_background_image',
    definition: expression(
      'APPEARANCE_HUE',
      'SCREEN_GET_BACKGROUND_IMAGE',
      [screenDropdown],
      ['String'],
    ),
    code: ({ field }) =>
      callExpression('getScreenBackgroundImage', [quoteJson(field('SCREEN_ID'))]),
  },
  {
    type: 'new_screen_set_background_color',
    definition: statement('APPEARANCE_HUE', 'NEW_SCREEN_UPDATE_BACKGROUND_COLOR', [colourInput]),
    code: (block) => block.inContext(setColour(block, block.screenId)),
  },
  {
    type: 'new_screen_set_background_image',
    definition: statement('APPEARANCE_HUE', 'NEW_SCREEN_SET_BACKGROUND_IMAGE', [imageInput]),
    code(block) {
      const code = setImage(block, block.screenId)
      return code && block.inContext(code)
    },
  },
  {
    type: 'new_screen_get_color',
    definition: expression('APPEARANCE_HUE', 'NEW_SCREEN_GET_COLOR', [], ['String', 'Color']),
    code: ({ screenId }) => callExpression('getScreenBackgroundColor', [quoteJson(screenId)]),
  },
  {
    type: 'new_screen_get_size',
    definition: expression('APPEARANCE_HUE', 'NEW_SCREEN_GET_SIZE', [sizeDropdown], ['Number']),
    code: (block) => getSize(block, block.screenId),
  },
  {
    type: 'new_screen_get_background_image',
    definition: expression('APPEARANCE_HUE', 'NEW_SCREEN_GET_BACKGROUND_IMAGE', [], ['String']),
    code: ({ screenId }) => callExpression('getScreenBackgroundImage', [quoteJson(screenId)]),
  },
])

function pressPosition(text: 'PARAM_POSITION_X' | 'PARAM_POSITION_Y') {
  return expression('PARAM_BLOCK_COLOR', text, [], 'Number', {
    required_context: 'screen_on_press_DO',
    extensions: ['param_block'],
  })
}

const setColour = ({ value }: BlockCode, screenId: string) =>
  callStatement('setScreenBackgroundColor', [quoteJson(screenId), value('COLOR')])

function setImage({ value }: BlockCode, screenId: string): string {
  const image = value('IMAGE_FILE_ID')
  return image && callStatement('setScreenBackgroundImageId', [quoteJson(screenId), image])
}

const getSize = ({ field }: BlockCode, screenId: string) =>
  callExpression(field('PROPERTY') === 'height' ? 'getScreenHeight' : 'getScreenWidth', [
    quoteJson(screenId),
  ])
