import type { Howl } from 'howler'

type Outcome = (reason?: unknown) => void

interface Outcomes {
  ended?: Outcome
  /** The file can't be loaded, or the browser refuses to play it. */
  failed?: Outcome
  stopped?: Outcome
  /** No outcome yet: it should play, but most browsers wait for the first touch. */
  held?: () => void
}

/** A browser that lets a sound play needs less. */
const STARTING_MS = 500

/** What ends the playbacks of a sound, started ones and those that wait for the file. */
const running = new WeakMap<Howl, Set<() => void>>()

/** Plays the sound as soon as it has loaded. One of the outcomes is called, and once. */
export function startPlayback(sound: Howl, { ended, failed, stopped, held }: Outcomes): void {
  let playback: number | undefined
  let isOver = false

  const finish = (outcome?: Outcome, reason?: unknown) => {
    if (isOver) return
    isOver = true
    running.get(sound)?.delete(stop)
    sound.off('load', play)
    for (const [event, listener] of listeners) sound.off(event, listener)
    outcome?.(reason)
  }
  // An empty sound is over before it has an id.
  const ofThis = (outcome?: Outcome) => (id: number, reason?: unknown) => {
    if (playback === undefined || id === playback) finish(outcome, reason)
  }
  const listeners = [
    ['end', ofThis(ended)],
    ['stop', ofThis(stopped)],
    ['playerror', ofThis(failed)],
    ['loaderror', (_: number, reason: unknown) => finish(failed, reason)],
  ] as const
  const play = () => {
    if (isOver) return
    playback = sound.play() ?? undefined
    if (held) setTimeout(() => !isOver && !sound.playing() && held(), STARTING_MS)
  }
  const stop = () => finish(() => setTimeout(() => stopped?.()))

  running.set(sound, (running.get(sound) ?? new Set()).add(stop))
  for (const [event, listener] of listeners) sound.on(event, listener)
  // A file that is known already is loaded at once, and nothing tells it.
  if (sound.state() === 'loaded') play()
  else sound.once('load', play)
}

export function stopPlaybacks(sound: Howl): void {
  // The library is silent about sounds that are still loading, and those that the browser holds back.
  for (const stop of running.get(sound) ?? []) stop()
  sound.stop()
}
