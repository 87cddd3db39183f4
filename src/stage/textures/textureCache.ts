import { CanvasSource, Texture, TextureSource, VideoSource } from 'pixi.js'

import { delay } from '#base/timing.ts'

import { openVideo } from './openVideo.ts'

/** What the renderer makes a picture from; a text is an address or a data URL. */
export type PictureSource = string | HTMLImageElement | HTMLCanvasElement | HTMLVideoElement

// The renderer's own cache warns for every unknown id and keeps destroyed textures.
const textures = new Map<string, Texture>()
const pictures = new Map<PictureSource, TextureSource>()
const textureLoads = new Map<string, Promise<unknown>>()
const pictureLoads = new Map<PictureSource, Promise<TextureSource>>()

export const findTexture = (id: string): Texture | undefined => textures.get(id)

/** Nothing for what was no image. */
export function addressOfPicture({ source }: Texture): string | undefined {
  const picture: unknown = source.resource
  return picture instanceof HTMLImageElement ? picture.src : drawingAddresses.get(source)
}

export const allTextureIds = (): string[] => [...textures.keys()]

export function keepTexture(id: string, texture: Texture): void {
  textures.set(id, texture)
}

/**
 * Puts the texture under the id once its picture can be drawn. Tells whether the id was taken,
 * the picture was there already, or had to be loaded; rejects when it can't be loaded.
 */
export async function loadTexture(
  id: string,
  source: PictureSource,
): Promise<'taken' | 'ready' | 'loaded'> {
  const underWay = textureLoads.get(id)
  if (underWay) await underWay
  if (textures.has(id)) return 'taken'
  const ready = pictures.get(source) ?? pictureAtHand(source)
  if (ready) {
    textures.set(id, new Texture({ source: ready }))
    return 'ready'
  }
  const load = loadPicture(source).then((picture) =>
    textures.set(id, new Texture({ source: picture })),
  )
  textureLoads.set(id, load)
  try {
    await load
  } finally {
    textureLoads.delete(id)
  }
  return 'loaded'
}

/** The texture of that id, or one of the picture at that address, loaded once. */
export async function textureFrom(source: string): Promise<Texture> {
  const known = findTexture(source)
  if (known) return known
  await loadTexture(source, source)
  return findTexture(source)!
}

/** The texture itself stays usable for the sprites that show it. */
export function forgetTexture(id: string): void {
  const texture = textures.get(id)
  textures.delete(id)
  if (texture && !isPictureInUse(texture.source)) forgetPicture(texture.source)
}

export function destroyTexture(id: string): void {
  const texture = textures.get(id)
  if (!texture) return
  forgetTexture(id)
  const picture = texture.source
  texture.destroy()
  if (isPictureInUse(picture)) return
  if (picture instanceof VideoSource) picture.resource.pause()
  // Not destroyed for good: a stage that still shows it would fail at every frame.
  picture.unload()
}

const isPictureInUse = (picture: TextureSource) =>
  [...textures.values()].some((texture) => texture.source === picture)

function forgetPicture(picture: TextureSource): void {
  for (const [source, candidate] of pictures) if (candidate === picture) pictures.delete(source)
}

function pictureAtHand(source: PictureSource): TextureSource | undefined {
  const isAtHand =
    source instanceof HTMLCanvasElement ||
    (source instanceof HTMLImageElement && source.complete && source.naturalWidth > 0)
  return isAtHand ? keepPicture(source, toTextureSource(source)) : undefined
}

function keepPicture(source: PictureSource, picture: TextureSource): TextureSource {
  pictures.set(source, picture)
  return picture
}

function loadPicture(source: PictureSource): Promise<TextureSource> {
  const underWay = pictureLoads.get(source)
  if (underWay) return underWay
  const load = readPicture(source)
    .then((picture) => keepPicture(source, picture))
    .finally(() => pictureLoads.delete(source))
  pictureLoads.set(source, load)
  return load
}

async function readPicture(source: PictureSource): Promise<TextureSource> {
  if (source instanceof HTMLVideoElement) {
    const video = await openVideo(source)
    await showFirstFrame(source)
    return video
  }
  const image = typeof source === 'string' ? requestImage(source) : source
  if (image instanceof HTMLImageElement) await image.decode()
  return toTextureSource(image)
}

/** A video is blank until it has played, and one that was drawn blank may stay so. */
async function showFirstFrame(video: HTMLVideoElement): Promise<void> {
  // A camera shows what it sees, and can't be wound on.
  if (video.currentTime || video.srcObject) return
  // Older web views can't tell when the frame is drawn, and don't wait for it.
  const isThere =
    'requestVideoFrameCallback' in video &&
    new Promise((resolve) => video.requestVideoFrameCallback(resolve))
  await new Promise((resolve) => {
    video.addEventListener('seeked', resolve, { once: true })
    video.currentTime = 0.01
  })
  // On a busy machine the frame can be drawn a moment later. A page in the background never hears of it.
  await Promise.race([isThere, delay(1000)])
}

/** Of drawings, whose textures hold the pixels alone. */
const drawingAddresses = new WeakMap<TextureSource, string>()

function toTextureSource(picture: HTMLImageElement | HTMLCanvasElement): TextureSource {
  const isDrawing =
    picture instanceof HTMLImageElement && /^data:image\/svg|\.svg(\?|$)/.test(picture.src)
  const pixels = isDrawing && drawOnce(picture)
  if (!pixels) return TextureSource.from({ resource: picture })
  drawingAddresses.set(pixels, picture.src)
  return pixels
}

/** In pixels, of the longer side. */
const MIN_DRAWING_SIDE = 512

/** The browser would carry out all strokes of an SVG picture again, for each actor at every frame. */
function drawOnce(drawing: HTMLImageElement): TextureSource | undefined {
  const { naturalWidth: width, naturalHeight: height } = drawing
  // A background is enlarged to twice its size, and an icon to any: both stay sharp.
  const least = Math.ceil(MIN_DRAWING_SIDE / Math.max(width, height, 1))
  const resolution = width * height > 1_000_000 ? 1 : Math.max(2, least)
  const resource = document.createElement('canvas')
  resource.width = width * resolution
  resource.height = height * resolution
  const context = resource.getContext('2d')
  if (!context) return undefined
  const draw = () => context.drawImage(drawing, 0, 0, resource.width, resource.height)
  draw()
  // The browser empties it when the graphics driver restarts.
  resource.addEventListener('contextrestored', draw)
  return new CanvasSource({ resource, resolution })
}

function requestImage(address: string): HTMLImageElement {
  const image = new Image()
  const { protocol, origin } = new URL(address, document.baseURI)
  // Pixels of a picture from another server can only be read when it was asked for like this.
  if (protocol.startsWith('http') && origin !== location.origin) image.crossOrigin = 'anonymous'
  image.src = address
  return image
}
