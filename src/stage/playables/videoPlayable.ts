/*
 * Shows a video element's texture, or a grey frame with a message where the video is missing, as a
 * draggable thing on the stage. `play` and `resume` act on the element, whose events come back to
 * the handlers of the latest `play`. A `Completion` makes sure that each playback reports its end
 * once at most. Several playables may share one element, so `destroy` pauses it only when no other
 * one still shows it.
 */
import { type Container, type DestroyOptions, Graphics, Sprite, Text, Texture } from 'pixi.js'

import { DraggableSprite } from '../draggableSprite.ts'
import type { Point, Size } from '../geometry.ts'
import type { StageApp } from '../stageApp.ts'
import type { StageEvents } from '../stageEvents.ts'
import { DEFAULT_TEXT_STYLE, PlayableType } from '../stageTypes.ts'
import { Completion } from './completion.ts'
import { scaleNode, setNodeScale } from './playableScale.ts'

export interface PlayHandlers {
  /**
   * Called at each start of the element, so after a `resume` too.
   */
  on_play?: () => void
  on_error?: (message: string) => void
  /**
   * Called as well when another `play` cuts the playback short.
   */
  on_complete?: () => void
}

export interface ErrorFrameOptions extends Size {
  error_message: string
}

interface VideoOptions {
  id: string
  parent: Container
  app: StageApp
  events: StageEvents
  /** Of a video. */
  texture?: Texture
  scale?: number
  /** For a video that is missing. */
  error_frame?: ErrorFrameOptions
}

const FRAME_COLOR = 0xf2f4f6

/** All of the page, for several may show the same video. */
const present = new Set<VideoPlayable>()

/** A video on the stage. Its owner plays it. */
export class VideoPlayable extends DraggableSprite {
  readonly type = PlayableType.Video
  readonly video_frame: Sprite
  is_played = false
  readonly #completion = new Completion()
  #handlers: PlayHandlers = {}

  constructor({ id, parent, app, events, texture, scale, error_frame }: VideoOptions) {
    super(id, parent, app, events)
    this.video_frame = new Sprite({ texture: texture ?? Texture.EMPTY, anchor: 0.5 })
    this.container.addChild(this.video_frame)
    if (error_frame) this.generate_error_frame(error_frame)
    this.set_origin_in_center(true)
    this.add_listener('drag_start', () => events.fire('video:selected', this))
    this.add_listener('drag_end', () =>
      events.fire('video:drag_end', { target_id: id, data: { position: this.get_position() } }),
    )
    // After the children are added: without a scale the factor comes from the container's size.
    scaleNode(this.container, app, scale)
    present.add(this)
    // Looked up quietly, as an error frame has no video and that is no fault here.
    const video = this.#findVideo()
    video?.addEventListener('play', this.#onPlay)
    video?.addEventListener('error', this.#onError)
    video?.addEventListener('ended', this.#onEnded)
  }

  /** From the start. Without handlers those of the last time are called again. */
  play(handlers?: PlayHandlers): void {
    const video = this.get_video_element_from_base_texture()
    if (!video) return
    // Before the handlers change, so that an interrupted playback reports its end to its own
    // starter.
    this.#completion.finish()
    // The handler of the end may have removed this video.
    if (this.container.destroyed) return
    if (handlers) {
      this.#handlers = handlers
      // Taken over even if it is undefined, or the handler of an earlier playback would be called
      // for this one.
      this.#completion.callback = handlers.on_complete
    }
    this.#completion.start()
    video.currentTime = 0
    this.#start(video)
    this.is_played = true
  }

  resume(): void {
    const video = this.get_video_element_from_base_texture()
    // Continues only what was stopped midway. After the end, `play()` on the element would start
    // it over.
    if (video && this.is_played && video.paused && !video.ended) this.#start(video)
  }

  pause(): void {
    this.get_video_element_from_base_texture()?.pause()
  }

  set_pixi_scale(x: number, y?: number): void {
    setNodeScale(this.container, x, y)
    this.emit_event('change', { scale: this.container.scale })
  }

  get_scale(): Point {
    const { x, y } = this.container.scale
    // Gives the size of the factors without their sign.
    return { x: Math.abs(x), y: Math.abs(y) }
  }

  set_scale(x: number, y?: number): void {
    this.set_pixi_scale(x, y)
  }

  set_position(x: number, y: number): void {
    const { position } = this.container
    position.set(x, 0 - y)
    this.emit_event('change', { position })
  }

  set_is_played_state(is_played: boolean): void {
    this.is_played = is_played
  }

  get_position(): Point {
    const { x, y } = this.container.position
    return { x, y: 0 - y }
  }

  /**
   * As Pixi counts it, with y down, unlike `get_position`.
   */
  get_pixi_position(): Point {
    const { x, y } = this.container.position
    return { x, y }
  }

  get_id(): string {
    return this.id
  }

  override destroy(options?: DestroyOptions): void {
    // The element is reached through the sprite's texture, so it has to be found before the sprite
    // is destroyed below.
    const video = this.get_video_element_from_base_texture()
    // Before the search below, which would otherwise find this playable and leave the video
    // running.
    present.delete(this)
    if (video) {
      video.removeEventListener('play', this.#onPlay)
      video.removeEventListener('error', this.#onError)
      video.removeEventListener('ended', this.#onEnded)
      // Nothing else could silence it.
      if (![...present].some((other) => other.#findVideo() === video)) video.pause()
    }
    super.destroy(options)
  }

  get_video_element_from_base_texture(): HTMLVideoElement | undefined {
    const video = this.#findVideo()
    if (!video) console.error('Can not get video element from base texture')
    return video
  }

  generate_error_frame({ width, height, error_message }: ErrorFrameOptions): void {
    // The font is taken out of the shared style to give it a fallback, leaving that style itself
    // unchanged.
    const { fontFamily, ...style } = DEFAULT_TEXT_STYLE
    const text = new Text({
      text: error_message,
      style: { ...style, fontFamily: [fontFamily, 'sans-serif'] },
    })
    text.x = -text.width / 2
    // Drawn around the origin: a width of 200 reaches from -100 to 100. The message is added after
    // it, so it lies on top.
    const frame = new Graphics().rect(-width / 2, -height / 2, width, height).fill(FRAME_COLOR)
    this.container.addChild(frame, text)
  }

  #findVideo(): HTMLVideoElement | undefined {
    return videoOf(this.video_frame.texture)
  }

  #start(video: HTMLVideoElement): void {
    // The element reports a refused start through this promise, for instance when the browser
    // blocks autoplay.
    video.play().catch((failure: DOMException) => {
      // Somebody paused it before it could start.
      if (failure.name !== 'AbortError') this.#fail(failure.message)
    })
  }

  #fail(message: string): void {
    const { on_error } = this.#handlers
    // Without a handler the playback stays due, so a later end or `play` still reports it as
    // complete.
    if (!on_error) return
    // With one, the error takes the place of the end. Cancelling comes first because the handler
    // may call `play`, whose new playback must stay due.
    this.#completion.cancel()
    on_error(message)
  }

  readonly #onPlay = () => this.#handlers.on_play?.()

  readonly #onError = () => {
    // The event itself carries no details; they are on the element.
    const error = this.#findVideo()?.error
    if (error) this.#fail(`Error ${error.code}; details: ${error.message}`)
  }

  readonly #onEnded = () => this.#completion.finish()
}

/**
 * A texture's resource may also be an image or a canvas, and a destroyed texture has no source;
 * both give undefined.
 */
export function videoOf({ source }: Texture): HTMLVideoElement | undefined {
  const picture: unknown = source?.resource
  return picture instanceof HTMLVideoElement ? picture : undefined
}

/**
 * Goes by the `type` field, which animations lack, and takes null and undefined as well.
 */
export const is_video = (value: unknown): value is VideoPlayable =>
  (value as VideoPlayable | null | undefined)?.type === PlayableType.Video
