import { clampNumber } from '#base/numbers.ts'

import { BrushCursorShape } from './brushModel.ts'

export interface BrushCursor {
  shape: BrushCursorShape
  size: number
  colour: string
  /** Stage units for each pixel of the page. */
  ratio: number
  /** Players don't see the ring that stands for no cursor. */
  hideRing: boolean
}

const MIN_SIZE = 14
const MIN_RING_SIZE = 12
const MAX_SIZE = 50

/** Nothing where the browser gives no canvas to draw on. */
export function drawBrushCursor(cursor: BrushCursor): HTMLCanvasElement | undefined {
  switch (cursor.shape) {
    case BrushCursorShape.CIRCLE:
      return drawCircle(cursor)
    case BrushCursorShape.ARROW:
      return drawArrow(cursor)
    default:
      return drawRing(cursor)
  }
}

function drawCircle({ size, colour }: BrushCursor) {
  const side = clampNumber(size, MIN_SIZE, MAX_SIZE)
  return drawSquare(side, 2, (context) => {
    const middle = side / 2 + 1
    context.lineWidth = 2
    context.strokeStyle = colour
    context.fillStyle = 'white'
    context.arc(middle, middle, side / 2, 0, 2 * Math.PI)
    context.fill()
    context.stroke()
    context.beginPath()
    context.fillStyle = colour
    context.arc(middle, middle, Math.max(side / 2 - 5, 1), 0, 2 * Math.PI)
    context.fill()
  })
}

/** Its head points to the right, where a brush moves at first. */
function drawArrow({ size, colour }: BrushCursor) {
  const side = clampNumber(size, MIN_SIZE, MAX_SIZE)
  return drawSquare(side, 2, (context) => {
    context.lineWidth = 2
    context.strokeStyle = '#efefef'
    context.fillStyle = colour
    context.moveTo(side, side / 2)
    context.lineTo(0.05 * side, 0.95 * side)
    context.lineTo(0.2 * side, side / 2)
    context.lineTo(0.05 * side, 0.05 * side)
    context.closePath()
    context.fill()
    context.stroke()
  })
}

function drawRing({ size, ratio, hideRing }: BrushCursor) {
  const side = clampNumber(size, MIN_RING_SIZE, MAX_SIZE)
  return drawSquare(side, 2 * ratio, (context) => {
    if (hideRing) return
    context.lineWidth = 2 * ratio
    context.strokeStyle = '#d8d8d8'
    context.arc(side / 2 + ratio, side / 2 + ratio, Math.floor(side / 2), 0, 2 * Math.PI)
    context.stroke()
  })
}

function drawSquare(
  side: number,
  rim: number,
  draw: (context: CanvasRenderingContext2D) => void,
): HTMLCanvasElement | undefined {
  const canvas = document.createElement('canvas')
  canvas.width = side + rim
  canvas.height = side + rim
  const context = canvas.getContext('2d')
  if (!context) return undefined
  context.beginPath()
  draw(context)
  // Nobody sees it, and yet the whole square can be pressed: only clear pixels let presses through.
  context.globalCompositeOperation = 'destination-over'
  context.fillStyle = 'rgba(0, 0, 0, 0.01)'
  context.fillRect(0, 0, side, side)
  return canvas
}
