import { logic_value, number_shadow, number_value, text_value } from '#blocks/tamber.ts'

import { callExpression, quoteJson } from '../program/callTexts.ts'
import type { OperationName } from '../program/operationNames.ts'
import type { BlockCode } from '../registry/blockCode.ts'
import { blockGroup } from '../registry/blockGroup.ts'
import {
  dropdown,
  dummyInput,
  expression,
  message,
  messageText,
  valueInput,
} from '../registry/definitions.ts'
import type { Order } from '../registry/snippetHost.ts'
import { registerTextSliceMutator } from './textSliceMutator.ts'

const COMPARED = ['Number', 'String', 'Boolean', 'Array']
const TEXTS = ['String', 'Number', 'Boolean']
const ANGLE_FUNCTIONS = ['SIN', 'COS', 'TAN']

const ARITHMETIC_ORDERS: Record<string, Order | undefined> = {
  ADD: 'ORDER_ADDITION',
  MINUS: 'ORDER_SUBTRACTION',
  MULTIPLY: 'ORDER_MULTIPLICATION',
  DIVIDE: 'ORDER_DIVISION',
}

/** Numbers, truth values and texts: each block gives a value. */
export const operatorBlocks = blockGroup(
  [
    {
      type: 'math_compare',
      definition: expression(
        'LOGIC_HUE',
        '%1 %2 %3',
        [
          valueInput('A', COMPARED),
          dropdown('OP', [
            ['=', 'EQ'],
            ['≠', 'NEQ'],
            ['<', 'LT'],
            ['≤', 'LTE'],
            ['>', 'GT'],
            ['≥', 'GTE'],
          ]),
          valueInput('B', COMPARED),
        ],
        'Boolean',
      ),
      toolbox: number_value('A', 0) + number_value('B', 0),
      code(block) {
        const isEquality = ['EQ', 'NEQ'].includes(block.field('OP'))
        const order = isEquality ? 'ORDER_EQUALITY' : 'ORDER_RELATIONAL'
        return operate('compareNumbers', block, [block.value('A', order), block.value('B', order)])
      },
    },
    {
      type: 'math_operation',
      definition: expression(
        'MATH_HUE',
        '%1 %2 %3',
        [
          valueInput('A', 'Number'),
          dropdown('OP', [
            [message('MATH_ADDITION_SYMBOL'), 'ADD'],
            [message('MATH_SUBTRACTION_SYMBOL'), 'MINUS'],
            [message('MATH_MULTIPLICATION_SYMBOL'), 'MULTIPLY'],
            [message('MATH_DIVISION_SYMBOL'), 'DIVIDE'],
            [message('MATH_POWER_SYMBOL'), 'POWER'],
          ]),
          valueInput('B', 'Number'),
        ],
        'Number',
      ),
      toolbox: number_value('A', 0) + number_value('B', 0),
      code(block) {
        const order = ARITHMETIC_ORDERS[block.field('OP')] ?? 'ORDER_COMMA'
        return operate('mathOperation', block, [block.value('A', order), block.value('B', order)])
      },
    },
    {
      type: 'math_random_integer',
      definition: expression(
        'LOGIC_HUE',
        'RANDOM_NUM',
        [valueInput('INPUT_A', 'Number'), valueInput('INPUT_B', 'Number')],
        'Number',
      ),
      toolbox: number_value('INPUT_A', 0) + number_value('INPUT_B', 5),
      code: ({ value }) =>
        callExpression('getRandomInteger', [
          value('INPUT_A', 'ORDER_COMMA'),
          value('INPUT_B', 'ORDER_COMMA'),
        ]),
    },
    {
      type: 'math_number_property',
      definition: expression(
        'MATH_HUE',
        `%1 ${message('MATH_IS')} %2`,
        [
          valueInput('NUMBER_TO_CHECK', 'Number'),
          dropdown('PROPERTY', [
            [message('MATH_EVEN'), 'EVEN'],
            [message('MATH_ODD'), 'ODD'],
            [message('MATH_PRIME'), 'PRIME'],
            [message('MATH_WHOLE'), 'WHOLE'],
            [message('MATH_POSITIVE'), 'POSITIVE'],
            [message('MATH_NEGATIVE'), 'NEGATIVE'],
          ]),
        ],
        'Boolean',
      ),
      toolbox: `<field name="PROPERTY">EVEN</field>${number_value('NUMBER_TO_CHECK', 0)}`,
      code: ({ field, value }) =>
        callExpression('determineNumberType', [
          quoteJson(field('PROPERTY')),
          value('NUMBER_TO_CHECK', 'ORDER_MODULUS'),
        ]),
    },
    {
      type: 'logic_operation',
      definition: expression(
        'LOGIC_HUE',
        '%1 %2 %3',
        [
          valueInput('A', 'Boolean'),
          dropdown('OP', [
            [message('LOGIC_OPERATION_AND'), 'AND'],
            [message('LOGIC_OPERATION_OR'), 'OR'],
          ]),
          valueInput('B', 'Boolean'),
        ],
        'Boolean',
      ),
      toolbox: logic_value('A') + logic_value('B'),
      code(block) {
        const order = block.field('OP') === 'AND' ? 'ORDER_LOGICAL_AND' : 'ORDER_LOGICAL_OR'
        const sides = ['A', 'B'].map((name) => block.value(name, order) || 'false')
        return operate('logicOperation', block, sides)
      },
    },
    {
      type: 'math_complex_operation',
      definition: expression(
        'MATH_HUE',
        '%1 %2',
        [
          dropdown('OP', [
            [message('MATH_SINGLE_OP_ROOT'), 'ROOT'],
            [message('MATH_SINGLE_OP_ABSOLUTE'), 'ABS'],
            ['-', 'NEG'],
            ['ln', 'LN'],
            ['log10', 'LOG10'],
            ['e^', 'EXP'],
            ['10^', 'POW10'],
          ]),
          valueInput('NUM', 'Number'),
        ],
        'Number',
      ),
      toolbox: number_value('NUM', 0),
      code: (block) => operate('complexMathOperation', block, [block.value('NUM')]),
    },
    {
      type: 'math_round',
      definition: expression(
        'MATH_HUE',
        '%1 %2',
        [
          dropdown('OP', [
            [message('MATH_ROUND_OPERATOR_ROUND'), 'ROUND'],
            [message('MATH_ROUND_OPERATOR_CEIL'), 'CEIL'],
            [message('MATH_ROUND_OPERATOR_FLOOR'), 'FLOOR'],
          ]),
          { type: 'input_shadow', name: 'NUM', field_type: 'math', default_text: '0' },
        ],
        'Number',
        { tooltip: message('MATH_ROUND_TOOLTIP') },
      ),
      toolbox: `<field name="OP">ROUND</field>${number_value('NUM', 3.1)}`,
      code: (block) => operate('mathRound', block, [block.value('NUM')]),
    },
    {
      type: 'logic_boolean',
      definition: expression(
        'LOGIC_HUE',
        '%1',
        [
          dropdown('BOOL', [
            [message('LOGIC_BOOLEAN_TRUE'), 'TRUE'],
            [message('LOGIC_BOOLEAN_FALSE'), 'FALSE'],
          ]),
        ],
        'Boolean',
        { tooltip: message('LOGIC_BOOLEAN_TOOLTIP') },
      ),
      toolbox: '',
    },
    {
      type: 'math_check_divisible',
      definition: expression(
        'LOGIC_HUE',
        'DIVISIBLE_BY',
        [valueInput('NUMBER_TO_CHECK', 'Number'), valueInput('DIVISOR', 'Number')],
        'Boolean',
      ),
      toolbox: number_value('NUMBER_TO_CHECK', 9) + number_value('DIVISOR', 3),
      code: ({ value }) =>
        callExpression('checkDivisibility', [
          value('NUMBER_TO_CHECK', 'ORDER_MODULUS'),
          value('DIVISOR', 'ORDER_MODULUS'),
        ]),
    },
    {
      type: 'math_calculate_expression',
      definition: expression('LOGIC_HUE', 'CALCULATE', [valueInput('INPUT', TEXTS)], 'Number'),
      toolbox: text_value('INPUT', '1+2'),
      code: ({ value }) =>
        callExpression('calculateMathExpression', [value('INPUT', 'ORDER_MEMBER')]),
    },
    {
      type: 'math_trig',
      definition: expression(
        'MATH_HUE',
        '%1 %2',
        [
          dropdown(
            'OP',
            [
              [message('MATH_TRIG_SIN'), 'SIN'],
              [message('MATH_TRIG_COS'), 'COS'],
              [message('MATH_TRIG_TAN'), 'TAN'],
              [message('MATH_TRIG_ASIN'), 'ASIN'],
              [message('MATH_TRIG_ACOS'), 'ACOS'],
              [message('MATH_TRIG_ATAN'), 'ATAN'],
            ],
            {
              optOnchange(operator) {
                const takesAngle = ANGLE_FUNCTIONS.includes(operator)
                const block = this.source_block
                if (!takesAngle) block?.remove_input('DEGREES', true)
                else if (block && !block.get_input('DEGREES')) {
                  block.append_dummy_input('DEGREES').append_field(messageText('MATH_DEGREES'))
                }
              },
            },
          ),
          valueInput('NUM', 'Number', { default_shadow: number_shadow(45) }),
        ],
        true,
        { message1: `${message('MATH_DEGREES')} %1`, args1: [dummyInput('DEGREES')] },
      ),
      toolbox: `<field name="OP">SIN</field>${number_value('NUM', 45)}`,
      code: (block) => operate('mathTrig', block, [block.value('NUM')]),
    },
    {
      type: 'math_modulo',
      toolbox: number_value('DIVIDEND', 64) + number_value('DIVISOR', 10),
      code: ({ value }) =>
        callExpression('remainderOperation', [
          value('DIVIDEND', 'ORDER_MODULUS'),
          value('DIVISOR', 'ORDER_MODULUS'),
        ]),
    },
    { type: 'logic_negate', toolbox: logic_value('BOOL') },
    {
      type: 'math_shadow_number',
      definition: expression('LOGIC_HUE', '%1', [valueInput('VALUE', ['Number'])], 'Number'),
      toolbox: number_value('VALUE', 0),
      code: ({ value }) => value('VALUE', 'ORDER_NONE'),
    },
    {
      type: 'text_shadow',
      definition: expression('LOGIC_HUE', '%1', [valueInput('VALUE', ['String'])], 'String'),
      toolbox: text_value('VALUE', 'Hello'),
      code: ({ value }) => value('VALUE', 'ORDER_NONE'),
    },
    {
      type: 'text_rich_text',
      definition: expression(
        'LOGIC_HUE',
        '%1',
        [{ type: 'field_input', name: 'TEXT', text: '' }],
        'String',
        { extensions: ['text_quotes', 'parent_tooltip_when_inline'] },
      ),
      code: ({ field }) => [quoteJson(field('TEXT')), 'ORDER_ATOMIC'],
    },
    {
      type: 'text_multiline',
      definition: expression(
        'TEXT_HUE',
        '%1',
        [{ type: 'field_multiline_input', name: 'TEXT', text: '', max_width: 310 }],
        'String',
        { extensions: ['text_quotes', 'parent_tooltip_when_inline'] },
      ),
      code: ({ field }) => [quoteJson(field('TEXT')), 'ORDER_ATOMIC'],
    },
    {
      type: 'text_join',
      toolbox: `<mutation items="2"></mutation>${text_value('ADD0', 'ab')}${text_value('ADD1', 'c')}`,
      code({ id, json, value }) {
        const texts = Object.keys(json.connections[id] ?? {}).map(
          (_, index) => value(`ADD${index}`, 'ORDER_COMMA') || "''",
        )
        return callExpression('concatStrings', texts)
      },
    },
    {
      type: 'text_get_length',
      definition: expression('LOGIC_HUE', 'TEXT_LENGTH', [valueInput('VALUE', TEXTS)], 'Number'),
      toolbox: text_value('VALUE', 'abc'),
      code: ({ value }) => callExpression('getStringLength', [value('VALUE')]),
    },
    {
      type: 'text_slice',
      definition: expression(
        'LOGIC_HUE',
        'TEXT_SLICE',
        [valueInput('STRING', ['String', 'Boolean', 'Number']), valueInput('NUM0', ['Number'])],
        'String',
        {
          message1: `${message('OPERATORS_TEXT_SELECT_CHANGEABLE_END')} %1`,
          args1: [dummyInput('TITLE_TAIL')],
          mutator: 'TEXT_SLICE_MUTATOR',
        },
      ),
      toolbox: `<mutation items="1"></mutation>${text_value('STRING', 'abc')}${number_value('NUM0', 1, '1,,1')}`,
      code({ value }) {
        const text = value('STRING', 'ORDER_MEMBER')
        const [from, to] = [value('NUM0', 'ORDER_COMMA'), value('NUM1', 'ORDER_COMMA')]
        return callExpression('extractString', to ? [text, from, to] : [text, from])
      },
    },
    {
      type: 'text_check_contain',
      definition: expression(
        'LOGIC_HUE',
        'TEXT_CONTAIN',
        [valueInput('TEXT1', TEXTS), valueInput('TEXT2', TEXTS)],
        'Boolean',
      ),
      toolbox: text_value('TEXT1', 'abc') + text_value('TEXT2', 'abc'),
      code: ({ value }) =>
        callExpression('checkStringContain', [value('TEXT1'), value('TEXT2', 'ORDER_COMMA')]),
    },
    {
      type: 'text_split_text',
      definition: expression(
        'LOGIC_HUE',
        'TEXT_SPLIT',
        [valueInput('STR_TO_SPLIT', TEXTS), valueInput('SPLIT_STR', TEXTS)],
        'Array',
      ),
      toolbox: text_value('STR_TO_SPLIT', '1,2,3,4') + text_value('SPLIT_STR', ','),
      code: ({ value }) =>
        callExpression('splitString', [
          value('STR_TO_SPLIT') || "''",
          value('SPLIT_STR', 'ORDER_COMMA'),
        ]),
    },
    {
      type: 'text_convert_type',
      definition: expression(
        'LOGIC_HUE',
        'CONVERT_TYPE',
        [
          valueInput('ORIGINAL_VALUE', ['String', 'Number', 'Array', 'Boolean', 'Object']),
          dropdown('TYPE', [
            [message('NUMBER_TYPE'), 'number'],
            [message('STRING_TYPE'), 'string'],
            [message('BOOLEAN_TYPE'), 'boolean'],
          ]),
        ],
        ['String', 'Number', 'Boolean'],
      ),
      toolbox: text_value('ORIGINAL_VALUE', '123'),
      code({ field, value }) {
        const original = value('ORIGINAL_VALUE')
        return original && callExpression('convertValueType', [original, quoteJson(field('TYPE'))])
      },
    },
  ],
  registerTextSliceMutator,
)

/** The player gets the chosen operator as a text before the values. */
const operate = (operation: OperationName, { field }: BlockCode, values: string[]) =>
  callExpression(operation, [quoteJson(field('OP')), ...values])
