import { expect, test } from 'vitest'

import { type BlockSvg, Tamber } from '#blocks/tamber.ts'
import { getBlockXMLRecord } from '#editor/blocklang/blockLanguage.ts'
import { registerBlockLanguage } from '#editor/registerBlockLanguage.ts'

import { makeDice, seeds } from '../../dice.ts'

registerBlockLanguage()
const workspace = Tamber.inject(document.body)
const toolbox = getBlockXMLRecord()

const TYPES = [
  'array_remove_item',
  'lists_replace',
  'array_get_item',
  'object_create',
  'text_slice',
  'text_join',
  'math_trig',
  'console_log',
]

function make(type: string): BlockSvg {
  const xml = `<xml xmlns="http://www.w3.org/1999/xhtml">${toolbox[type]}</xml>`
  return Tamber.xml.dom_to_block(Tamber.utils.string_to_dom(xml)!.firstElementChild!, workspace)
}

/** What each block holds. Shadow blocks may come back with other ids, but never with other contents. */
function look(): object {
  const { blocks, connections } = Tamber.json.workspace_to_json(workspace)
  const shown = Object.values(blocks)
    .filter(({ is_shadow }) => !is_shadow)
    .map(({ id, type, fields, mutation, shadows }) => {
      const held = Object.entries(connections[id]!).map(([child, link]) => {
        const { is_shadow, fields: contents } = blocks[child]!
        return [link.type === 'input' && link.input_name, is_shadow ? contents : child]
      })
      return [id, { type, fields, mutation, inputs: Object.keys(shadows), held }] as const
    })
  return Object.fromEntries(shown)
}

test.each(seeds(10))(
  'whatever shape blocks take, undo brings back the one before: seed %d',
  (seed) => {
    workspace.clear(false)
    workspace.undo_stack_.length = 0
    const roll = makeDice(seed)
    const pickFrom = <T>(items: T[]): T | undefined => items[roll(items.length)]
    const pick = () => pickFrom(workspace.get_all_blocks().filter((block) => !block.is_shadow()))
    const press = () => {
      const fields = pick()?.inputList.flatMap(({ fieldRow }) => fieldRow) ?? []
      const buttons = fields.filter(({ field_type }) => field_type === 'FieldMutation')
      ;(pickFrom(buttons) as { press(): void } | undefined)?.press()
    }
    const actions: (() => void)[] = [
      () => void make(pickFrom(TYPES)!),
      press,
      press,
      () => {
        const block = pick()
        for (const name of ['ITEM_POS', 'OP']) {
          const field = block?.get_field(name)
          const options = (
            field as { get_options?(): [string, string][] } | undefined
          )?.get_options?.()
          if (options) field!.set_value(pickFrom(options)![1])
        }
      },
      () => {
        const [child, parent] = [pick(), pick()]
        const place = pickFrom(parent?.inputList.filter(({ connection }) => connection) ?? [])
        if (child?.output_connection) place?.connection?.connect(child.output_connection, true)
      },
      () => {
        const numbers = workspace.get_all_blocks().filter((block) => block.get_field('NUM'))
        pickFrom(numbers)?.set_field_value(String(roll(9) + 1), 'NUM')
      },
      () => roll(3) === 0 && pick()?.dispose(true),
    ]
    const looks = [look()]
    for (let step = 0; step < 60; step++) {
      const count = workspace.undo_stack_.length
      Tamber.events.set_group(true)
      pickFrom(actions)!()
      Tamber.events.set_group(false)
      if (workspace.undo_stack_.length > count) looks.push(look())
    }
    for (let step = looks.length - 2; step >= 0; step--) {
      workspace.undo(false)
      expect(look(), `undone to ${step}`).toEqual(looks[step])
    }
    for (let step = 1; step < looks.length; step++) {
      workspace.undo(true)
      expect(look(), `redone to ${step}`).toEqual(looks[step])
    }
  },
)
