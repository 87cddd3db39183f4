export interface Microphone {
  readonly stream: MediaStream
  readonly context: AudioContext
  /** What the microphone hears. */
  readonly source: MediaStreamAudioSourceNode
  /** Gives the microphone back. The context can't be used again. */
  close(): Promise<void>
}

/** Pages on plain http have no microphone. */
export const canRecord = (): boolean => navigator.mediaDevices !== undefined

/** Rejects when the user or the device refuses it. */
export const requestMicrophone = (
  audio: boolean | MediaTrackConstraints = true,
): Promise<MediaStream> => navigator.mediaDevices.getUserMedia({ audio, video: false })

/** Takes a granted stream: without one a context may stay silent until the next press. */
export function listenToMicrophone(stream: MediaStream, context = new AudioContext()): Microphone {
  context.resume().catch(() => {
    // Closed while it still waited for a press.
  })
  const source = context.createMediaStreamSource(stream)
  return {
    stream,
    context,
    source,
    async close() {
      source.disconnect()
      releaseStream(stream)
      await context.close()
    },
  }
}

export function releaseStream(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop()
}
