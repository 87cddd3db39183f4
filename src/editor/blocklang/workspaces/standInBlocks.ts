import { type BlockSvg, create_xml_element, type I, InputType, Tamber } from '#blocks/tamber.ts'

/**
 * Works of another time may have blocks whose types nobody knows. A grey block with the type's name
 * stands for each: it can be deleted, and is saved as it came.
 */
export function defineStandInBlocks({ blocks }: I.WorkspaceJson): void {
  for (const { type, shadows } of Object.values(blocks)) {
    const types = [type]
    for (const xml of Object.values(shadows)) {
      for (const [, shadowType] of xml.matchAll(/<shadow[^>]* type="([^"]+)"/g)) {
        types.push(shadowType!)
      }
    }
    for (const each of types) if (!Tamber.Blocks[each]) defineStandInBlock(each)
  }
}

const defineStandInBlock = (type: string): void =>
  Tamber.define_block_with_object(type, {
    init() {
      this.append_dummy_input().append_field(type)
      this.set_colour('#abafb6')
      this.set_inputs_inline(true)
      // What fills an empty slot comes without a record.
      this.set_output(true)
    },
    take_record(record, { connections }) {
      const outer = connections[record.parent_id ?? '']?.[record.id]
      const isValue = outer?.type === 'input' && outer.input_type === 'value'
      const inputs = Object.values(connections[record.id] ?? {}).flatMap((link) =>
        link.type === 'input'
          ? {
              type: link.input_type === 'value' ? InputType.VALUE : InputType.STATEMENT,
              name: link.input_name,
            }
          : [],
      )
      takeShape(this, { ...record, is_output: record.is_output === true || isValue }, inputs)
    },
    // Undo and pasting bring the block back by these two.
    mutationToDom() {
      const inputs = this.inputList.filter(({ connection }) => connection)
      return create_xml_element('mutation', {
        record: JSON.stringify(this.saved_record ?? null),
        inputs: JSON.stringify(inputs.map(({ type, name }) => ({ type, name }))),
      })
    },
    domToMutation(mutation) {
      const record: I.BlockJson | null = JSON.parse(mutation?.getAttribute('record') ?? 'null')
      if (record) takeShape(this, record, JSON.parse(mutation?.getAttribute('inputs') ?? '[]'))
    },
  })

function takeShape(
  block: BlockSvg,
  record: I.BlockJson,
  inputs: readonly { type: InputType; name: string }[],
): void {
  block.saved_record = record
  if (!record.is_output) {
    block.set_output(false)
    block.set_previous_statement(true)
    block.set_next_statement(true)
  }
  for (const { type, name } of inputs) block.append_input(type, name)
}
