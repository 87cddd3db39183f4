import { VideoSource } from 'pixi.js'

/** Whoever owns the video plays it. Rejects when it can't be shown. */
export async function openVideo(resource: HTMLVideoElement): Promise<VideoSource> {
  const source = new VideoSource({ resource, autoPlay: false, autoLoad: false })
  await Promise.race([source.load(), missPicture(resource)])
  // The renderer guesses this anew on each page, and after one of its answers a canvas keeps the first picture.
  source.alphaMode = 'premultiply-alpha-on-upload'
  return source
}

/** Rejects for a file that holds a sound alone: the renderer would wait for its picture for ever. */
const missPicture = (video: HTMLVideoElement) =>
  new Promise<never>((_, reject) => {
    const check = () => {
      // A camera tells the size of its picture a moment later.
      if (!video.videoWidth && !video.srcObject) reject(new Error('the video has no picture'))
    }
    video.addEventListener('loadeddata', check, { once: true })
  })
