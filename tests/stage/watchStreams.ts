import { vi } from 'vitest'

import { delay } from '#base/timing.ts'

/** Every stream that the page gets, after a wait where the user has to think. */
export function watchStreams(thinkingMs = 0): MediaStream[] {
  const streams: MediaStream[] = []
  const ask = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockImplementation(async (constraints) => {
    await delay(thinkingMs)
    const stream = await ask(constraints)
    streams.push(stream)
    return stream
  })
  return streams
}
