import { text_value } from '#blocks/tamber.ts'

import { callExpression, callStatement, quoteJson } from '../../program/callTexts.ts'
import type { OperationName } from '../../program/operationNames.ts'
import type { BlockCode } from '../../registry/blockCode.ts'
import { blockGroup } from '../../registry/blockGroup.ts'
import {
  dummyInput,
  editorDropdown,
  expression,
  statement,
  valueInput,
} from '../../registry/definitions.ts'
import { getEditorContext } from '../../registry/editorContext.ts'
import { variableIdOf } from '../changedVariable.ts'
import { registerPairsMutator, VALUE_SHADOW_XML } from './pairsMutator.ts'

const dictionaryInput = valueInput('OBJECT', ['Object'])
const keyInput = valueInput('KEY', ['String', 'Number'])
const dictionary = '<value name="OBJECT"><shadow type="object_get"></shadow></value>'
const dictionaryAndKey = dictionary + text_value('KEY', 'key')

/** Values that are found by their keys. */
export const dictionaryBlocks = blockGroup(
  [
    {
      type: 'object_get',
      definition: expression(
        'SOUND_HUE',
        'OBJECT_GET',
        [editorDropdown('OBJECT', () => getEditorContext().getObjectVariableList())],
        'Object',
      ),
      toolbox: '',
      notCached: true,
      code: ({ field }) => callExpression('getVariableValue', [quoteJson(field('OBJECT'))]),
    },
    {
      type: 'object_create',
      definition: expression('SOUND_HUE', '%{TMB_OBJECT} %1', [dummyInput('TITLE')], 'Object', {
        mutator: 'OBJECT_CREATE_MUTATOR',
      }),
      toolbox: '<mutation items="1"></mutation>',
      notCached: true,
      code: ({ value, valueInContext }) =>
        valueInContext(callExpression('createTempObject', [`[${writePairs(value)}]`])),
    },
    {
      type: 'object_set_item',
      definition: statement('SOUND_HUE', 'OBJECT_SET_ITEM', [
        dictionaryInput,
        keyInput,
        valueInput('VALUE'),
      ]),
      toolbox: `${dictionaryAndKey}<value name="VALUE">${VALUE_SHADOW_XML}</value>`,
      notCached: true,
      code: (block) =>
        changeDictionary(block, 'setObjectItem', [block.value('KEY'), block.value('VALUE')]),
    },
    {
      type: 'object_delete_item',
      definition: statement('SOUND_HUE', 'OBJECT_DELETE_ITEM', [dictionaryInput, keyInput]),
      toolbox: dictionaryAndKey,
      notCached: true,
      code: (block) => changeDictionary(block, 'deleteObjectItem', [block.value('KEY')]),
    },
    {
      type: 'object_clear',
      definition: statement('SOUND_HUE', 'OBJECT_CLEAR', [dictionaryInput]),
      toolbox: dictionary,
      notCached: true,
      code: (block) => changeDictionary(block, 'clearObject'),
    },
    {
      type: 'object_length',
      definition: expression('SOUND_HUE', 'OBJECT_LENGTH', [dictionaryInput], 'Number'),
      toolbox: dictionary,
      notCached: true,
      code: ({ value, valueInContext }) =>
        valueInContext(callExpression('getObjectLength', [value('OBJECT')])),
    },
    {
      type: 'object_get_item',
      definition: expression('SOUND_HUE', 'OBJECT_GET_ITEM', [dictionaryInput, keyInput], true),
      toolbox: dictionaryAndKey,
      notCached: true,
      code: ({ value, valueInContext }) =>
        valueInContext(callExpression('getObjectItem', [value('OBJECT'), value('KEY')])),
    },
    {
      type: 'object_include_key',
      definition: expression(
        'SOUND_HUE',
        'OBJECT_INCLUDE_KEY',
        [dictionaryInput, keyInput],
        'Boolean',
      ),
      toolbox: dictionaryAndKey,
      notCached: true,
      code: ({ value, valueInContext }) =>
        valueInContext(callExpression('checkKeyInObject', [value('OBJECT'), value('KEY')])),
    },
  ],
  registerPairsMutator,
)

/** The variable that holds the dictionary comes first, then the dictionary. */
function changeDictionary(block: BlockCode, operation: OperationName, args: string[] = []): string {
  const code = block.value('OBJECT')
  const id = variableIdOf(code, 'OBJECT', block)
  return block.inContext(callStatement(operation, [id, code, ...args]))
}

/** Up to the first pair that isn't complete. */
function writePairs(value: BlockCode['value']): string {
  let pairs = ''
  for (let index = 0; ; index++) {
    const [key, item] = [value(`KEY${index}`), value(`VALUE${index}`)]
    if (!key || !item) return pairs
    pairs += `[${key}, ${item}],`
  }
}
