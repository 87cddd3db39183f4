/*
 * Drags one block over a full workspace with made-up mouse events and counts the time that their
 * listeners take. `tell` sends an event and adds its time to `script`, while `showFrames` makes
 * one move a frame and counts lost frames. The bare side drags nothing: it counts lost frames at
 * rest and gives a fixed time.
 */
import { Tamber } from '#blocks/tamber.ts'

import '../../tests/blocks/examples/blocks.ts'
import { write_program } from '../../tests/blocks/examples/specimens.ts'
import type { Comparison } from '../comparison.ts'

const MOVES = 60
const FRAME_MS = 1000 / 60
/** Lost ones while dragging, and on the same busy machine while the page rests. */
const lost = { dragging: 0, resting: 0 }

let dragged: Awaited<ReturnType<typeof openProgram>> | undefined

/** 500 blocks, and one that lies beside them. */
async function openProgram() {
  const div = document.createElement('div')
  div.style.cssText = 'position: absolute; inset: 0'
  document.body.append(div)
  const workspace = Tamber.inject(div, { notch: true, scrollbars: true })
  Tamber.xml.dom_to_workspace(Tamber.xml.text_to_dom(write_program(5, 20))!, workspace)
  const block = workspace.new_block('wait')
  block.respawn_all_shadows()
  block.draw_stack()
  block.move_by([260, 10])
  // The block's first picture takes several frames, and is no part of the drag.
  await new Promise((resolve) => setTimeout(resolve, 500))
  return block
}

/** Gives how many frames were lost. */
async function showFrames(draw: (frame: number) => void): Promise<number> {
  const start = await new Promise<number>(requestAnimationFrame)
  let now = start
  for (let frame = 1; frame <= MOVES; frame++) {
    draw(frame)
    now = await new Promise<number>(requestAnimationFrame)
  }
  // If the 60 moves take 1100 ms, that is room for 66 frames, so 6 were lost.
  return Math.round((now - start) / FRAME_MS) - MOVES
}

export const dragging: Comparison = {
  what: `dragging a block across 500 others in ${MOVES} moves`,
  against: '2 ms of script for each move',
  wanted: 1,
  ours: async () => {
    dragged ??= await openProgram()
    const { left, top } = dragged.svg_path.getBoundingClientRect()
    let script = 0
    const tell = (type: string, way: number, target: Element = document.body) => {
      // `way` runs from 0, just inside the block's corner, to 1, which is 250 pixels left and 500
      // down.
      const [clientX, clientY] = [left + 2 - way * 250, top + 2 + way * 500]
      const start = performance.now()
      target.dispatchEvent(new MouseEvent(type, { bubbles: true, buttons: 1, clientX, clientY }))
      // `dispatchEvent` returns after the listeners have run, so the difference covers them.
      script += performance.now() - start
    }
    tell('mousedown', 0, dragged.svg_path)
    // Drops the time of the press: only the moves count.
    script = 0
    lost.dragging += await showFrames((move) => tell('mousemove', move / MOVES))
    // Taken before the block goes back, because the next two events add to `script` as well.
    const total = script
    // Returns to the starting point, so that the next run drags over the same way.
    tell('mousemove', 0)
    tell('mouseup', 0)
    return total
  },
  bare: async () => {
    lost.resting += await showFrames(() => {})
    return 2 * MOVES
  },
  remark: () => `${lost.dragging} frames lost, ${lost.resting} while nothing moved`,
}
