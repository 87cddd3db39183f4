import {
  appendMutationInput,
  type BlockDefinition,
  type BlockSvg,
  create_xml_element,
  type DropdownOption,
  number_shadow,
  removeMutationInput,
  Tamber,
  withoutEvents,
} from '#blocks/tamber.ts'

import { dropdown, dummyInput, message, valueInput } from '../../registry/definitions.ts'

const POSITION = 'ITEM_POS'
const INDEX_SHADOW_XML = number_shadow(1, '1,,1')

export const positionDropdown = (...more: DropdownOption[]) =>
  dropdown(POSITION, [[message('NTH'), 'nth'], [message('LAST_ITEM'), 'lastItem'], ...more], {
    optOnchange(position) {
      // Undo brings the number back by itself, with its old value.
      if (this.source_block && !Tamber.events.is_undoing()) {
        showNumber(this.source_block, position === 'nth')
      }
    },
  })

/** Below the row that ends with the drop-down: the number of the item, and the word behind it. */
export const positionRows: Omit<BlockDefinition, 'type'> = {
  message1: '%1',
  args1: [valueInput('INDEX', ['Number'])],
  message2: `${message('ARRAY_ITEM')} %1`,
  args2: [dummyInput('ITEM')],
  mutator: 'ARRAY_ITEM_MUTATOR',
}

/** The number is there only while the drop-down says "nth". */
export function registerPositionMutator(): void {
  Tamber.extensions.register_mutator('ARRAY_ITEM_MUTATOR', {
    mutationToDom() {
      return create_xml_element('mutation', { pos: this.get_field_value(POSITION) ?? '' })
    },
    domToMutation(mutation?: Element) {
      // A mutation that others have saved may tell an old position. Only undo needs it: the drop-down is quiet then.
      const saved = Tamber.events.is_undoing() && mutation?.getAttribute('pos')
      const position = saved || this.get_field_value(POSITION)
      withoutEvents(() => showNumber(this, position === 'nth'))
    },
    addMutation(number: unknown) {
      const createInput = () => {
        const input = this.append_value_input('INDEX', 2).set_check('Number')
        this.append_dummy_input('ITEM', 3).append_field(message('ARRAY_ITEM'))
        return input
      }
      const text = number as string | undefined
      appendMutationInput(this, 'INDEX', createInput, INDEX_SHADOW_XML, text)
    },
    removeMutation() {
      removeMutationInput(this, 'INDEX', 'NUM', () => {
        this.remove_input('INDEX')
        this.remove_input('ITEM')
      })
    },
  })
}

function showNumber(block: BlockSvg, isShown: boolean): void {
  if (isShown) block.addMutation?.(undefined)
  else block.removeMutation?.(undefined)
}
