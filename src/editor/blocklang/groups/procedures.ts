import { joinArguments, quoteJson } from '../program/callTexts.ts'
import { parameterName, procedureFunctionName } from '../program/procedureNames.ts'
import type { BlockCode } from '../registry/blockCode.ts'
import { blockGroup } from '../registry/blockGroup.ts'
import { expression } from '../registry/definitions.ts'
import { getBlockSnippetGenerator } from '../registry/snippetHost.ts'

/**
 * The code of the app's own functions; the library defines their blocks. A loop runs its body as a
 * function of its own, so a return inside one throws its value out to the definition.
 */
export const procedureBlocks = blockGroup([
  {
    type: 'procedures_2_param_block',
    definition: expression(
      'PARAM_BLOCK_COLOR',
      '%1',
      [{ type: 'field_label_serializable', name: 'param', text: 'x' }],
      true,
      { extensions: ['param_block'] },
    ),
    code: ({ field }) => parameterName(field('param')),
  },
  {
    type: 'procedures_2_defnoreturn',
    toolbox: '',
    notCached: true,
    code({ screenId, field, inputs, value, body }) {
      const params = inputs
        .filter((input) => input.startsWith('PARAMS'))
        .map((input) => value(input, 'ORDER_ATOMIC'))
      const steps = getBlockSnippetGenerator().generateMarked('__DEFINING_PROCEDURE__', () =>
        body('STACK'),
      )
      const name = procedureFunctionName(field('NAME'), screenId)
      return `async function ${name}(${params.join(', ')}) {\n${catchResult(steps)}}\n`
    },
  },
  {
    type: 'procedures_2_return_value',
    code({ id, value }) {
      const result = value('VALUE', 'ORDER_NONE')
      const host = getBlockSnippetGenerator()
      const isThrown =
        host.getDynamicValue('__INSIDE_LOOP__', true) &&
        host.getDynamicValue('__DEFINING_PROCEDURE__', true)
      return isThrown
        ? `${THROW_RESULT}${result}] };\n`
        : `return /* blockId=${id};blockType=procedures_2_return_value */ ${result};\n`
    },
  },
  {
    type: 'procedures_2_callnoreturn',
    toolbox: '',
    notCached: true,
    code: (block) => `${call(block)};\n`,
  },
  {
    type: 'procedures_2_callreturn',
    toolbox: '',
    notCached: true,
    code: (block) => [call(block), 'ORDER_FUNCTION_CALL'],
  },
  {
    type: 'procedures_2_parameter',
    code({ id, field }) {
      const name = parameterName(field('param_name'))
      const comment = `/* blockId=${id};blockType=procedures_2_parameter */`
      return [name && `${name} ${comment}`, 'ORDER_ATOMIC']
    },
  },
  {
    type: 'procedures_2_stable_parameter',
    code: ({ field }) => [parameterName(field('param_name')), 'ORDER_ATOMIC'],
  },
])

const THROW_RESULT = 'throw { $result: ['

const catchResult = (steps: string) =>
  steps.includes(THROW_RESULT)
    ? `  try {
${steps}  } catch ($end) {
    if ($end && $end.$result) return $end.$result[0];
    throw $end;
  }
`
    : steps

function call({ screenId, field, inputs, value, valueInContext }: BlockCode): string {
  const functionName = procedureFunctionName(field('NAME'), screenId)
  const args = inputs
    .filter((input) => input.startsWith('ARG'))
    .map((input) => value(input, 'ORDER_ATOMIC'))
  const call = joinArguments([functionName, quoteJson({ functionName, screenId }), ...args])
  return valueInContext(`(await Tovi.tryExecute(${call}))`)
}
