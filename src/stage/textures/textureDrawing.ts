import type { Texture } from 'pixi.js'

interface DrawingBox {
  left: number
  top: number
  width: number
  height: number
}

/** Draws the texture's own part of its picture into the box; false without a drawable picture. */
export function drawTexture(
  context: CanvasRenderingContext2D,
  { source, frame, orig, trim, rotate }: Texture,
  { left, top, width, height }: DrawingBox,
): boolean {
  const picture: unknown = source.resource
  if (!isDrawable(picture)) return false
  const place = trim ?? { x: 0, y: 0, width: orig.width, height: orig.height }
  const { resolution } = source
  context.save()
  context.translate(left, top)
  context.scale(width / orig.width, height / orig.height)
  context.translate(place.x, place.y)
  // Some sprite sheets lay frames on their side to save room.
  if (rotate) {
    context.translate(0, place.height)
    context.rotate(-Math.PI / 2)
  }
  context.drawImage(
    picture,
    frame.x * resolution,
    frame.y * resolution,
    frame.width * resolution,
    frame.height * resolution,
    0,
    0,
    rotate ? place.height : place.width,
    rotate ? place.width : place.height,
  )
  context.restore()
  return true
}

const isDrawable = (
  picture: unknown,
): picture is HTMLImageElement | HTMLCanvasElement | HTMLVideoElement =>
  picture instanceof HTMLImageElement ||
  picture instanceof HTMLCanvasElement ||
  picture instanceof HTMLVideoElement
