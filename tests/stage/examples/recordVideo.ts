import { releaseStream } from '#base/microphone.ts'

import { disc } from './pictures.ts'

/** On a busy machine fewer frames make an empty file. */
const MIN_FRAMES = 5

/** A ball that rolls over the video, from left to right. */
export async function recordVideo(durationMs: number): Promise<HTMLVideoElement> {
  const canvas = document.createElement('canvas')
  canvas.width = 160
  canvas.height = 90
  const context = canvas.getContext('2d')!
  const stream = canvas.captureStream()
  const recorder = new MediaRecorder(stream, { mimeType: 'video/webm' })
  const chunks: Blob[] = []
  recorder.addEventListener('dataavailable', ({ data }) => chunks.push(data))
  const stopped = new Promise((resolve) => recorder.addEventListener('stop', resolve))
  const draw = (part: number) => {
    context.fillStyle = '#205080'
    context.fillRect(0, 0, 160, 90)
    disc(context, 20 + 120 * part, 45, 18, '#f0c040')
    return new Promise(requestAnimationFrame)
  }
  let hasBegun = false
  recorder.addEventListener('start', () => (hasBegun = true))
  recorder.start()
  // The recorder starts with its first frame: on a busy machine it misses some before.
  while (!hasBegun) await draw(0)
  const start = performance.now()
  let part = 0
  for (let frame = 0; part < 1 || frame < MIN_FRAMES; frame++) {
    await draw(part)
    part = (performance.now() - start) / durationMs
  }
  recorder.stop()
  await stopped
  releaseStream(stream)
  const video = document.createElement('video')
  // Browsers start videos with sound only after a press.
  video.muted = true
  video.src = URL.createObjectURL(new Blob(chunks, { type: 'video/webm' }))
  return video
}
