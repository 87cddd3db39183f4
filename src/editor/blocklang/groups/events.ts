import {
  callStatement,
  planCallStatement,
  awaitCallStatement,
  quoteJson,
} from '../program/callTexts.ts'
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

const broadcastInput = valueInput('BROADCAST', ['String', 'Boolean'])
const chosenBroadcast = '<value name="BROADCAST"><shadow type="broadcast_input"></shadow></value>'

/** What happens to the whole app, and broadcasts from one handler of a screen to others. */
export const eventBlocks = blockGroup([
  {
    type: 'app_on_mount',
    definition: hat('EVENTS_HUE', 'APP_ON_MOUNT', 'BLOCK_CLOUD_ICON', [
      dummyInput(),
      statementInput('DO'),
    ]),
    toolbox: '',
    code({ body }) {
      const steps = body('DO')
      return steps && planCallStatement('onAppMount', [], steps)
    },
  },
  {
    type: 'app_on_switch_background',
    definition: hat('EVENTS_HUE', 'APP_ON_SWITCH', 'BLOCK_CLOUD_ICON', [
      dropdown('APP_STATE', [
        [message('APP_BACKGROUND'), 'background'],
        [message('APP_ACTIVE'), 'active'],
      ]),
      dummyInput(),
      statementInput('DO'),
    ]),
    toolbox: '',
    code({ body, field }) {
      const steps = body('DO')
      const operation = field('APP_STATE') === 'active' ? 'onAppActive' : 'onAppBackground'
      return steps && planCallStatement(operation, [], steps)
    },
  },
  {
    type: 'broadcast_input',
    definition: expression(
      '#ffffff',
      '%1',
      [editorDropdown('BROADCAST', () => getEditorContext().getBroadcastList())],
      'String',
      { tooltip: message('BROADCAST_INPUT_TOOLTIP') },
    ),
    toolbox: '',
    notCached: true,
    code: ({ field }) => quoteJson(field('BROADCAST')),
  },
  {
    type: 'broadcast_on_receive',
    definition: hat('EVENTS_HUE', 'BROADCAST_ON_RECEIVE', 'BLOCK_CLOUD_ICON', [
      broadcastInput,
      dummyInput(),
      statementInput('DO'),
    ]),
    toolbox: chosenBroadcast,
    notCached: true,
    code(block) {
      const steps = block.body('DO')
      if (!steps) return ''
      const key = broadcastKey(block)
      const registration = planCallStatement('onCustomEvent', [key], steps)
      // Handlers are registered where nothing can be awaited.
      return key.includes('await ') ? `(async () => {\n${registration}})();\n` : registration
    },
  },
  {
    type: 'broadcast_send',
    definition: statement('EVENTS_HUE', 'BROADCAST_SEND', [broadcastInput]),
    toolbox: chosenBroadcast,
    notCached: true,
    code: (block) => callStatement('emitCustomEvent', [broadcastKey(block)]),
  },
  {
    type: 'broadcast_send_and_wait',
    definition: statement('EVENTS_HUE', 'BROADCAST_SEND_AND_WAIT', [broadcastInput]),
    toolbox: chosenBroadcast,
    notCached: true,
    code: (block) => awaitCallStatement('emitCustomEventAndWait', [broadcastKey(block)]),
  },
])

/** Begins with the screen: other screens don't hear the broadcast. */
const broadcastKey = ({ screenId, value }: BlockCode) =>
  `${quoteJson(screenId)} + ${value('BROADCAST') || "''"}`
