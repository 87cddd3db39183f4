/*
 * Shows who speaks and what, and lets the user tap through the texts. Each text goes as a task to
 * a printer that keeps them in order; its start and end set is_printing, which decides what a tap
 * means. The first tap during printing completes the text, and the next one clears it, lets a
 * waiting text start and calls back. The box and the line widths follow the size of the stage.
 */
import { Container, Graphics, Rectangle, Sprite, Text, Texture } from 'pixi.js'

import type { Actor } from '#stage/actor/actor.ts'
import { fit_scale } from '#stage/geometry.ts'
import { is_actor } from '#stage/nodeOwners.ts'
import type { StageApp } from '#stage/stageApp.ts'
import type { StageData } from '#stage/stageData.ts'
import { StageError } from '#stage/stageResult.ts'
import type { StageScene } from '#stage/stageScene.ts'
import { StageNodeType } from '#stage/stageTypes.ts'

import type { ResourceLoaderQueue } from '../resourceLoaderQueue.ts'
import { onStageResize } from '../stageSize.ts'
import {
  STAGE_DIALOG_CONTENT_TEXT_STYLE,
  STAGE_DIALOG_NAME_TEXT_STYLE,
  STAGE_DIALOG_NEXT_TEXT_STYLE,
} from '../textStyles.ts'
import { onButtonPress } from './dialogButton.ts'
import { TextPrinter } from './textPrinter.ts'

export interface StageDialogOptions {
  /** Of a sprite sheet. */
  url: string
  /** The picture in it that stands behind "continue". */
  next_icon: string
}

const MARGIN = 12
const HEIGHT = 180
const PREVIEW_SIZE = 100
const PREVIEW_X = 20
/** Left of the texts, when a scene speaks. */
const SCENE_WIDTH = 30
const TEXT_MARGIN = 12
const NAME_Y = 20

/** An actor or a scene speaks, letter by letter, along the bottom of the stage. */
export class StageDialog {
  readonly app: StageApp
  readonly data: StageData
  readonly container = new Container({ label: 'stage_dialog', visible: false })
  readonly preview = new Sprite()
  readonly target_name = new Text({ style: STAGE_DIALOG_NAME_TEXT_STYLE, y: NAME_Y })
  readonly content = new Text({ style: STAGE_DIALOG_CONTENT_TEXT_STYLE })
  readonly next_text = new Text({
    text: '点击继续',
    style: STAGE_DIALOG_NEXT_TEXT_STYLE,
    anchor: { x: 1, y: 0 },
  })
  readonly next_icon = new Sprite()
  /** How wide a line may be when a scene speaks, and when an actor does. */
  bg_line_width = 0
  /**
   * Whoever supplies the text breaks it to these widths beforehand; both are set anew with the
   * box.
   */
  actor_line_width = 0
  /**
   * Follows the tasks of the printer, and has to be reset by hand when they are dropped.
   */
  is_printing = false
  readonly #box = new Graphics()
  readonly #printer: TextPrinter
  readonly #stopListening: () => void
  /**
   * Belongs to the text completed last; a text sets it when it is complete, not when it is queued.
   */
  #onNext: (() => void) | undefined

  constructor(
    app: StageApp,
    data: StageData,
    loader: ResourceLoaderQueue,
    { url, next_icon }: StageDialogOptions,
  ) {
    this.app = app
    this.data = data
    this.#printer = new TextPrinter(app)
    this.container.addChild(
      ...[this.#box, this.preview, this.target_name, this.content, this.next_text, this.next_icon],
    )
    this.draw_dialog_basis()
    this.#stopListening = onStageResize(app, () => this.draw_dialog_basis())
    onButtonPress(this.container, () => this.#onTap())
    loader.add({
      url,
      on_success: ({ textures }) => {
        // The sheet may arrive after the dialog is gone.
        if (this.container.destroyed) return
        this.next_icon.texture = textures[next_icon] ?? Texture.EMPTY
        app.render()
      },
    })
  }

  set_parent(parent: Container): void {
    parent.addChild(this.container)
  }

  /** A text waits for those before it. The callback hears each tap that follows it, but for the last. */
  show_stage_dialog(
    target_id: string,
    title: string,
    text: string,
    is_last: boolean,
    callback?: () => void,
  ): StageError | undefined {
    const target = this.data.get_target(target_id)
    // Returned rather than thrown, and before anything on the stage has changed.
    if (!target) return new StageError(`Cannot find target ${target_id}`)
    this.container.visible = true
    // Before the speaker is placed, for the height of the name decides where the content begins.
    this.target_name.text = title
    this.#showSpeaker(target)
    this.#printer.add_task({
      printer: this.content,
      content: text,
      on_start: () => {
        this.is_printing = true
      },
      on_complete: () => {
        this.is_printing = false
        // After the last text, a tap still clears the content, but nobody is called and the dialog
        // stays open until hide.
        this.#onNext = is_last ? undefined : callback
      },
    })
    this.app.render()
    return undefined
  }

  /** Texts don't break their lines themselves. */
  get_max_content_width(kind: string): number {
    // Whatever isn't an actor gets the wider line, as there is no preview beside the text.
    return kind === StageNodeType.Actor ? this.actor_line_width : this.bg_line_width
  }

  set_next_text(text: string): void {
    this.next_text.text = text
    this.app.render()
  }

  hide(): void {
    this.container.visible = false
    this.target_name.text = ''
    this.content.text = ''
    // Clearing the printer drops its tasks without their on_complete, which would otherwise reset
    // this.
    this.is_printing = false
    this.#printer.clear()
    this.app.render()
  }

  draw_dialog_basis(): void {
    const view = this.app.get_app_view_size()
    const width = view.width - 2 * MARGIN
    this.#box
      .clear()
      .roundRect(0, 0, width, HEIGHT, 4)
      .fill(0xffffff)
      .stroke({ width: 2, color: 0xd9d6ce })
    // The origin of the stage is its centre; the box keeps its margin to the left and lower edges.
    this.container.position.set(MARGIN - view.width / 2, view.height / 2 - HEIGHT - MARGIN)
    this.container.hitArea = new Rectangle(0, 0, width, HEIGHT)
    this.next_icon.position.set(width - 30, 150)
    // Anchored at its right end, so a longer text grows to the left, away from the icon.
    this.next_text.position.set(this.next_icon.x - 7, this.next_icon.y - 5)
    // Both widths leave 20 free at the right. In a view 400 wide the box has 376: a scene's text
    // starts at 42 and may take 314, an actor's starts at 132 and may take 224, and both end at
    // 356.
    this.bg_line_width = Math.floor(view.width - 86)
    this.actor_line_width = Math.floor(view.width - 176)
  }

  destroy(): void {
    this.#stopListening()
    // Takes the printer off the frames before the text it writes to is destroyed.
    this.#printer.clear()
    this.container.destroy({ children: true })
  }

  #showSpeaker(target: Actor | StageScene): void {
    const { preview } = this
    const isActor = is_actor(target)
    preview.texture = isActor ? target.sprite.texture : Texture.EMPTY
    // Scaled before it is placed, as the next line needs the final height: a preview 60 high
    // starts at 60 in the box of 180.
    preview.scale.set(fit_scale(preview.texture, { width: PREVIEW_SIZE, height: PREVIEW_SIZE }))
    preview.position.set(PREVIEW_X, (HEIGHT - preview.height) / 2)
    const x = (isActor ? PREVIEW_X + PREVIEW_SIZE : SCENE_WIDTH) + TEXT_MARGIN
    this.target_name.x = x
    this.content.position.set(x, NAME_Y + this.target_name.height + 6)
  }

  #onTap(): void {
    if (this.is_printing) return this.#printer.finish()
    // Emptied before the next text starts, because the printer compares the length of what is
    // shown with the new content and would take a longer old text for a finished one.
    this.content.text = ''
    this.#printer.release()
    // Still the callback of the text just cleared, even if release has started the next one. A
    // text that it adds starts at once if none was waiting.
    this.#onNext?.()
  }
}
