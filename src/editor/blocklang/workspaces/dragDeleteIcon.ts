import type { BaseEvent, BlockSvg, CommentElement, DragAreaChangeEvent } from '#blocks/tamber.ts'
import { TU } from '#blocks/tamber.ts'

type Dragged = DragAreaChangeEvent['block']
type Place = [x: number, y: number]

/** Hangs on the upper left of a dragged block or comment that would be deleted if one let go. */
class BlockDragDeleteIcon {
  readonly #group = TU.dom.create_svg_element('g', { class: 'tamberDeleteIcon' })
  #stopFollowing: (() => void) | undefined

  constructor() {
    const size = { class: 'icon', width: 24, height: 24 }
    const icon = TU.dom.create_svg_element('svg', size, this.#group)
    TU.dom.create_svg_element('use', { 'xlink:href': '#icon-block-drag-delete' }, icon)
  }
  create(element: Dragged): void {
    const surface = element.workspace?.get_block_drag_surface()
    if (!surface) return
    this.remove()
    if (!surface.get_current_block()) this.#follow(element, surface.SVG_)
    this.#place(getCorner(element))
    surface.get_group().append(this.#group)
  }
  remove(): void {
    this.#stopFollowing?.()
    this.#group.remove()
  }
  #place([x, y]: Place): void {
    this.#group.setAttribute('transform', `translate(${x - 12}, ${y - 12})`)
  }
  /** In large programs blocks aren't dragged on the layer above the page, but below the toolbox. */
  #follow(element: Dragged, layer: SVGElement): void {
    const [dx, dy] = getCorner(element)
    layer.style.display = 'block'
    const step = () => {
      if (!element.workspace?.is_dragging()) return this.remove()
      const [x, y] = element.get_relative_to_surface_xy()
      this.#place([x + dx, y + dy])
      frame = requestAnimationFrame(step)
    }
    let frame = requestAnimationFrame(step)
    this.#stopFollowing = () => {
      cancelAnimationFrame(frame)
      layer.style.display = 'none'
      this.#stopFollowing = undefined
    }
  }
}

let icon: BlockDragDeleteIcon | undefined

export function showDragDeleteIcon(event: BaseEvent): void {
  if (event.type !== 'drag_area_change') return
  const { area, is_in, block } = event as DragAreaChangeEvent
  if (area !== 'delete_area') return
  icon ??= new BlockDragDeleteIcon()
  if (is_in && block.is_deletable()) icon.create(block)
  else icon.remove()
}

/** What is drawn at the start of each shape. */
function getCorner(element: Dragged): Place {
  if (element.element_type === 'comment') {
    return (element as CommentElement).is_expanded() ? [-20, -20] : [-12, -16]
  }
  const block = element as BlockSvg
  if (block.is_starting_block()) return [-20, -4]
  if (!block.output_connection) return [0, 0]
  return block.output_connection.check_?.includes('Boolean') ? [10, 0] : [4, 0]
}
