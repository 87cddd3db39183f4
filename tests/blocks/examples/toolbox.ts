import type { ToolboxNodeConfig } from '#blocks/interaction/toolbox/nodeConfig.ts'
import { logic_value, number_value, Tamber } from '#blocks/tamber.ts'

const icon = (shape: string) => ({
  html: `<svg width="24" height="24" viewBox="0 0 24 24" fill="currentColor">${shape}</svg>`,
})
const colour = (key: string) => String(Tamber.theme.get_color(key)?.fill)

const block = (type: string, content: string) => `<block type="${type}">${content}</block>`
const label = (text: string) => `<label type="normal" text="${text}"></label>`
const LINE = '<label type="line"></label>'
const elements = (...parts: string[]) => {
  const texts = parts.map((part) =>
    part.startsWith('<') ? part : `<block type="${part}"></block>`,
  )
  return [...Tamber.xml.text_to_dom(`<xml>${texts.join('')}</xml>`)!.children]
}

/** Icons of hats stand out to the left and above. */
export const FLYOUT = { blocks: { head_block_offset: [16, 8] as [number, number] } }

/** Categories as an application offers them. */
export const make_toolbox = (): ToolboxNodeConfig[] => [
  {
    name: 'events',
    text: '事件',
    color: colour('EVENTS_HUE'),
    icon: icon(
      '<path d="M7 3.5v17a1 1 0 0 0 1.5.9l13-8.5a1 1 0 0 0 0-1.7l-13-8.5a1 1 0 0 0-1.5.8z"/>',
    ),
    blocks: elements('start_on_click', 'on_tap'),
  },
  {
    name: 'control',
    text: '控制',
    color: colour('CONTROL_HUE'),
    icon: icon('<path d="M12 5V1L6 7l6 6V9a5 5 0 1 1-5 5H3a9 9 0 1 0 9-9z"/>'),
    blocks: elements(
      label('循环'),
      'repeat',
      LINE,
      label('条件'),
      block('controls_if', logic_value('IF0')),
      label('等待'),
      'wait',
      'terminate',
    ),
  },
  {
    name: 'operators',
    text: '运算',
    color: colour('LOGIC_HUE'),
    icon: icon('<path d="M10 4h4v6h6v4h-6v6h-4v-6H4v-4h6z"/>'),
    blocks: elements(
      'add',
      block('math_modulo', number_value('DIVIDEND', 64) + number_value('DIVISOR', 10)),
      'equals',
      'both',
      block('logic_negate', logic_value('BOOL')),
      'text_join',
      'color_picker',
    ),
  },
  {
    name: 'variables',
    text: '变量',
    color: colour('VARIABLES_HUE'),
    icon: icon('<rect x="4" y="4" width="16" height="16" rx="5"/>'),
    blocks: elements(
      '<button type="normal" text="全部删除" callbackkey="CLEAR" vertical_padding="12"></button>',
      'variable',
      'set_variable',
      'choose',
    ),
  },
  {
    name: 'functions',
    text: '函数',
    color: colour('PROCEDURES_HUE'),
    icon: icon('<path d="M8 4h10v3h-4l-3 13H8l3-13H8z"/>'),
    blocks: 'FUNCTIONS',
  },
  {
    name: 'more',
    text: '更多',
    icon: icon('<path d="M5 8h14l-7 9z"/>'),
    selectable: false,
    children: [
      { name: 'pen', text: '画笔', color: colour('PEN_HUE'), blocks: elements('paint') },
      {
        name: 'output',
        text: '输出',
        color: colour('SENSING_HUE'),
        blocks: elements('print', 'print_lines'),
      },
    ],
  },
]
