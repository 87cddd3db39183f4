import { animate, createTimeline, cubicBezier, linear, type Timeline } from 'animejs'

import type { Actor } from './actor/actor.ts'
import { type ActorValues, readActorValues, writeActorValues } from './actor/actorValues.ts'
import { ease, EaseType } from './eases.ts'
import type { StageData } from './stageData.ts'
import { VariationType } from './stageTypes.ts'

type EaseFunction = (part: number) => number

interface TweenCallbacks {
  on_start?: () => void
  on_update?: () => void
  on_complete?: () => void
}

/** Values of an actor and how it gets there. Times are seconds. */
export interface TweenVars extends ActorValues, TweenCallbacks {
  duration?: number
  delay?: number
  /** A function, or the tween library's name of one. */
  ease?: EaseFunction | string
  /** How often it runs again. */
  repeat?: number
}

type TweenOptions =
  | { variation_type: typeof VariationType.TO | typeof VariationType.FROM; tween_vars: TweenVars }
  | { variation_type: typeof VariationType.FROM_TO; tween_vars: { from: TweenVars; to: TweenVars } }

interface TimelineEntry {
  tween_opt: TweenOptions
  /** Seconds from the start, or a text such as "+=0.5" that counts from the entry before. */
  timeline_pos?: number | string
}

const DEFAULTS = {
  duration: 0.5,
  delay: 0,
  // Not the tween library's name for it: it reads names in a way that older web views can't.
  ease: (part: number) => ease(EaseType.QUAD, part),
  repeat: 0,
}

/** Moves, turns and fades actors over time. */
export class StageAnimation {
  readonly data: StageData
  #isReady = false

  constructor(data: StageData) {
    this.data = data
  }

  // oxlint-disable-next-line typescript/require-await -- callers wait for it: it once loaded a library
  async init(): Promise<void> {
    this.#isReady = true
  }

  /** Four numbers are the handles of a curve, more of them its values at equal distances. */
  create_ease_function(_id: string, curve_data: string): EaseFunction | undefined {
    if (!this.#isReady) return undefined
    const numbers = (curve_data.match(/-?(\d+\.?\d*|\.\d+)/g) ?? []).map(Number)
    return numbers.length === 4 ? cubicBezier(...numbers) : linear(...numbers)
  }

  compose_timeline(
    actor_id: string,
    entries: readonly TimelineEntry[],
    { on_start, on_update, on_complete }: TweenCallbacks = {},
  ): Timeline | undefined {
    const actor = this.#findActor(actor_id)
    if (!actor) return undefined
    const timeline = createTimeline({
      onBegin: on_start,
      onUpdate: on_update,
      onComplete: () => {
        actor.remove_listener('destroy', cancel)
        on_complete?.()
      },
    })
    const cancel = () => timeline.cancel()
    actor.add_listener('destroy', cancel)
    for (const { tween_opt, timeline_pos } of entries) {
      const tween = prepareTween(actor, tween_opt)
      timeline.add(tween.state, tween.parameters, toMilliseconds(timeline_pos))
    }
    return timeline
  }

  /** Settles when the actor has arrived, or is destroyed on its way. */
  compose_tween(actor_id: string, options: TweenOptions): Promise<void> | undefined {
    const actor = this.#findActor(actor_id)
    return actor && runTween(actor, options)
  }

  #findActor(actor_id: string): Actor | undefined {
    return this.#isReady ? this.data.get_internal_actor(actor_id) : undefined
  }
}

function runTween(actor: Actor, options: TweenOptions): Promise<void> {
  const { state, parameters } = prepareTween(actor, options)
  const { duration, onBegin, onUpdate, onComplete } = parameters
  // The tween library would never begin with such a time, and the caller would wait for ever.
  if (!(duration > 0)) {
    state.progress = 1
    onBegin()
    onUpdate()
    onComplete()
    return Promise.resolve()
  }
  return new Promise((resolve) => {
    const settle = () => {
      actor.remove_listener('destroy', kill)
      resolve()
    }
    const animation = animate(state, {
      ...parameters,
      onComplete: () => {
        settle()
        onComplete()
      },
    })
    const kill = () => {
      animation.cancel()
      settle()
    }
    actor.add_listener('destroy', kill)
  })
}

/** The library moves one number from 0 to 1; the actor's values are read when that begins. */
function prepareTween(actor: Actor, options: TweenOptions) {
  const [from, to] = endsOf(options)
  const settings = { ...DEFAULTS, ...from, ...to }
  const { on_start, on_update, on_complete } = settings
  const state = { progress: 0 }
  let present = readActorValues(actor)
  const keys = (Object.keys(present) as (keyof ActorValues)[]).filter(
    (key) => from[key] !== undefined || to[key] !== undefined,
  )
  return {
    state,
    parameters: {
      progress: 1,
      duration: settings.duration * 1000,
      delay: settings.delay * 1000,
      ease: settings.ease,
      loop: settings.repeat,
      onBegin: () => {
        present = readActorValues(actor)
        on_start?.()
      },
      onUpdate: () => {
        const values: ActorValues = {}
        for (const key of keys) {
          const start = from[key] ?? present[key]
          const end = to[key] ?? present[key]
          values[key] = state.progress === 1 ? end : start + (end - start) * state.progress
        }
        writeActorValues(actor, values)
        on_update?.()
      },
      onComplete: () => on_complete?.(),
    },
  }
}

function endsOf(options: TweenOptions): [from: TweenVars, to: TweenVars] {
  switch (options.variation_type) {
    case VariationType.TO:
      return [{}, options.tween_vars]
    case VariationType.FROM:
      return [options.tween_vars, {}]
    case VariationType.FROM_TO:
      return [options.tween_vars.from, options.tween_vars.to]
  }
}

/** The numbers in a text such as "+=0.5" are seconds, too. */
const toMilliseconds = (position: number | string | undefined) =>
  typeof position === 'string'
    ? position.replace(/[\d.]+/g, (seconds) => String(Number(seconds) * 1000))
    : position && position * 1000
