import { type DropdownOption, text_value } from '#blocks/tamber.ts'

import { callStatement, planCallStatement, quoteJson } from '../program/callTexts.ts'
import type { BlockCode } from '../registry/blockCode.ts'
import { blockGroup } from '../registry/blockGroup.ts'
import {
  dropdown,
  dummyInput,
  expression,
  hat,
  message,
  messageText,
  statement,
  statementInput,
  valueInput,
} from '../registry/definitions.ts'
import { getEditorContext } from '../registry/editorContext.ts'

const screenDropdown = dropdown('SCREEN_ID', (): DropdownOption[] => [
  ...getEditorContext().getScreenList(),
  { type: 'line' },
  { type: 'basic', text: messageText('SCREEN_NEXT'), value: 'nextScreen' },
  { type: 'basic', text: messageText('SCREEN_PREV'), value: 'prevScreen' },
])
const screenInput = valueInput('SCREEN_ID', ['String', 'Number'])
const chosenScreen = '<value name="SCREEN_ID"><shadow type="screen_input"></shadow></value>'

/** What runs when a screen opens, and the ways from one screen to another. */
export const screenBlocks = blockGroup([
  {
    type: 'screen_on_open',
    definition: hat('EVENTS_HUE', 'SCREEN_ON_OPEN', 'BLOCK_TAB_ICON', [], {
      message1: '%1',
      args1: [statementInput('DO')],
    }),
    toolbox: '',
    code({ body, screenId }) {
      const steps = body('DO')
      return steps && planCallStatement('onScreenOpen', [quoteJson(screenId)], steps)
    },
  },
  {
    type: 'screen_on_open_get_param_value',
    definition: expression('PARAM_BLOCK_COLOR', 'SCREEN_PARAM', [], 'String', {
      required_context: 'screen_on_open_get_param_value_DO',
      extensions: ['param_block'],
    }),
    code: () => 'screenOpenParamValue',
  },
  {
    type: 'screen_on_open_get_param',
    definition: hat('EVENTS_HUE', 'SCREEN_ON_OPEN_GET_PARAM', 'BLOCK_TAB_ICON', [
      valueInput('PARAMETER', undefined, {
        default_shadow: '<shadow type="screen_on_open_get_param_value"></shadow>',
      }),
      dummyInput(),
      statementInput('DO', 'screen_on_open_get_param_value_DO'),
    ]),
    toolbox: '',
    // Planned handlers get no arguments.
    code({ body, value, screenId }) {
      const steps = body('DO')
      return (
        steps && callStatement('onScreenOpen', [quoteJson(screenId)], steps, [value('PARAMETER')])
      )
    },
  },
  {
    type: 'screen_navigate_to',
    definition: statement('EVENTS_HUE', 'SCREEN_NAVIGATE_TO', [screenDropdown]),
    toolbox: '',
    code: (block) => navigate(block, quoteJson(block.field('SCREEN_ID'))),
  },
  {
    type: 'screen_navigate_to_by_value',
    definition: statement('EVENTS_HUE', 'SCREEN_NAVIGATE_TO_BY_VALUE', [
      screenDropdown,
      valueInput('PARAMETER'),
    ]),
    toolbox: () => text_value('PARAMETER', messageText('SCREEN_PARAM')),
    code: (block) =>
      navigate(block, quoteJson(block.field('SCREEN_ID')), [block.value('PARAMETER')]),
  },
  {
    type: 'new_screen_navigate_to',
    definition: statement('EVENTS_HUE', 'SCREEN_NAVIGATE_TO', [screenInput]),
    toolbox: chosenScreen,
    notCached: true,
    code: (block) => block.inContext(navigate(block, block.value('SCREEN_ID'))),
  },
  {
    type: 'screen_input',
    definition: expression('#ffffff', '%1', [screenDropdown], 'String', {
      tooltip: message('SCREEN_INPUT_TOOLTIP'),
    }),
    toolbox: '',
    notCached: true,
    code: ({ field }) => quoteJson(field('SCREEN_ID')),
  },
  {
    type: 'new_screen_navigate_to_by_value',
    definition: statement('EVENTS_HUE', 'SCREEN_NAVIGATE_TO_BY_VALUE', [
      screenInput,
      valueInput('PARAMETER'),
    ]),
    toolbox: () => chosenScreen + text_value('PARAMETER', messageText('SCREEN_PARAM')),
    notCached: true,
    code: (block) =>
      block.inContext(navigate(block, block.value('SCREEN_ID'), [block.value('PARAMETER')])),
  },
])

/** The code of a chosen screen has a comment before its id. */
function navigate({ screenId }: BlockCode, target: string, param: string[] = []): string {
  const own = quoteJson(screenId)
  if (target.includes('"nextScreen"')) return callStatement('navigateToNextScreen', [own, ...param])
  if (target.includes('"prevScreen"')) return callStatement('navigateToPrevScreen', [own, ...param])
  return callStatement('navigateToScreen', [target, ...param])
}
