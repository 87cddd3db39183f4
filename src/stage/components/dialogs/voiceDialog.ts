/*
 * Draws the dialog for voice input and reports what the user does, as events on the bus. The owner
 * answers with show, set_state, set_content and the like; what a state looks like is left to a
 * view object, which is replaced when the voice type changes. Layout goes through place, which
 * computes all positions from the stored stage size and the extra height, so whatever changes one
 * of these or the width of a button has to call it again. Icons come later than the dialog, and
 * the icon last asked for is remembered until then.
 */
import { Container, Graphics, Rectangle, Sprite, Text, Texture } from 'pixi.js'

import type { Size } from '#stage/geometry.ts'
import type { StageApp } from '#stage/stageApp.ts'
import type { StageEvents } from '#stage/stageEvents.ts'
import { VoiceType } from '#stage/stageTypes.ts'

import { drawBoxShadow, setDropShadow } from '../dropShadow.ts'
import { fitText } from '../fitText.ts'
import type { ResourceLoaderQueue } from '../resourceLoaderQueue.ts'
import { onStageResize } from '../stageSize.ts'
import { VOICE_BUTTON_TEXT_STYLE, VOICE_CONTENT_TEXT_STYLE } from '../textStyles.ts'
import { onButtonPress } from './dialogButton.ts'
import { VoiceDialogView, type VoiceTextRecord } from './voiceViews.ts'
import {
  type CountdownOptions,
  formatSeconds,
  PlayerVolumePanel,
  RecorderVolumePanel,
} from './volumePanels.ts'

/**
 * The name of the icon is also the type that a click on the central button reports.
 */
export type CentralIcon =
  | 'recorder_btn'
  | 'terminate_btn'
  | 'recognize_btn'
  | 'play_btn'
  | 'stop_btn'

export interface VoiceDialogOptions {
  /** Of a sprite sheet with these icons. */
  url: string
  texture_name: Record<CentralIcon | 'close_btn' | 'loading_icon', string>
  text_record: VoiceTextRecord
  countdown_opt: CountdownOptions
}

const MARGIN = 16
const HEIGHT = 254
const TEXT_Y = 47
const LINE_HEIGHT = 26
/** Of three lines, above the buttons. */
const TEXT_HEIGHT = 3 * LINE_HEIGHT
const SIDE_BUTTON_MARGIN = 46
/** At least, to the edge of the dialog. */
const BUTTON_MARGIN = 12

const RADIUS = 6
/**
 * Of the dialog itself; the icons have their own, in their own colours.
 */
const DIALOG_SHADOW = { color: 0x000000, alpha: 0.5, distance: 2 }
const iconShadow = (color: number, blur: number) => ({
  ...{ color, blur },
  ...{ alpha: 0.22, distance: 3, angle: 90 },
})
const ICON_SHADOWS = {
  recorder_btn: iconShadow(0xff4455, 5),
  terminate_btn: iconShadow(0xf06060, 5),
  play_btn: iconShadow(0x13d18b, 7),
  stop_btn: iconShadow(0x13d18b, 7),
  recognize_btn: undefined,
}

/**
 * Fifty steps of 0.05 radians make 2.5 radians a second, so a full turn takes about two and a half
 * seconds.
 */
const SPIN_INTERVAL_MS = 20
const SPIN = 0.05

/** Buttons, texts and volume for voice input. Its owner hears the clicks, records, and sets the state. */
export class VoiceDialog {
  readonly app: StageApp
  readonly events: StageEvents
  readonly container = new Container({
    label: 'voice_dialog',
    visible: false,
    eventMode: 'static',
  })
  readonly close_button = new Sprite({ anchor: 0.5, scale: 0.16 })
  readonly central_button = new Sprite({ anchor: 0.5, scale: 0.56 })
  readonly confirm_button = new Text({
    style: { ...VOICE_BUTTON_TEXT_STYLE, fill: 0x297eff },
    anchor: 0.5,
    cursor: 'pointer',
  })
  readonly cancel_button = new Text({
    style: VOICE_BUTTON_TEXT_STYLE,
    anchor: 0.5,
    cursor: 'pointer',
  })
  readonly content = new Text({ style: VOICE_CONTENT_TEXT_STYLE, anchor: 0.5 })
  readonly loading_icon = new Sprite({ anchor: 0.5, scale: 0.15, visible: false })
  readonly recorder_panel: RecorderVolumePanel
  readonly player_panel: PlayerVolumePanel
  /**
   * Kept here rather than in the view, so that it outlives a change of the view.
   */
  state = 'init'
  readonly #background = new Graphics()
  readonly #stopListening: () => void
  #texts: VoiceTextRecord
  #size: Size
  /** For a long text. */
  #extraHeight = 0
  /**
   * Created before the body of the constructor runs: app, events and the panels aren't set at that
   * moment, so the view's constructor can't use them yet.
   */
  #view = new VoiceDialogView(this, VoiceType.RECOGNITION)
  /**
   * Set by the first show and left so by hide. Until then, set_state only remembers the state.
   */
  #isMounted = false
  /**
   * The icon that is wanted, whether its texture has come or not.
   */
  #icon: CentralIcon = 'recorder_btn'
  #icons: Partial<Record<CentralIcon, Texture>> = {}
  #spinTimer: ReturnType<typeof setInterval> | undefined

  constructor(
    { url, texture_name, text_record, countdown_opt }: VoiceDialogOptions,
    app: StageApp,
    loader: ResourceLoaderQueue,
    events: StageEvents,
  ) {
    this.app = app
    this.events = events
    this.#texts = text_record
    // Needed by place, which runs before the first resize.
    this.#size = app.get_app_view_size()
    const { countdown_prefix: prefix, countdown_suffix: suffix } = text_record
    // The panel only tells that the time is up; the event passes this on to the owner.
    this.recorder_panel = new RecorderVolumePanel(app, { ...countdown_opt, prefix, suffix }, () =>
      events.fire('voice_dialog:recorder_time_up'),
    )
    this.player_panel = new PlayerVolumePanel(app)
    this.container.addChild(
      ...[this.#background, this.recorder_panel.container, this.player_panel.container],
      ...[this.content, this.loading_icon, this.close_button, this.central_button],
      ...[this.confirm_button, this.cancel_button],
    )
    this.#listenTo(this.close_button, [0.4, 0.3], () => 'close_btn')
    // Looked up at the release, so the click reports the icon shown at that time, and nothing
    // while it has no texture.
    this.#listenTo(this.central_button, [1, 0.7], () => this.#icons[this.#icon] && this.#icon)
    this.#listenTo(this.confirm_button, [1, 0.7], () => 'confirm_btn')
    this.#listenTo(this.cancel_button, [1, 0.7], () => 'cancel_btn')
    this.place()
    this.#stopListening = onStageResize(app, (size) => {
      this.#size = size
      // The extra height was computed for the old size. The dialog returns to its plain height,
      // and place fits the text into the room of three lines.
      this.#extraHeight = 0
      this.place()
    })
    loader.add({
      url,
      on_success: ({ textures }) => {
        if (this.container.destroyed) return
        // What remains after these two are the icons of the central button, under their own names.
        const { close_btn, loading_icon, ...icons } = texture_name
        this.close_button.texture = textures[close_btn] ?? Texture.EMPTY
        this.loading_icon.texture = textures[loading_icon] ?? Texture.EMPTY
        for (const [icon, name] of Object.entries(icons)) {
          this.#icons[icon as CentralIcon] = textures[name]
        }
        // Shows the icon that was asked for before the sheet came.
        this.show_icon(this.#icon)
        // The side buttons keep their distance from the central one, which has a width only now.
        this.place()
        app.render()
      },
    })
  }

  set_parent(parent: Container): void {
    parent.addChild(this.container)
  }

  /** In its first look; the state stays as it is. */
  show(type: VoiceType): void {
    if (type !== this.#view.type) {
      // The old view is taken down before the new one takes over the same nodes. With the same
      // type, the view is kept and mounted again.
      this.#view.dismount()
      this.#view = new VoiceDialogView(this, type)
    }
    this.#isMounted = true
    this.container.visible = true
    this.#view.mount()
  }

  hide(): void {
    this.container.visible = false
    this.#view.dismount()
    this.app.render()
  }

  /**
   * The state is stored in any case, but reaches the view only after the first show.
   */
  set_state(state: string): void {
    this.state = state
    if (this.#isMounted) this.#view.set_state(state)
  }

  get_state(): string {
    return this.state
  }

  get_visible(): boolean {
    return this.container.visible
  }

  /** The dialog grows upwards with a long text, as far as the view goes. */
  set_content(text: string): void {
    const wrapWidth = this.#width - 68
    // Estimates the lines beyond the second, at 10 pixels for a narrow letter and 20 for a wide
    // one. In a view 400 wide the text wraps at 300, or 30 narrow letters: 150 of them give 10 *
    // (150 - 60) / 300 = 3 lines, so 78 more pixels.
    const lines = (10 * (byteLength(text) - (2 * wrapWidth) / 10)) / wrapWidth
    this.content.text = text
    // The text before it may have been written smaller.
    this.content.style.wordWrapWidth = wrapWidth
    // The height is measured next, and at a smaller scale it would come out too low.
    this.content.scale.set(1)
    // Wide letters need more than the estimate.
    const missing = Math.max(Math.ceil(lines * LINE_HEIGHT), this.content.height - TEXT_HEIGHT)
    // What the view has left above the plain dialog: 600 - 32 - 254 = 314. A short text gives a
    // negative need, which counts as 0.
    const free = this.#size.height - 2 * MARGIN - HEIGHT
    this.write(text, Math.max(0, Math.min(missing, free)))
  }

  /**
   * Without an extra height, the dialog shrinks back to its plain size, whatever text stood there
   * before.
   */
  write(text: string, extraHeight = 0): void {
    this.content.text = text
    this.#extraHeight = extraHeight
    this.place()
    this.app.render()
  }

  set_text_record(texts: VoiceTextRecord): void {
    this.#texts = texts
    // The countdown keeps its own copy of these two texts, so it must be told as well.
    this.set_recorder_countdown_warning_text(texts.countdown_prefix, texts.countdown_suffix)
    this.#view.update_texts(this.state)
    this.app.render()
  }

  get_text_record(): VoiceTextRecord {
    return this.#texts
  }

  set_voice_record_duration(seconds: number): void {
    this.player_panel.counter.text.text = formatSeconds(seconds)
    this.app.render()
  }

  set_recorder_countdown_warning_text(prefix: string, suffix: string): void {
    Object.assign(this.recorder_panel.countdown, { prefix, suffix })
  }

  get_painter(): VoiceDialogView {
    return this.#view
  }

  destroy(): void {
    // Dismounts the view while its nodes still exist.
    this.hide()
    this.#stopListening()
    this.container.destroy({ children: true })
  }

  /** Until the icons have come, the button is blank and tells nothing. */
  show_icon(icon: CentralIcon): void {
    // Remembered even without a texture, for the sheet to fill in when it loads.
    this.#icon = icon
    this.central_button.texture = this.#icons[icon] ?? Texture.EMPTY
    setDropShadow(this.central_button, this.app, this.#icons[icon] && ICON_SHADOWS[icon])
  }

  set_loading(isLoading: boolean): void {
    // Also when loading starts again, or two timers would turn the icon at double speed.
    clearInterval(this.#spinTimer)
    this.loading_icon.visible = isLoading
    if (!isLoading) return
    this.#spinTimer = setInterval(() => {
      this.loading_icon.rotation += SPIN
      this.app.render()
    }, SPIN_INTERVAL_MS)
  }

  place(): void {
    const { width: viewWidth, height: viewHeight } = this.#size
    const width = this.#width
    const height = HEIGHT + this.#extraHeight
    // The lower edge stays 16 above that of the view, so extra height moves the top up.
    this.container.position.set(MARGIN - viewWidth / 2, viewHeight / 2 - MARGIN - height)
    // Presses above the dialog don't reach the actors either.
    this.container.hitArea = new Rectangle(0, height - viewHeight, viewWidth, viewHeight)
    this.#background.clear()
    drawBoxShadow(this.#background, this.app, { width, height }, RADIUS, DIALOG_SHADOW)
    this.#background.roundRect(0, 0, width, height, RADIUS).fill(0xffffff)
    this.close_button.position.set(width - 32, 30)

    const [x, y] = [width / 2, height - 94]
    const { central_button, cancel_button, confirm_button, content, loading_icon } = this
    // From the middle of the central button to the gap beside it. With a button 80 wide this is
    // 86. In a dialog 368 wide, a side button of 60 would sit 146 from the middle, but is held at
    // 142, so that it ends 12 before the edge.
    const side = central_button.width / 2 + SIDE_BUTTON_MARGIN
    central_button.position.set(x, y)
    // Never beyond the dialog's edge.
    const sideOf = (button: Text) =>
      Math.min(side + button.width, x - BUTTON_MARGIN - button.width / 2)
    cancel_button.position.set(x - sideOf(cancel_button), y)
    confirm_button.position.set(x + sideOf(confirm_button), y)
    // Fitted before it is placed, since the places of the text and of the loading icon use its
    // final size.
    fitText(content, { width: width - 68, height: TEXT_HEIGHT + this.#extraHeight })
    // The anchor is in the middle, so half the height keeps the top at 47 for one line as for
    // many.
    content.position.set(x, TEXT_Y + content.height / 2)
    loading_icon.position.set(
      x - content.width / 2 - 10 - loading_icon.width / 2,
      TEXT_Y + content.height / 2,
    )
    this.recorder_panel.place(x, y, central_button.width + 40, width - 2 * BUTTON_MARGIN)
    this.recorder_panel.counter.text.position.set(x, TEXT_Y + LINE_HEIGHT / 2)
    // Beside the close button.
    this.player_panel.place(x, 33, width - 2 * 48)
  }

  get #width(): number {
    return this.#size.width - 2 * MARGIN
  }

  #listenTo(
    button: Container,
    [alpha, hoverAlpha]: [alpha: number, hoverAlpha: number],
    findType: () => string | undefined,
  ): void {
    // Makes a listener for each of the two values; the one for pointerout restores the value set
    // below.
    const fade = (to: number) => () => {
      button.alpha = to
      this.app.render()
    }
    button.alpha = alpha
    button.on('pointerover', fade(hoverAlpha)).on('pointerout', fade(alpha))
    onButtonPress(button, () => {
      // Asked at each click, as the central button changes its meaning; without a type, no event
      // is fired.
      const type = findType()
      if (type) this.events.fire('voice_dialog_btn:click', { type })
    })
  }
}

/** As wide as two Latin letters counts what is no Latin letter. */
const byteLength = (text: string): number =>
  Array.from({ length: text.length }, (_, index) => text.charCodeAt(index)).reduce(
    (length, code) => length + (code > 127 || code === 94 ? 2 : 1),
    0,
  )
