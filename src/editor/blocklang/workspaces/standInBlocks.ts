import { create_xml_element, type I, Tamber } from '#blocks/tamber.ts'

import { describeShape, findShape, readSavedShape, takeSavedShape } from '../registry/savedShape.ts'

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
      // Shadow blocks that fill an empty slot come without a record, and give a value.
      this.set_output(true)
    },
    take_record(record, json) {
      takeSavedShape(this, readSavedShape(record, json))
    },
    mutationToDom() {
      return create_xml_element('mutation', describeShape(this))
    },
    domToMutation(mutation) {
      const shape = findShape(mutation)
      if (shape) takeSavedShape(this, shape)
    },
  })
