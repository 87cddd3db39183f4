/*
 * Draws the user's eye to one block on the page by scrolling to it and giving its SVG path a glow
 * and a pulsing fill. The running animation is remembered only in the DOM: starting puts fixed ids
 * on the path and on its animate element, and stopping finds both by these ids. The glow shows
 * only if the filter markup exported here is in the page's SVG.
 */
import { darkenColor } from '#base/colours.ts'
import { delay } from '#base/timing.ts'
import { type BlockSvg, TU } from '#blocks/tamber.ts'

import { getBlockById } from './blockQueries.ts'
import { emitWorkspaceEvent } from './workspaceEvents.ts'

const PATH_ID = '@_BLOCK_SVG_PATH_ID_@'
const ANIMATION_ID = '@_ANIMATION_SVG_ID_@'
const FILTER_ID = 'tamberFocusedShadowFilter'

/** The glow, for the definitions of the workspace's SVG. */
export const WARNING_FILTER = `
  <filter id="${FILTER_ID}" height="180%" width="160%" y="-40%" x="-30%">
    <feGaussianBlur in="SourceGraphic" stdDeviation="1"/>
    <feComponentTransfer result="outColor">
      <feFuncA type="table" tableValues="0 1 1 1 1 1 1 1 1 1 1 1 1 1 1 1 1"/>
    </feComponentTransfer>
    <feGaussianBlur in="outColor" stdDeviation="4" result="outShadow"/>
    <feComposite in="SourceGraphic" in2="outShadow" operator="over"/>
  </filter>`

/** Leads the user to a block: scrolls to it, and lets it blink until somebody stops that. */
export async function playWarningAnimation(blockId: string): Promise<void> {
  // With false the former block stops blinking without an event, as one warning merely gives way
  // to the next.
  stopWarningAnimation(false)
  const block = getBlockById(blockId)
  if (!block) return
  await scrollTo(block)
  const path = block.svg_path
  const fill = path.getAttribute('fill')
  // Scrolling takes a while, and the block may have left the page meanwhile.
  if (!path.isConnected || !fill) return
  // A disabled block is filled with a pattern, and a url() can't be darkened like a colour.
  const colour = fill.includes('url(#tamberDisabledPattern') ? '#686d76' : fill
  path.id = PATH_ID
  path.setAttribute('filter', `url(#${FILTER_ID})`)
  TU.dom.create_svg_element(
    'animate',
    {
      id: ANIMATION_ID,
      attributeName: 'fill',
      values: [0, 0.2, 0].map((part) => darkenColor(colour, part)).join(';'),
      dur: '1s',
      repeatCount: 'indefinite',
      calcMode: 'spline',
      keyTimes: '0;0.5;1',
      keySplines: '0.25,0.1,0.25,1;0.25,0.1,0.25,1',
    },
    path,
  )
}

export function stopWarningAnimation(notify = true): void {
  const path = document.getElementById(PATH_ID)
  path?.removeAttribute('filter')
  path?.removeAttribute('id')
  document.getElementById(ANIMATION_ID)?.remove()
  if (notify) emitWorkspaceEvent('STOP_WARNING_ANIMATION', undefined)
}

const SCROLL_STEPS = 10
const STEP_MS = 5

/** To the upper left of the view: what the block holds shows, too. */
async function scrollTo(block: BlockSvg): Promise<void> {
  const { workspace } = block
  const scrollbar = workspace?.get_scrollbar()
  if (!workspace || !scrollbar) return
  const [x, y] = block.get_relative_to_surface_xy()
  const { viewLeft, viewTop, viewWidth, viewHeight } = workspace.get_metrics()
  // At scale 1, with x 500, viewLeft 100 and viewWidth 1000, the way is 500 - 150 - 100 = 250. The
  // view then starts at 350, so the block lies 150 pixels, or 15%, from its left edge.
  const wayX = x * workspace.scale - viewWidth * 0.15 - viewLeft
  const wayY = y * workspace.scale - viewHeight * 0.35 - viewTop
  for (let step = 1; step <= SCROLL_STEPS; step++) {
    const part = step / SCROLL_STEPS
    // Each step counts from the starting position, so no rounding adds up, and the last one, with
    // part 1, goes the whole way.
    scrollbar.set_block_offset_by_view(-viewLeft - wayX * part, -viewTop - wayY * part)
    await delay(STEP_MS)
  }
}
