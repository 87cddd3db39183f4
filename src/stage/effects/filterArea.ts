import { type FilterSystem, Matrix, Rectangle, Sprite, Texture } from 'pixi.js'

const probe = new Sprite(Texture.WHITE)
const matrix = new Matrix()

/** What a filter works on while it is applied, in stage units from the canvas's top left corner. */
export function filterAreaOf(system: FilterSystem, input: Texture): Rectangle {
  // The system doesn't tell the corner otherwise.
  system.calculateSpriteMatrix(matrix, probe)
  return new Rectangle(matrix.tx, matrix.ty, input.frame.width, input.frame.height)
}
