/*
 * Times loading 500 blocks from JSON into a workspace against appending their picture as plain
 * SVG. `prepare` does its work once, outside both clocks: it fills a workspace from XML, then
 * takes from it the JSON for one side and the picture for the other. Each timed part ends by
 * asking for a rectangle, which makes the browser do the layout within the measured time.
 */
import { Tamber, withoutEvents } from '#blocks/tamber.ts'

import '../../tests/blocks/examples/blocks.ts'
import { write_program } from '../../tests/blocks/examples/specimens.ts'
import { timed, type Comparison } from '../comparison.ts'
import { describe, draw, type Drawn } from '../pictures.ts'

const make_page = () => {
  const div = document.createElement('div')
  div.style.cssText = 'position: absolute; inset: 0'
  document.body.append(div)
  return div
}

const workspace = () => Tamber.inject(make_page(), { notch: true, scrollbars: true })
type Workspace = ReturnType<typeof workspace>

let ready: { ours: Workspace; bare: Element; program: string; picture: Drawn[] } | undefined

function prepare() {
  if (ready) return ready
  const ours = workspace()
  const xml = Tamber.xml.text_to_dom(write_program(5, 20))!
  Tamber.xml.dom_to_workspace(xml, ours)
  const program = JSON.stringify(Tamber.json.workspace_to_json(ours))
  const canvas = ours.get_canvas()!
  // Has to be taken while the blocks stand in the canvas, since `ours` clears it before each run.
  const picture = Array.from(canvas.children, describe)
  // The style sheet finds it as it finds ours.
  const frame = ours.get_injection_div()!.cloneNode() as Element
  const svg = ours.get_parent_svg().cloneNode() as Element
  // Without an argument `cloneNode` copies the attributes but no children, so the second canvas
  // starts empty.
  const bare = canvas.cloneNode() as Element
  svg.append(bare)
  frame.append(svg)
  make_page().append(frame)
  ready = { ours, bare, program, picture }
  return ready
}

export const blocks: Comparison = {
  what: 'opening 500 blocks in 5 stacks from JSON',
  against: 'the same picture drawn by hand in SVG',
  wanted: 2.5,
  ours: () => {
    const { ours, program } = prepare()
    // Stands before `timed`, so that removing the old blocks isn't counted.
    withoutEvents(() => ours.clear())
    return timed(() => {
      Tamber.json.json_to_workspace(JSON.parse(program), ours)
      ours.get_canvas()!.getBoundingClientRect()
    })
  },
  bare: () => {
    const { bare, picture } = prepare()
    bare.textContent = ''
    return timed(() => {
      for (const stack of picture) bare.append(draw(stack))
      bare.getBoundingClientRect()
    })
  },
}
