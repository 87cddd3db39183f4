import { afterEach, expect, test, vi } from 'vitest'

import type { BlockSvg } from '#blocks/blocks/block/blockSvg.ts'
import { Extensions } from '#blocks/core/extensions.ts'
import '#blocks/tamber.ts'

afterEach(() => vi.restoreAllMocks())

/** As much of a block as extensions see here. */
const makeBlock = (members: object = {}) =>
  ({
    type: 'turn',
    mixin(added: object) {
      Object.assign(this, added)
    },
    to_dev_string: () => '"turn" block',
    ...members,
  }) as unknown as BlockSvg

const mutator = { mutationToDom: () => undefined, domToMutation: () => {} }

test('only mutators bring the members that read and write a mutation, and only once', () => {
  const extensions = new Extensions()
  extensions.register('smuggler', function () {
    Object.assign(this, mutator)
  })
  expect(() => extensions.apply('smuggler', makeBlock())).toThrow('mutation properties changed')
  expect(() => extensions.register_mixin('mixin', mutator)).toThrow('mutator property: domTo')
  const inherited = Object.create(mutator) as typeof mutator
  expect(() => extensions.register_mutator('heir', inherited)).toThrow('missing required property')

  extensions.register_mutator('items', mutator, function () {
    this.id = 'told'
  })
  const block = makeBlock()
  extensions.apply_mutator('items', block)
  expect(block).toMatchObject({ ...mutator, id: 'told' })
  expect(() => extensions.apply_mutator('items', block)).toThrow(
    'mutation property domToMutation already existed on block "turn" block',
  )
})

test('a taken name keeps the old extension, but takes the new mutator', () => {
  const extensions = new Extensions()
  const error = vi.spyOn(console, 'error').mockReturnValue()
  const block = makeBlock()
  for (const id of ['old', 'new']) {
    extensions.register('name', function () {
      this.id = id
    })
    extensions.register_mutator('name', { ...mutator, saved: id })
  }
  extensions.apply('name', block)
  extensions.apply_mutator('name', block)
  expect(block).toMatchObject({ id: 'old', saved: 'new' })
  expect(error.mock.calls).toEqual([
    ['Error when registering extension "name": extension existed.'],
  ])
})

test('the tooltip follows the drop-down, whose options are checked once for each type', () => {
  const extensions = new Extensions()
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const tooltips = { LEFT: 'To the left, by %{TMB_MATH_POWER_SYMBOL}', HERE: '' }
  extensions.register('tips', extensions.build_tooltip_for_dropdown('WAY', tooltips))
  let value = 'LEFT'
  let tooltip = () => 'none'
  const options = [
    ['l', 'LEFT'],
    ['h', 'HERE'],
    ['r', 'RIGHT'],
  ]
  for (let count = 0; count < 10; count++) {
    const block = makeBlock({
      get_field: () => ({ is_dynamic: () => false, get_options: () => options }),
      get_field_value: () => value,
      set_tooltip: (made: typeof tooltip) => (tooltip = made),
    })
    extensions.apply('tips', block)
  }
  expect(tooltip()).toBe('To the left, by ^')
  value = 'HERE'
  expect(tooltip()).toBe('')
  value = 'constructor'
  expect(tooltip()).toBe('')
  expect(warn.mock.calls).toEqual([
    ['No tooltip mapping for value RIGHT of field WAY of block type turn'],
  ])
})
