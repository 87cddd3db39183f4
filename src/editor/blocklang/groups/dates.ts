import { callExpression, quoteJson } from '../program/callTexts.ts'
import type { OperationName } from '../program/operationNames.ts'
import { blockGroup } from '../registry/blockGroup.ts'
import { dropdown, expression, message, messageText, valueInput } from '../registry/definitions.ts'

const PARTS = [
  ['DATE_CURRENT_TIME', 'time', 'getCurrentFormatDateTime'],
  ['DATE_CURRENT_YEAR', 'year', 'getCurrentYear'],
  ['DATE_CURRENT_MONTH', 'month', 'getCurrentMonth'],
  ['DATE_CURRENT_DATE', 'date', 'getCurrentDate'],
  ['DATE_CURRENT_DAY_NAME', 'dayName', 'getCurrentDayName'],
  ['DATE_CURRENT_DAY_NUM', 'day', 'getCurrentDay'],
  ['DATE_CURRENT_HOUR', 'hour', 'getCurrentHour'],
  ['DATE_CURRENT_MINUTE', 'minute', 'getCurrentMinute'],
  ['DATE_CURRENT_SECOND', 'second', 'getCurrentSecond'],
] as const

const operations = new Map<string, OperationName>(PARTS.map(([, part, name]) => [part, name]))

const dateInputs = [valueInput('DATE_A', 'String'), valueInput('DATE_B', 'String')]
const twoDates = ['DATE_A', 'DATE_B']
  .map((name) => `<value name="${name}"><shadow type="date_get_current_date"></shadow></value>`)
  .join('')

/** The date and the time: now, compared, and from one to another. */
export const dateBlocks = blockGroup([
  {
    type: 'date_get_current_date',
    definition: expression(
      'BLUE_6',
      'DATE_GET_CURRENT_DATE',
      // A fixed list would lose the word that all options begin with.
      [dropdown('DATE_TYPE', () => PARTS.map(([text, part]) => [messageText(text), part]))],
      ['Number', 'String'],
      { tooltip: message('DATE_GET_CURRENT_DATE_TOOLTIP') },
    ),
    toolbox: '',
    code({ field }) {
      const operation = operations.get(field('DATE_TYPE'))
      return operation ? callExpression(operation) : ''
    },
  },
  {
    type: 'date_check_date_is_equal',
    definition: expression('BLUE_6', 'DATE_CHECK_DATE_IS_EQUAL', dateInputs, 'Boolean'),
    toolbox: twoDates,
    code({ value }) {
      const dates = [value('DATE_A'), value('DATE_B')]
      return dates.every(Boolean) ? callExpression('checkDateIsEqual', dates) : ''
    },
  },
  {
    type: 'date_get_date_minus_operation',
    definition: expression(
      'BLUE_6',
      'DATE_GET_DATE_MINUS_OPERATION',
      [
        ...dateInputs,
        dropdown('OPERATION_TYPE', [
          [message('DAYS'), 'days'],
          [message('YEAR'), 'year'],
          [message('MONTH'), 'month'],
          [message('HOUR'), 'hour'],
          [message('MINUTE'), 'minute'],
          [message('SECOND'), 'second'],
        ]),
      ],
      'Number',
    ),
    toolbox: twoDates,
    code({ field, value }) {
      const dates = [value('DATE_A'), value('DATE_B')]
      const unit = field('OPERATION_TYPE')
      return unit && dates.every(Boolean)
        ? callExpression('getDateOperation', [...dates, quoteJson(unit)])
        : ''
    },
  },
])
