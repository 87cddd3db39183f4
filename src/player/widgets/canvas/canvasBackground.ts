import { isTransparentColor, toHex8Color } from '#base/colours.ts'
import type { Stage } from '#stage/stage.ts'
import type { AdaptionMode } from '#stage/stageTypes.ts'

const PICTURE_ID_PREFIX = 'CANVAS_STYLE'
const NO_PICTURE_ID = 'emptyStyleId'

let pictureCount = 0

/** What each stage was told to show last: a picture that takes longer to load comes too late. */
const latestPictures = new WeakMap<Stage, string>()

/** A picture that can't be loaded leaves the background as it is, until there is a network again. */
export async function setCanvasBackgroundImage(
  stage: Stage,
  address: string | undefined,
  adaption: AdaptionMode | undefined,
): Promise<void> {
  const id = address ? `${PICTURE_ID_PREFIX}_${(pictureCount += 1)}` : NO_PICTURE_ID
  latestPictures.set(stage, id)
  // Most canvases never have one. Drawing a clear picture over the whole view would cost as much.
  if (!address && !currentBackground(stage)?.get_texture_id()) return undefined
  try {
    await stage.textures.load_texture(id, address || document.createElement('canvas'))
  } catch (failure) {
    const tryAgain = () =>
      latestPictures.get(stage) === id && setCanvasBackgroundImage(stage, address, adaption)
    window.addEventListener('online', tryAgain, { once: true })
    return console.error('load_texture error', failure)
  }
  const background = latestPictures.get(stage) === id && currentBackground(stage)
  if (!background) return dropPicture(stage, id)
  const previous = background.get_texture_id()
  background.set_texture(id, { adaption })
  dropPicture(stage, previous)
  stage.render()
}

export function setCanvasBackgroundColor(stage: Stage, colour: string | undefined): void {
  const hex = !colour || isTransparentColor(colour) ? '#00000000' : toHex8Color(colour)
  if (hex) {
    stage.set_background_color(parseInt(hex.slice(1, 7), 16))
    stage.set_background_alpha(parseInt(hex.slice(7), 16) / 255)
  } else console.error('Color error', colour)
  stage.render()
}

/** With the picture behind its scene, which no other stage shows. */
export function destroyCanvasStage(stage: Stage): void {
  const id = stage.app.is_ready() && currentBackground(stage)?.get_texture_id()
  latestPictures.delete(stage)
  stage.destroy()
  if (id) dropPicture(stage, id)
}

const currentBackground = (stage: Stage) =>
  stage.data.get_internal_scene(stage.scenes.get_current_scene() ?? '')?.get_background()

function dropPicture(stage: Stage, id: string): void {
  if (id.startsWith(PICTURE_ID_PREFIX)) stage.textures.destroy_texture(id)
}
