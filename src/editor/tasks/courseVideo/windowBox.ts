// Where the window stands, and how large it is. Below its title bar the video keeps its shape.

const TITLE_BAR_HEIGHT = 40
const START_TOP = 52
const MIN_HEIGHT = 314

export interface Box {
  x: number
  y: number
  width: number
  height: number
}

export type ResizeDirection =
  | 'top'
  | 'right'
  | 'bottom'
  | 'left'
  | 'topRight'
  | 'bottomRight'
  | 'bottomLeft'
  | 'topLeft'

const toWidth = (height: number) => ((height - TITLE_BAR_HEIGHT) * 16) / 9
const toHeight = (width: number) => (width * 9) / 16 + TITLE_BAR_HEIGHT

/** The video's height, by the greatest width of the browser's window for which it is meant. */
const DEFAULT_HEIGHTS = [
  [1024, 270],
  [1440, 324],
  [1660, 385],
  [Infinity, 450],
] as const

const getDefaultWindowHeight = (): number =>
  DEFAULT_HEIGHTS.find(([width]) => window.innerWidth <= width)![1] + TITLE_BAR_HEIGHT

const getDefaultWindowWidth = (): number => toWidth(getDefaultWindowHeight())

const getMinWindowHeight = (): number => Math.max(0.3 * window.innerHeight, MIN_HEIGHT)

/** At the page's right edge. */
export function getFirstBox(): Box {
  const height = clampHeight(getDefaultWindowHeight(), window.innerWidth, window.innerHeight)
  const x = window.innerWidth - getDefaultWindowWidth()
  return { x, y: START_TOP, width: toWidth(height), height }
}

function clampHeight(height: number, maxWidth: number, maxHeight: number): number {
  return Math.max(Math.min(height, maxHeight, toHeight(maxWidth)), getMinWindowHeight())
}

interface Move {
  x: number
  y: number
}

export function moveBox(box: Box, move: Move, page: Element): Box {
  const keepInside = (position: number, room: number) => Math.max(0, Math.min(position, room))
  return {
    ...box,
    x: keepInside(box.x + move.x, page.clientWidth - box.width),
    y: keepInside(box.y + move.y, page.clientHeight - box.height),
  }
}

const KEEPS_RIGHT: readonly ResizeDirection[] = ['left', 'bottomLeft', 'top', 'topLeft']
const KEEPS_BOTTOM: readonly ResizeDirection[] = ['top', 'topLeft', 'topRight']

/** The edges opposite the dragged ones stay where they are. */
export function resizeBox(box: Box, direction: ResizeDirection, move: Move, page: Element): Box {
  const [right, bottom] = [box.x + box.width, box.y + box.height]
  const keepsRight = KEEPS_RIGHT.includes(direction)
  const keepsBottom = KEEPS_BOTTOM.includes(direction)
  const height = clampHeight(
    box.height + growthOf(direction, move),
    keepsRight ? right : page.clientWidth - box.x,
    keepsBottom ? bottom : page.clientHeight - box.y,
  )
  const width = toWidth(height)
  return {
    x: keepsRight ? right - width : box.x,
    y: keepsBottom ? bottom - height : box.y,
    width,
    height,
  }
}

/** In height. A corner follows the edge that is dragged further. */
function growthOf(direction: ResizeDirection, { x, y }: Move): number {
  const edges = direction.toLowerCase()
  const growths = [
    ...(edges.includes('right') ? [(x * 9) / 16] : []),
    ...(edges.includes('left') ? [(-x * 9) / 16] : []),
    ...(edges.includes('bottom') ? [y] : []),
    ...(edges.includes('top') ? [-y] : []),
  ]
  return growths.reduce((most, one) => (Math.abs(one) > Math.abs(most) ? one : most))
}
