import { type Container, Sprite, Texture } from 'pixi.js'

import { releaseStream } from '#base/microphone.ts'
import type { Size } from '#stage/geometry.ts'
import type { StageApp } from '#stage/stageApp.ts'
import { CameraStatus } from '#stage/stageTypes.ts'
import { openVideo } from '#stage/textures/openVideo.ts'

/** What the device's camera sees, behind the actors and mirrored. */
export class StageCamera {
  readonly app: StageApp
  readonly sprite = new Sprite({
    label: 'camera',
    anchor: 0.5,
    visible: false,
    eventMode: 'none',
  })
  camera_status: (typeof CameraStatus)[keyof typeof CameraStatus] = CameraStatus.TURN_OFF
  readonly #canvas = document.createElement('canvas')
  readonly #onDestroy: () => void
  #stream: MediaStream | undefined
  /** Each start has a video of its own: an answer that finds another video has come too late. */
  #video: HTMLVideoElement | undefined
  #turningOn = Promise.resolve()
  #endTurningOn: (() => void) | undefined

  constructor(app: StageApp, on_destroy: () => void) {
    this.app = app
    this.#onDestroy = on_destroy
  }

  set_parent(parent: Container): void {
    parent.addChild(this.sprite)
  }

  /** Rejects when there is no camera to be had; the next try then needs `turn_off` first. */
  // oxlint-disable-next-line typescript/promise-function-async -- all callers get the same promise
  turn_on(constraints: MediaStreamConstraints): Promise<void> {
    if (this.camera_status !== CameraStatus.TURN_OFF) return this.#turningOn
    this.camera_status = CameraStatus.TURNING_ON
    const video = document.createElement('video')
    video.playsInline = true
    this.#video = video
    this.#turningOn = new Promise((resolve, reject) => {
      this.#endTurningOn = resolve
      this.#open(video, constraints).then(resolve, reject)
    })
    return this.#turningOn
  }

  turn_off(): void {
    if (this.camera_status === CameraStatus.TURN_OFF) return
    this.camera_status = CameraStatus.TURN_OFF
    if (this.#stream) releaseStream(this.#stream)
    this.#stream = undefined
    this.#video = undefined
    this.#endTurningOn?.()
    const { sprite } = this
    sprite.visible = false
    if (sprite.texture === Texture.EMPTY) return
    const { texture } = sprite
    sprite.texture = Texture.EMPTY
    texture.destroy(true)
    this.app.render()
  }

  /** Covers the view. */
  adjust_stage_scale(): void {
    const { width, height } = this.sprite.texture
    if (!width || !height) return
    const view = this.app.get_app_view_size()
    const factor = Math.max(view.height / height, view.width / width)
    this.sprite.scale.set(-factor, factor)
  }

  /** What is seen now, mirrored too; in the size of the camera's own picture, if none is given. */
  get_image_data(size?: Size): ImageData | undefined {
    const context = this.#canvas.getContext('2d')
    if (this.camera_status !== CameraStatus.IS_TURNED_ON || !this.#video || !context) {
      return undefined
    }
    const { width, height } = size ?? this.sprite.texture
    this.#canvas.width = width
    this.#canvas.height = height
    context.setTransform(-1, 0, 0, 1, width, 0)
    context.drawImage(this.#video, 0, 0, width, height)
    return context.getImageData(0, 0, width, height)
  }

  set_alpha(alpha: number): void {
    this.sprite.alpha = alpha
  }

  destroy(): void {
    this.turn_off()
    this.sprite.destroy()
    this.#onDestroy()
  }

  async #open(video: HTMLVideoElement, constraints: MediaStreamConstraints): Promise<void> {
    const stream = await navigator.mediaDevices.getUserMedia(constraints)
    if (this.#video !== video) return releaseStream(stream)
    this.#stream = stream
    video.srcObject = stream
    // Before, the picture has no size.
    await new Promise((resolve) => video.addEventListener('loadedmetadata', resolve))
    const source = await openVideo(video)
    if (this.#video !== video) return source.destroy()
    this.sprite.texture = new Texture({ source })
    this.adjust_stage_scale()
    this.camera_status = CameraStatus.IS_TURNED_ON
    this.sprite.visible = true
    video.play().catch((failure: DOMException) => {
      // Turned off before it could start.
      if (failure.name !== 'AbortError') console.error('camera error', failure)
    })
  }
}
