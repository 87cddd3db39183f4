import { number_value } from '#blocks/tamber.ts'
import { DROPDOWN_PLACEHOLDER_OPTION_VALUE } from '#work/widgetTypes.ts'

import { callExpression, callStatement, quoteJson } from '../program/callTexts.ts'
import type { OperationName } from '../program/operationNames.ts'
import type { BlockCode } from '../registry/blockCode.ts'
import { blockGroup } from '../registry/blockGroup.ts'
import {
  dropdown,
  editorDropdown,
  expression,
  message,
  statement,
  valueInput,
} from '../registry/definitions.ts'
import { getEditorContext } from '../registry/editorContext.ts'

const variableDropdown = editorDropdown('VAR', () => getEditorContext().getPrimitiveVariableList())

const CHANGES: Record<string, OperationName | undefined> = {
  increase: 'increaseVariable',
  decrease: 'decreaseVariable',
}

/** Numbers, texts and truth values that the app remembers. */
export const variableBlocks = blockGroup([
  {
    type: 'variables_get',
    definition: expression('VARIABLES_HUE', '%1', [variableDropdown], true),
    toolbox: '',
    notCached: true,
    code(block) {
      const id = chosenVariable(block)
      return id && callExpression('getVariableValue', [quoteJson(id)])
    },
  },
  {
    type: 'variables_set',
    definition: statement('VARIABLES_HUE', 'VARIABLES_SET', [
      variableDropdown,
      valueInput('VALUE'),
    ]),
    toolbox: number_value('VALUE', 0),
    notCached: true,
    code(block) {
      const id = chosenVariable(block)
      const value = block.value('VALUE', 'ORDER_ASSIGNMENT') || '0'
      return id && callStatement('setVariableValue', [quoteJson(id), value])
    },
  },
  {
    type: 'variables_change',
    definition: statement('VARIABLES_HUE', 'CHANGE_VARIABLE', [
      variableDropdown,
      dropdown('METHOD', [
        [message('INCREASE'), 'increase'],
        [message('DECREASE'), 'decrease'],
      ]),
      valueInput('VALUE', ['Number', 'String', 'Boolean', 'Array']),
    ]),
    toolbox: number_value('VALUE', 1),
    notCached: true,
    code({ field, value }) {
      const operation = CHANGES[field('METHOD')]
      const amount = value('VALUE') || '0'
      const safeAmount = Number(amount) <= 0 ? `(${amount})` : amount
      return operation ? callStatement(operation, [quoteJson(field('VAR')), safeAmount]) : ''
    },
  },
])

/** "" for a deleted one. */
function chosenVariable({ field }: BlockCode): string {
  const id = field('VAR')
  return id === DROPDOWN_PLACEHOLDER_OPTION_VALUE ? '' : id
}
