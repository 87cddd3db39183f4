/*
 * Keeps a stage's videos and animations by id and shows them in one container, which is hung into
 * whatever parent it is given. Both kinds share the ids, so adding one replaces any playable that
 * has its id. The add methods check their textures before they remove anything, so a failed call
 * leaves the former playable in place. Missing textures come back as error results instead of
 * being thrown.
 */
import { Container, type Texture } from 'pixi.js'

import type { StageApp } from '../stageApp.ts'
import type { StageData } from '../stageData.ts'
import type { StageEvents } from '../stageEvents.ts'
import { StageError, StageResult } from '../stageResult.ts'
import { AnimatedPlayable } from './animatedPlayable.ts'
import { type ErrorFrameOptions, is_video, videoOf, VideoPlayable } from './videoPlayable.ts'

type Playable = VideoPlayable | AnimatedPlayable

/** The videos and animations of a stage, behind the actors of the scene that is shown. */
export class PlayableManager {
  readonly app: StageApp
  readonly data: StageData
  readonly events: StageEvents
  readonly playables = new Map<string, Playable>()
  readonly playable_container = new Container({ label: 'playable_container' })
  readonly #onDestroy: () => void

  constructor(app: StageApp, data: StageData, events: StageEvents, on_destroy: () => void) {
    this.app = app
    this.data = data
    this.events = events
    this.#onDestroy = on_destroy
  }

  /**
   * An arrow function, so it can be handed on as a callback. Pixi takes the container off its
   * former parent, and the playables move along with it.
   */
  readonly set_video_container_parent = (parent: Container): void => {
    parent.addChild(this.playable_container)
  }

  /** With an error frame a missing video is no error: the frame is shown in its place. */
  add_video(
    id: string,
    texture_id: string,
    scale?: number,
    error_frame?: ErrorFrameOptions,
  ): StageResult<VideoPlayable> {
    const texture = this.data.get_texture(texture_id)
    if (!texture && !error_frame) {
      return StageResult.error(`Can not find texture with texture id ${texture_id}`)
    }
    // A texture that is found has to be a video even if an error frame was given, for that only
    // stands in for a missing one.
    if (texture && !videoOf(texture)) return StageResult.error('texture is not video-based')
    this.playables.get(id)?.destroy()
    const { app, events, playable_container: parent } = this
    // The scale goes only with a texture; an error frame gets none and is fitted into the view.
    const playable = new VideoPlayable({
      ...{ id, parent, app, events },
      ...(texture ? { texture, scale } : { error_frame }),
    })
    this.playables.set(id, playable)
    playable.add_listener('destroy', () => {
      // By then the id may belong to a newer playable, whose entry has to stay.
      if (this.playables.get(id) === playable) this.playables.delete(id)
    })
    return StageResult.success(playable)
  }

  add_animated_actor(
    id: string,
    texture_ids: readonly string[],
    scale?: number,
  ): StageResult<AnimatedPlayable> {
    const textures: Texture[] = []
    for (const texture_id of texture_ids) {
      const texture = this.data.get_texture(texture_id)
      // One missing picture refuses the whole animation.
      if (!texture) return StageResult.error(`Can not find texture with texture_id ${texture_id}`)
      textures.push(texture)
    }
    if (!textures.length) return StageResult.error(`animation ${id} has no pictures`)
    this.playables.get(id)?.destroy()
    const playable = new AnimatedPlayable(id, textures, this.playable_container, this.app, scale)
    this.playables.set(id, playable)
    return StageResult.success(playable)
  }

  destroy_playable(id: string): StageError | undefined {
    const playable = this.playables.get(id)
    if (!playable) return new StageError(`Can not find video with id ${id}`)
    playable.destroy()
    // A video's listener may have removed the entry already, which does no harm. An animation has
    // no such listener and relies on this line.
    this.playables.delete(id)
    return undefined
  }

  get_playable(id: string): Playable | undefined {
    return this.playables.get(id)
  }

  get_video(): VideoPlayable | undefined {
    return this.get_all_videos()[0]
  }

  /** In the order in which they were added. */
  get_all_videos(): VideoPlayable[] {
    return [...this.playables.values()].filter(is_video)
  }

  destroy_all_playables(): void {
    // Videos may delete their own entries during this loop, which a `Map` allows.
    for (const playable of this.playables.values()) playable.destroy()
    this.playables.clear()
  }

  destroy(): void {
    // First the playables, since destroying the container alone wouldn't run their own `destroy`,
    // which takes back frame callbacks and video listeners.
    this.destroy_all_playables()
    this.playable_container.destroy({ children: true })
    this.#onDestroy()
  }
}
