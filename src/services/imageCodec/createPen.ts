/** Draws on a canvas of its own, made for reading its pixels. */
export function createPen(
  { width, height }: { width: number; height: number },
  failure: string,
): CanvasRenderingContext2D {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const pen = canvas.getContext('2d', { willReadFrequently: true })
  if (!pen) throw new Error(failure)
  return pen
}
