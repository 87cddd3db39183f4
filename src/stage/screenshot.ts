export interface ScreenshotOptions {
  scale?: number
  /** Such as "image/png"; the browser's default when absent. */
  type?: string
  quality?: number
  /** Upside down. */
  handstand?: boolean
}

/** A data URL of the canvas as it is now. Throws when its pixels may not be read. */
export function pictureOf(
  canvas: HTMLCanvasElement,
  { scale = 0.5, type, quality = 1, handstand = false }: ScreenshotOptions = {},
): string {
  const picture = document.createElement('canvas')
  picture.width = canvas.width * scale
  picture.height = canvas.height * scale
  const context = picture.getContext('2d')
  if (!context) throw new Error('The browser gives no 2-D context for a screenshot')
  if (handstand) context.setTransform(1, 0, 0, -1, 0, picture.height)
  context.drawImage(canvas, 0, 0, picture.width, picture.height)
  return picture.toDataURL(type, quality)
}
