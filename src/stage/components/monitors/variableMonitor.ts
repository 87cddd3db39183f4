/*
 * Shows a variable's name, value and optional prefix in one of several themes. The setters turn
 * what they get into text and pass it to #write, which keeps the whole text, shows a shortened one
 * and repaints if the size has changed. set_theme swaps the painter, which styles and places the
 * shared parts. The base class handles dragging and the grip; their ends are fired as events with
 * the monitor's id. The getters return the uncut texts, not what is on show.
 */
import { Container, type FederatedPointerEvent, Graphics, Sprite, Text } from 'pixi.js'

import { valueToText } from '#base/values.ts'
import type { Point } from '#stage/geometry.ts'
import type { StageApp } from '#stage/stageApp.ts'
import type { StageData } from '#stage/stageData.ts'
import type { StageEvents } from '#stage/stageEvents.ts'
import { DataWidgetType, VariableTheme } from '#stage/stageTypes.ts'

import { VARIABLE_NAME_TEXT_STYLE, VARIABLE_PREFIX_TEXT_STYLE } from '../textStyles.ts'
import { ResizableWidget } from './resizableWidget.ts'
import { paintVariable, type VariablePainter } from './variablePainters.ts'

interface ThemeOptions {
  theme: VariableTheme
  /** For the themes with an icon. */
  icon_texture_id?: string
}

export interface VariableMonitorOptions {
  theme_opt: ThemeOptions
  value: unknown
  variable_name: unknown
  prefix?: unknown
  /** In stage coordinates. */
  position: Point
  scale?: Point
}

/** Graphics cards don't draw pictures of any width. */
const MAX_SHOWN_LENGTH = 150

/** Shows what a variable holds, as its host tells it. */
export class VariableMonitor extends ResizableWidget {
  readonly type = DataWidgetType.VARIABLE
  readonly data: StageData
  readonly value = new Text()
  readonly variable_name = new Text({ style: VARIABLE_NAME_TEXT_STYLE })
  readonly prefix = new Text({ style: VARIABLE_PREFIX_TEXT_STYLE })
  readonly icon = new Sprite()
  readonly background = new Container()
  /**
   * Undefined until the first set_theme, which is why that call gets past its check for the same
   * theme.
   */
  theme: VariableTheme | undefined
  painter: VariablePainter | undefined
  readonly #frame = new Graphics()
  /** Uncut. */
  readonly #texts = { value: '', variable_name: '', prefix: '' }

  constructor(
    id: string,
    parent: Container,
    app: StageApp,
    events: StageEvents,
    data: StageData,
    options: VariableMonitorOptions,
  ) {
    super(id, parent, app, events)
    this.data = data
    const { value, variable_name, prefix, icon, background } = this
    background.addChild(this.#frame, value, variable_name, prefix, icon)
    this.container.addChild(background, this.scale_btn)
    this.set_resizable_part(background)
    this.add_listener('drag_end', () =>
      events.fire('variable:drag_end', {
        target_id: id,
        data: { position: this.get_position() },
      }),
    )
    // Reads both axes from the background instead of taking the number that comes with the event,
    // which is the horizontal scale alone.
    this.add_resizable_event_listener('scale_btn_drag_end', () => {
      const { x, y } = background.scale
      events.fire('variable_scale_btn:drag_end', { target_id: id, data: { scale: { x, y } } })
    })
    // The texts come before the theme: without a painter #repaint only moves the grip, and
    // set_theme then lays everything out once.
    this.set_value(options.value)
    this.set_variable_name(options.variable_name)
    this.set_prefix(options.prefix)
    this.set_position(options.position.x, options.position.y)
    // Set before the theme, so that the grip is placed by the final scale.
    if (options.scale) background.scale.copyFrom(options.scale)
    this.set_theme(options.theme_opt)
  }

  set_value(value: unknown): void {
    this.#write('value', value)
  }

  get_value(): string {
    return this.#texts.value
  }

  set_variable_name(name: unknown): void {
    this.#write('variable_name', name)
  }

  get_variable_name(): string {
    return this.#texts.variable_name
  }

  /** Only framed themes show a prefix. */
  set_prefix(prefix: unknown): void {
    this.#write('prefix', prefix)
  }

  get_prefix(): string {
    return this.#texts.prefix
  }

  /** Another icon for the same theme is not taken. */
  set_theme({ theme, icon_texture_id }: ThemeOptions): void {
    if (theme === this.theme) return
    this.theme = theme
    const hasIcon = theme === VariableTheme.DEFAULT_WITH_ICON || theme === VariableTheme.ICON
    // An id given with a theme that has no icon is ignored.
    if (hasIcon && icon_texture_id) this.set_icon_texture(icon_texture_id)
    const { value, variable_name, prefix, icon } = this
    const parts = { frame: this.#frame, value, variable_name, prefix, icon }
    // Creating the painter already changes styles and visibility of the parts, but their places
    // are settled by the repaint below.
    this.painter = paintVariable(theme, parts)
    // Has to be set before the repaint, which places the grip by it. The margin grows with the
    // scale: 6 at a scale of 2 puts the grip 12 inside the corner.
    this.scale_btn_margin = this.painter.scale_btn_margin
    this.#repaint()
  }

  get_theme(): VariableTheme | undefined {
    return this.theme
  }

  get_painter(): VariablePainter | undefined {
    return this.painter
  }

  set_icon_texture(texture_id: string): void {
    const texture = this.data.get_texture(texture_id)
    // When no texture is found, the picture shown so far stays.
    if (texture) this.icon.texture = texture
  }

  set_scale(scale: number): void {
    // Sets both axes alike, even if the options gave them different scales.
    this.background.scale.set(scale)
    this.set_scale_btn_position()
  }

  protected resize(event: FederatedPointerEvent): void {
    this.scale_to_pointer(event)
  }

  /**
   * The name picks both the stored text and the part of the same name, so the two sets of names
   * have to match.
   */
  #write(name: 'value' | 'variable_name' | 'prefix', value: unknown): void {
    const text = valueToText(value)
    // Compares whole texts, so a change beyond the cut is still stored for the getters.
    if (text === this.#texts[name]) return
    this.#texts[name] = text
    const part = this[name]
    const { width, height } = part
    // A text of 151 characters shows as 150 and the dots; one of 150 is left whole.
    part.text = text.length > MAX_SHOWN_LENGTH ? text.slice(0, MAX_SHOWN_LENGTH) + '...' : text
    // Height counts as well as width, since the frame is drawn around both. An equal size leaves
    // the layout valid.
    if (part.width !== width || part.height !== height) this.#repaint()
  }

  #repaint(): void {
    // The painter goes first, because the grip's place follows from the size it gives the
    // background.
    this.painter?.repaint()
    this.set_scale_btn_position()
  }
}
