/*
 * Shows a text above its translation, with a button to play the translation and one to close. Each
 * show lays out both parts from top to bottom, then draws the background around the measured
 * result and sets the dialog on the lower margin of the view. A translation that is too high for
 * its share gets a scrollbar; the full text then serves for measuring and scrolling only, while a
 * second text node draws the few lines in sight. The dialog plays nothing itself: it fires an
 * event and switches its icon.
 */
import { CanvasTextMetrics, Container, Graphics, Sprite, Text, Texture } from 'pixi.js'

import type { StageApp } from '#stage/stageApp.ts'
import type { StageEvents } from '#stage/stageEvents.ts'

import { drawBoxShadow } from '../dropShadow.ts'
import type { ResourceLoaderQueue } from '../resourceLoaderQueue.ts'
import { StageScrollbar } from '../stageScrollbar.ts'
import { TRANSLATE_TEXT_STYLE, TRANSLATE_TITLE_TEXT_STYLE } from '../textStyles.ts'
import { keepPresses, onButtonPress } from './dialogButton.ts'

export interface TranslateDialogOptions {
  /** Of a sprite sheet with these icons. */
  url: string
  texture_name: { close_icon: string; playing_icon: string; play_idle_icon: string }
}

const TEXT_PADDING = 10
const TEXT_TITLE_PADDING = 15
const DIALOG_MARGIN = 12
const DIALOG_PADDING = 20
const BACKGROUND_PADDING = 5
const BACKGROUND_RADIUS = 10
const TITLE_TEXT_MARGIN = 10
/** Between the text and the title of its translation, the line in its middle. */
const FROM_TO_MARGIN = 130
const SCROLLBAR_WIDTH = 12
const PLAY_ICON_MARGIN = 12
/**
 * What the dialog needs besides its two parts, outer margins included: 2 * (12 + 20) + 130 = 194.
 */
const STATIC_HEIGHT = 2 * (DIALOG_MARGIN + DIALOG_PADDING) + FROM_TO_MARGIN

/** A text and its translation, along the bottom of the stage. */
export class TranslateDialog {
  readonly app: StageApp
  readonly events: StageEvents
  readonly container = new Container({
    label: 'translate_dialog',
    visible: false,
    eventMode: 'static',
  })
  readonly origin_title = new Text({ style: TRANSLATE_TITLE_TEXT_STYLE, x: DIALOG_PADDING })
  readonly origin_text = new Text({ style: TRANSLATE_TEXT_STYLE, x: DIALOG_PADDING })
  readonly translation_title = new Text({ style: TRANSLATE_TITLE_TEXT_STYLE, x: DIALOG_PADDING })
  readonly translation_text = new Text({ style: TRANSLATE_TEXT_STYLE, x: DIALOG_PADDING })
  readonly close_icon = new Sprite({ scale: 0.17, alpha: 0.5, cursor: 'pointer' })
  readonly play_container = new Container({ eventMode: 'static', cursor: 'pointer' })
  readonly play_idle_icon = new Sprite({ scale: 0.15 })
  readonly playing_icon = new Sprite({ scale: 0.15, visible: false })
  /**
   * What the icon shows; the owner has to set it back when the voice ends by itself.
   */
  is_play = false
  readonly #background = new Graphics()
  /** Of a translation that scrolls: as one picture, a long one is too large for the graphics device. */
  readonly #shownLines = new Text({
    style: { ...TRANSLATE_TEXT_STYLE, wordWrap: false },
    x: DIALOG_PADDING,
    visible: false,
  })
  readonly #mask = new Graphics({ label: 'text_mask', visible: false })
  /**
   * Exists only while the translation is too long for its room.
   */
  #scrollbar: StageScrollbar | undefined
  #onClose: (() => void) | undefined

  constructor(
    app: StageApp,
    loader: ResourceLoaderQueue,
    events: StageEvents,
    { url, texture_name }: TranslateDialogOptions,
  ) {
    this.app = app
    this.events = events
    this.play_container.addChild(this.play_idle_icon, this.playing_icon)
    this.container.addChild(
      ...[this.#background, this.origin_title, this.origin_text],
      ...[this.translation_title, this.translation_text, this.#shownLines, this.#mask],
      ...[this.close_icon, this.play_container],
    )
    // The listeners of the buttons inside still run, since an event reaches them before the
    // container.
    keepPresses(this.container)
    onButtonPress(this.close_icon, () => {
      // Called before hide, so the callback still finds is_play as it was at the click.
      this.#onClose?.()
      this.hide()
    })
    // Answers to the press itself, unlike the close button, which waits for the release.
    this.play_container.on('mousedown', this.#onPlay).on('touchstart', this.#onPlay)
    loader.add({
      url,
      on_success: ({ textures }) => {
        // The sheet may arrive after the dialog is gone.
        if (this.container.destroyed) return
        this.close_icon.texture = textures[texture_name.close_icon] ?? Texture.EMPTY
        this.play_idle_icon.texture = textures[texture_name.play_idle_icon] ?? Texture.EMPTY
        this.playing_icon.texture = textures[texture_name.playing_icon] ?? Texture.EMPTY
        // The icons had no size until now, and their places depend on it.
        this.set_icon_position()
        app.render()
      },
    })
  }

  set_parent(parent: Container): void {
    parent.addChild(this.container)
  }

  /** The callback hears that the user closes it. */
  show(
    { src, dst }: { src: string; dst: string },
    origin_title: string,
    translation_title: string,
    on_close?: () => void,
  ): void {
    const view = this.app.get_app_view_size()
    const width = view.width - 2 * DIALOG_MARGIN
    const wrapWidth = width - 2 * (DIALOG_PADDING + TEXT_PADDING)
    // Each part gets half of what is left: a view 794 high gives (794 - 194) / 2 = 300. With both
    // parts full, the dialog is 770 high, which is the view less its two margins.
    const room = (view.height - STATIC_HEIGHT) / 2
    this.#onClose = on_close
    // Brings back the plain text and removes the scrollbar of the last translation before the new
    // one is measured.
    this.hide_scrollbar()
    this.origin_title.text = origin_title
    this.origin_text.text = src
    this.translation_title.text = translation_title
    this.translation_text.text = dst

    const origin = layOut(this.origin_title, this.origin_text, TEXT_TITLE_PADDING, wrapWidth)
    const originHeight = Math.min(origin, room)
    // The gap is split by the line. An origin 100 high puts the line at 185 and the title of the
    // translation at 205; with a translation of 80, the dialog becomes 350 high.
    const lineY = originHeight + DIALOG_PADDING + FROM_TO_MARGIN / 2
    const translationY = lineY + DIALOG_PADDING
    const translation = layOut(
      ...[this.translation_title, this.translation_text, translationY, wrapWidth],
    )
    const translationHeight = Math.min(translation, room)
    // Laid out a second time in a narrower column, so that the scrollbar fits beside the text: in
    // a view 400 wide, lines shrink from 316 to 304.
    if (translation > room) this.draw_scroll_box(wrapWidth - SCROLLBAR_WIDTH, translationY + room)

    const height = 2 * DIALOG_PADDING + originHeight + FROM_TO_MARGIN + translationHeight
    // Only now, as it reads the places and sizes of both titles.
    this.draw_background(width, height, lineY)
    this.container.position.set(
      DIALOG_MARGIN - view.width / 2,
      view.height / 2 - height - DIALOG_MARGIN,
    )
    this.set_icon_position()
    this.container.visible = true
    this.app.render()
  }

  /**
   * For the owner as well as the close button; on_close isn't called from here.
   */
  hide(): void {
    this.container.visible = false
    this.set_play_state(false)
  }

  /**
   * Changes the look only and fires nothing, so the owner can call it in answer to the event.
   */
  set_play_state(is_play: boolean): void {
    this.is_play = is_play
    this.playing_icon.visible = is_play
    this.play_idle_icon.visible = !is_play
    this.app.render()
  }

  set_play_icon_visible(visible: boolean): void {
    this.play_container.visible = visible
    this.app.render()
  }

  destroy(): void {
    this.hide_scrollbar()
    this.container.destroy({ children: true })
  }

  draw_background(width: number, height: number, lineY: number): void {
    this.#background.clear()
    // The shadow comes first, so that the fill covers its inner part.
    drawBoxShadow(this.#background, this.app, { width, height }, BACKGROUND_RADIUS)
    this.#background
      .roundRect(0, 0, width, height, BACKGROUND_RADIUS)
      .fill(0xffffff)
      .stroke({ width: 2, color: 0xd9d6ce })
      .moveTo(0, lineY)
      .lineTo(width, lineY)
      .stroke({ width: 2, color: 0x000000, alpha: 0.1 })
    for (const title of [this.origin_title, this.translation_title]) {
      // A box around each title, 5 wider on every side: a title of 40 by 20 at (20, 15) gets a box
      // of 50 by 30 at (15, 10).
      const [x, y] = [title.x - BACKGROUND_PADDING, title.y - BACKGROUND_PADDING]
      const [w, h] = [title.width + 2 * BACKGROUND_PADDING, title.height + 2 * BACKGROUND_PADDING]
      this.#background.roundRect(x, y, w, h, 1.6).fill(0xe2e2e2)
    }
  }

  /** Lets the translation scroll between its start and the bottom. */
  draw_scroll_box(width: number, bottom: number): void {
    const text = this.translation_text
    // The title has already taken its part of the room, so less than the room is left for the
    // text.
    const height = bottom - text.y
    text.style.wordWrapWidth = width
    // Stays in place while the lines move behind it.
    this.#mask.clear().rect(text.x, text.y, width, height).fill(0xffffff)
    this.#mask.visible = true
    this.#shownLines.mask = this.#mask
    this.#shownLines.visible = true
    // Not drawn any more, but it keeps its size and its y, from which the scrolled distance is
    // read.
    text.renderable = false
    this.#scrollbar = new StageScrollbar(this.app)
    this.#scrollbar.draw_scroll_bar(text, text.y, height, SCROLLBAR_WIDTH)
    // Measured once, after the wrap width has changed, and kept for all scrolling. The node that
    // shows the lines doesn't wrap, so they can't break a second time.
    const { lines, lineHeight } = CanvasTextMetrics.measureText(text.text, text.style)
    const top = text.y
    const showLines = () => {
      // The number of lines that have gone completely above the top. Scrolled by 70 with lines of
      // 30, this is 2.
      const first = Math.floor((top - text.y) / lineHeight)
      // Two lines more than fit: one for the line cut at the top, one for the fraction that slice
      // drops. A height of 200 with lines of 30 shows eight lines from index 2 on.
      this.#shownLines.text = lines.slice(first, first + height / lineHeight + 2).join('\n')
      // Moves with the hidden text, but starts at the first line shown: in the same example 10
      // above the top, where the mask cuts it.
      this.#shownLines.y = text.y + first * lineHeight
    }
    this.#scrollbar.on_scroll = showLines
    showLines()
  }

  /**
   * Does no harm without a scrollbar, so show and destroy call it in any case.
   */
  hide_scrollbar(): void {
    this.#shownLines.mask = null
    this.#shownLines.visible = false
    this.#mask.visible = false
    this.translation_text.renderable = true
    this.#scrollbar?.destroy()
    this.#scrollbar = undefined
  }

  set_icon_position(): void {
    const width = this.app.get_app_view_size().width - 2 * DIALOG_MARGIN
    const title = this.translation_title
    this.close_icon.position.set(width - this.close_icon.width - DIALOG_PADDING, DIALOG_PADDING)
    // Behind the title and level with its middle, so it has to be set again whenever the title
    // changes.
    this.play_container.position.set(
      title.x + title.width + PLAY_ICON_MARGIN,
      title.y + (title.height - this.play_container.height) / 2,
    )
  }

  /** Its owner speaks, or falls silent. */
  readonly #onPlay = () => {
    // The event carries the state before the click: false asks the owner to start, true to stop.
    const { is_play, translation_text } = this
    this.events.fire('translate_dialog_btn:click', { text: translation_text.text, is_play })
    this.set_play_state(!is_play)
  }
}

/** Gives the height of both. */
function layOut(title: Text, text: Text, y: number, wrapWidth: number): number {
  title.y = y
  text.y = y + title.height + TITLE_TEXT_MARGIN
  // Set before the height is read, which depends on the line breaks. A title of 20 and a text of
  // 60 give 20 + 10 + 60 = 90.
  text.style.wordWrapWidth = wrapWidth
  return title.height + TITLE_TEXT_MARGIN + text.height
}
