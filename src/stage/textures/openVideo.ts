import { VideoSource } from 'pixi.js'

/** Whoever owns the video plays it. */
export async function openVideo(resource: HTMLVideoElement): Promise<VideoSource> {
  const source = new VideoSource({ resource, autoPlay: false, autoLoad: false })
  await source.load()
  // The renderer guesses this anew on each page, and after one of its answers a canvas keeps the first picture.
  source.alphaMode = 'premultiply-alpha-on-upload'
  return source
}
