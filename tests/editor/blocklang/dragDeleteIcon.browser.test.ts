import { expect, test } from 'vitest'

import { startBlockEditor } from '#editor/startBlockEditor.ts'

import { gripOf, makeMouse, pull } from '../../blocks/hand.ts'

test.each([1, 250])(
  'a sign beside the block says that letting go deletes it, in a program of %d',
  async (count) => {
    document.body.innerHTML = '<main style="height: 600px"></main>'
    const workspace = startBlockEditor(document.querySelector('main')!)
    const blocks = Array.from({ length: count }, (_, index) => {
      const block = workspace.new_block('sleep')
      block.draw_stack()
      block.move_by([140, 20 * index])
      return block
    })
    const sign = () => document.querySelector<SVGElement>('.tamberDeleteIcon')
    const mouse = makeMouse()
    const [x, y] = gripOf(blocks[0]!)
    await pull(mouse, [x, y], [-x + 20, 60])
    await expect.poll(() => sign()?.checkVisibility()).toBe(true)
    const distance = () => {
      const block = blocks[0]!.svg_path.getBoundingClientRect()
      const { left, top } = sign()!.getBoundingClientRect()
      return Math.hypot(left - block.left, top - block.top)
    }
    await mouse.move([30, y + 160])
    await expect.poll(distance).toBeLessThan(30)
    await mouse.move([300, 300])
    await expect.poll(sign).toBeNull()
    await mouse.move([20, 300])
    await mouse.release()
    await expect.poll(sign).toBeNull()
    expect(workspace.get_top_blocks().length).toBe(count - 1)
  },
)
