import type { Graphics, Sprite, Text } from 'pixi.js'

import type { Point } from '#stage/geometry.ts'
import { VariableTheme } from '#stage/stageTypes.ts'

import {
  VARIABLE_ICON_VALUE_TEXT_STYLE,
  VARIABLE_PLAIN_VALUE_TEXT_STYLE,
  VARIABLE_VALUE_TEXT_STYLE,
} from '../textStyles.ts'

/** What a variable monitor shows; each theme places it in its own way. */
interface VariableParts {
  frame: Graphics
  value: Text
  variable_name: Text
  prefix: Text
  icon: Sprite
}

/** One theme's look. It takes the parts over from the theme before. */
export interface VariablePainter {
  /** How far the grip lies inside the monitor's corner. */
  readonly scale_btn_margin: Point
  /** Places the parts by their widths, and draws the frame. */
  repaint: () => void
}

export function paintVariable(theme: VariableTheme, parts: VariableParts): VariablePainter {
  switch (theme) {
    case VariableTheme.DEFAULT_WITH_ICON:
      return new VariableWithIconView(parts)
    case VariableTheme.ICON:
      return new VariableIconView(parts)
    case VariableTheme.PLAIN_TEXT:
      return new VariablePlainTextView(parts)
    default:
      return new VariableDefaultView(parts)
  }
}

const PADDING = 10
const BORDER_RADIUS = 11
const VALUE_MARGIN = 10
const TEXT_TOP = 15

/** An orange frame with the name, and a white field with the value. */
class VariableDefaultView implements VariablePainter {
  readonly scale_btn_margin = { x: 6, y: 6 }
  protected readonly parts: VariableParts
  protected prefix_left = PADDING
  protected name_left = PADDING

  constructor(parts: VariableParts) {
    this.parts = parts
    parts.variable_name.visible = true
    parts.icon.visible = false
    parts.value.style = VARIABLE_VALUE_TEXT_STYLE
  }

  repaint(): void {
    const { frame, value, variable_name, prefix } = this.parts
    prefix.visible = prefix.text !== ''
    prefix.position.set(this.prefix_left, TEXT_TOP)
    const nameLeft = prefix.visible ? this.prefix_left + prefix.width : this.name_left
    variable_name.position.set(nameLeft, TEXT_TOP)
    const left = nameLeft + variable_name.width + 2 * VALUE_MARGIN
    value.position.set(left, TEXT_TOP)
    const { width, height } = value
    frame
      .clear()
      .roundRect(0, 0, left + width + 2 * VALUE_MARGIN, height + 30, BORDER_RADIUS)
      .fill(0xffad48)
      .roundRect(left - VALUE_MARGIN, PADDING, width + 2 * VALUE_MARGIN, height + 10, BORDER_RADIUS)
      .fill(0xffffff)
  }
}

class VariableWithIconView extends VariableDefaultView {
  protected override prefix_left = 45
  protected override name_left = 35

  constructor(parts: VariableParts) {
    super(parts)
    showIcon(parts.icon, 20, { x: 10, y: 17 })
  }
}

const ICON_SIZE = 63

/** A large icon, and the value on a bar that comes out from behind it. */
class VariableIconView implements VariablePainter {
  readonly scale_btn_margin = { x: 8, y: 15 }
  readonly #parts: VariableParts

  constructor(parts: VariableParts) {
    this.#parts = parts
    parts.prefix.visible = false
    parts.variable_name.visible = false
    parts.value.style = VARIABLE_ICON_VALUE_TEXT_STYLE
    showIcon(parts.icon, ICON_SIZE, { x: 0, y: 0 })
  }

  repaint(): void {
    const { frame, value } = this.#parts
    value.position.set(ICON_SIZE + VALUE_MARGIN, (ICON_SIZE - value.height) / 2)
    const quarter = ICON_SIZE / 4
    frame
      .clear()
      .roundRect(2 * quarter, quarter, ICON_SIZE + value.width, 2 * quarter, quarter)
      .fill({ color: 0x000000, alpha: 0.3 })
      .stroke({ color: 0xffffff, width: 2 })
  }
}

/** The value alone, in large letters. */
class VariablePlainTextView implements VariablePainter {
  readonly scale_btn_margin = { x: 8, y: 15 }

  constructor({ frame, value, variable_name, prefix, icon }: VariableParts) {
    frame.clear()
    for (const part of [variable_name, prefix, icon]) part.visible = false
    value.style = VARIABLE_PLAIN_VALUE_TEXT_STYLE
    value.position.set(0, 0)
  }

  repaint(): void {}
}

function showIcon(icon: Sprite, size: number, { x, y }: Point): void {
  icon.visible = true
  icon.position.set(x, y)
  // Set like this it stays for later pictures.
  icon.width = size
  icon.height = size
}
