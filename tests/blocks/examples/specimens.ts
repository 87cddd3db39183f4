// What the page of blocks shows, row by row. Empty inputs get the shadow blocks of their types.

const value = (name: string, block: string) => `<value name="${name}">${block}</value>`
const body = (name: string, block: string) => `<statement name="${name}">${block}</statement>`
const next = (block: string) => `<next>${block}</next>`
const block = (type: string, content = '', attributes = '') =>
  `<block type="${type}" ${attributes}>${content}</block>`
const number = (text: string) =>
  `<shadow type="math_number"><field name="NUM">${text}</field></shadow>`
const empty = '<empty type="logic_empty"></empty>'

const field = (name: string, text: string) => `<field name="${name}">${text}</field>`
const parameter = (name: string) => block('procedures_2_parameter', field('param_name', name))
const call = (type: string) =>
  block(
    type,
    `<mutation name="画圆"><procedures_2_parameter_shadow name="半径" value="0"></procedures_2_parameter_shadow><procedures_2_parameter_shadow name="次数" value="5"></procedures_2_parameter_shadow></mutation>${field('NAME', '画圆')}`,
  )

const sum = block('add')
const nested = block('add', value('A', sum))
const loop = block('repeat', body('DO', block('wait')) + next(block('print')))
const choice = (rest = '') => value('IF0', empty) + rest
const else_if = value('IF1', empty)

let groups = 0
const group = (name: string) => `block_group_name="${name}" block_group_id="group${++groups}"`

export const specimens = {
  hats: [
    block('start_on_click', next(block('print', next(block('wait'))))),
    block('on_tap', body('DO', block('print', value('TEXT', block('touched_at'))))),
    block('start_on_click'),
  ],
  statements: [
    block('wait'),
    block('print'),
    block('print_lines'),
    block('set_variable', value('VALUE', nested)),
    block('choose'),
    block('paint'),
    block('terminate'),
  ],
  bodies: [
    loop,
    block('repeat'),
    block('controls_if', choice()),
    block('controls_if', `<mutation else="1"></mutation>${choice(body('ELSE', loop))}`),
    block('controls_if', `<mutation elseif="1" else="1"></mutation>${choice(else_if)}`),
  ],
  values: [
    sum,
    block('add', value('A', nested) + value('B', sum)),
    block('equals'),
    block('both', value('A', block('equals', value('A', sum)))),
    block('logic_negate', value('BOOL', block('both'))),
    block('math_modulo', value('DIVIDEND', number('64')) + value('DIVISOR', number('10'))),
    block('text_join'),
    block('variable'),
    block('touched_at'),
    block('color_picker'),
  ],
  functions: [
    block(
      'procedures_2_defnoreturn',
      '<mutation><arg name="PARAMS0"></arg><arg name="PARAMS1"></arg></mutation>' +
        field('NAME', '画圆') +
        value('PARAMS0', block('procedures_2_stable_parameter', field('param_name', '半径'))) +
        value(
          'PARAMS1',
          block(
            'procedures_2_stable_parameter',
            field('param_name', '次数') + field('param_default_value', '=5'),
          ),
        ) +
        body('STACK', block('procedures_2_return_value', value('VALUE', parameter('半径')))),
    ),
    block('procedures_2_defnoreturn'),
    call('procedures_2_callnoreturn'),
    block('print', value('TEXT', call('procedures_2_callreturn'))),
    block('procedures_2_return_value'),
    block('procedures_2_return_value', '<mutation items="0"></mutation>'),
  ],
  fields: [block('all_fields'), block('send'), block('send', value('TO', nested))],
  groups: [
    block('start_on_click', next(loop), group('开始')),
    block('repeat', body('DO', block('wait')) + next(block('print')), group('循环')),
    block('wait', '', group('等待一下')),
    block('add', value('A', block('math_modulo')) + value('B', sum), group('计算')),
    block('equals', value('A', sum), group('比较')),
    block('print', value('TEXT', block('add', '', group('和')))),
  ],
  states: [
    block('repeat', body('DO', block('wait')), 'collapsed="true"'),
    block('start_on_click', next(loop), 'collapsed="true"'),
    block('add', '', 'collapsed="true"'),
    block('start_on_click', next(loop), 'disabled="true"'),
    block('repeat', value('TIMES', sum) + body('DO', block('wait')), 'disabled="true"'),
    block('repeat', body('DO', block('wait')), 'id="selected"'),
    block('wait', '', 'visible="translucent"'),
    block('wait', '', 'editable="false"'),
  ],
}

/** Stacks of five blocks each, again and again, side by side. */
export function write_program(stacks: number, height: number): string {
  const unit = [
    block('repeat', body('DO', block('wait'))),
    block('print'),
    block('set_variable', value('VALUE', sum)),
  ]
  const stack = Array.from({ length: height }, () => unit)
    .flat()
    .reduceRight((below, each) => each.replace(/<\/block>$/, `${below && next(below)}</block>`), '')
  const columns = Array.from({ length: stacks }, (_, column) =>
    stack.replace('<block', `<block x="${32 + column * 380}" y="32"`),
  )
  return `<xml>${columns.join('')}</xml>`
}
