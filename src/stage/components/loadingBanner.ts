/*
 * Shows a band with a turning picture and a text while something loads. The first show() asks for
 * the picture, draws the band and puts the container on the stage; later calls only fit the text
 * again and make everything visible. The turning runs as a frame callback that show() adds and
 * that hide() and destroy() remove.
 */
import { Container, Graphics, Sprite, Text } from 'pixi.js'

import type { StageApp } from '#stage/stageApp.ts'

import { fitText } from './fitText.ts'
import type { ResourceLoaderQueue } from './resourceLoaderQueue.ts'
import { LOADING_BANNER_TEXT_STYLE } from './textStyles.ts'

const HEIGHT = 80
const TEXT_LEFT = 100
const TEXT_MARGIN = 20
/** Radians for each frame of a sixtieth of a second. */
const SPIN = 0.1

/** A dark band across the top of the view, while something loads. */
export class LoadingBanner {
  readonly app: StageApp
  readonly loader: ResourceLoaderQueue
  readonly url: string
  readonly container = new Container({ label: 'loading_banner', eventMode: 'static' })
  readonly loading_icon = new Sprite({ anchor: 0.5 })
  readonly name_text = new Text({
    style: LOADING_BANNER_TEXT_STYLE,
    anchor: { x: 0, y: 0.5 },
  })
  is_cached = false

  constructor(app: StageApp, loader: ResourceLoaderQueue, url: string) {
    this.app = app
    this.loader = loader
    this.url = url
  }

  /** Without a text it keeps the one it has. */
  show(text?: string): void {
    if (text) this.name_text.text = text
    const { width } = this.app.get_app_view_size()
    fitText(this.name_text, { width: width - TEXT_LEFT - TEXT_MARGIN, height: HEIGHT })
    if (!this.is_cached) {
      // Set before the load, so a second show() while the picture is still on its way neither
      // loads nor draws again.
      this.is_cached = true
      this.load_texture()
      this.draw()
      this.app.get_app().stage.addChild(this.container)
    }
    this.container.visible = true
    this.app.add_frame_callback(this.#spin)
    this.app.render()
  }

  hide(): void {
    // Emptied, so a later show() without a text has none to display.
    this.name_text.text = ''
    this.container.visible = false
    this.app.remove_frame_callback(this.#spin)
    this.app.render()
  }

  load_texture(): void {
    this.loader.add({
      url: this.url,
      on_success: ({ textures }) => {
        const texture = textures['vosk_banner_loading.png']
        if (!texture || this.container.destroyed) return
        this.loading_icon.texture = texture
        this.app.render()
      },
      on_error: (error) => console.error('vosk texture load fail', error),
    })
  }

  draw(): void {
    const { width, height } = this.app.get_app_view_size()
    // The stage has its origin in the middle of the view. In a view of 800 by 600 the band starts
    // at (-400, -300), the icon is centred on (-340, -260) and the text begins at x -300.
    const [left, top] = [-width / 2, -height / 2]
    const band = new Graphics().rect(left, top, width, HEIGHT).fill({ color: 0x000000, alpha: 0.8 })
    this.loading_icon.position.set(left + 60, top + HEIGHT / 2)
    this.name_text.position.set(left + TEXT_LEFT, top + HEIGHT / 2)
    this.container.addChild(band, this.name_text, this.loading_icon)
  }

  destroy(): void {
    this.app.remove_frame_callback(this.#spin)
    this.container.destroy({ children: true })
  }

  readonly #spin = (deltaTime: number) => {
    this.loading_icon.rotation -= SPIN * deltaTime
  }
}
