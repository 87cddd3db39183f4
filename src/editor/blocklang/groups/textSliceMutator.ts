import {
  appendMutationInput,
  type BlockSvg,
  create_xml_element,
  number_shadow,
  removeMutationInput,
  Tamber,
  withoutEvents,
} from '#blocks/tamber.ts'

import { message } from '../registry/definitions.ts'

const BUTTON = 'MUTATE_BUTTON'
const END = 'NUM1'

/** The one button takes turns: "+" asks for a second position, "−" for one character again. */
export function registerTextSliceMutator(): void {
  Tamber.extensions.register_mutator(
    'TEXT_SLICE_MUTATOR',
    {
      mutationToDom() {
        return create_xml_element('mutation', { items: this.get_input(END) ? '2' : '1' })
      },
      domToMutation(mutation?: Element) {
        withoutEvents(() => {
          if (mutation?.getAttribute('items') === '2') this.addMutation?.(undefined)
          else this.removeMutation?.(undefined)
        })
      },
      addMutation(position: unknown) {
        const createInput = () => {
          this.append_dummy_input('CONTENT_TO', 'TITLE_TAIL').append_field(
            message('OPERATORS_TEXT_SELECT_CHANGEABLE_TO'),
          )
          setButton(this, false)
          return this.append_value_input(END, 'TITLE_TAIL')
        }
        const text = position as string | undefined
        appendMutationInput(this, END, createInput, number_shadow(2, '1,,1'), text)
      },
      removeMutation() {
        removeMutationInput(this, END, 'NUM', () => {
          this.remove_input('CONTENT_TO')
          this.remove_input(END)
          setButton(this, true)
        })
      },
    },
    function () {
      this.append_dummy_input(BUTTON)
      setButton(this, true)
    },
  )
}

function setButton(block: BlockSvg, isAdd: boolean): void {
  const row = block.get_input(BUTTON)
  row?.remove_field(BUTTON)
  row?.append_field(isAdd ? block.mutation_add_factory() : block.mutation_remove_factory(), BUTTON)
}
