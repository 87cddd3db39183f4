/*
 * Draws a ruled coordinate system around the stage's centre and keeps it fitted to the view. The
 * constructor draws it all at once, though hidden, and each resize destroys the children and draws
 * new ones into the same container, which so keeps its parent, place and visibility. Lines go in
 * first, so that numbers and arrows lie over them.
 */
import { Container, Graphics, Text, type TextStyleOptions } from 'pixi.js'

import { clamp_range, type Size } from '#stage/geometry.ts'
import type { StageApp } from '#stage/stageApp.ts'

import { onStageResize } from './stageSize.ts'
import { GRID_LABEL_SHADOW_TEXT_STYLE, GRID_LABEL_TEXT_STYLE } from './textStyles.ts'

const LINE_SPACING = 20
/**
 * Has to be a multiple of the line spacing: with lines every 30, the first strong one would come
 * at 300.
 */
const MAJOR_STEP = 100
const LABEL_ALPHA = 0.8

const AXIS = { width: 2, color: 0xd8d8d8, alpha: 0.7 }
const MAJOR_LINE = { width: 2, color: 0xe6e6e6, alpha: 0.4 }
const MINOR_LINE = { width: 2, color: 0xe6e6e6, alpha: 0.15 }

/** Lines, axes and numbers over the whole stage, in its own units. */
export class StageGrid {
  readonly app: StageApp
  readonly grid = new Container({ label: 'grid', visible: false, eventMode: 'none' })

  readonly #stopListening: () => void

  constructor(app: StageApp) {
    this.app = app
    this.init_grid(app.get_app_view_size())
    this.#stopListening = onStageResize(app, (size) => {
      for (const child of this.grid.removeChildren()) child.destroy()
      this.init_grid(size)
    })
  }

  set_parent(parent: Container): void {
    parent.addChild(this.grid)
  }

  set_visible(visible: boolean): void {
    this.grid.visible = visible
    this.app.render()
  }

  /** Never below the scenes. */
  set_z_index(index: number): void {
    const { parent } = this.grid
    // With five children, index 9 becomes 4 and index 0 becomes 1.
    parent?.setChildIndex(this.grid, clamp_range(1, parent.children.length - 1, index))
  }

  destroy(): void {
    this.#stopListening()
    this.grid.destroy({ children: true })
  }

  init_grid({ width, height }: Size): void {
    // The origin is in the middle: a view of 960 by 720 reaches 480 to the right and 360 down.
    const [right, bottom] = [width / 2, height / 2]
    this.draw_grid_lines(right, bottom)
    this.label_axis_numbers(right, bottom)
    this.draw_axis_arrows(right, bottom)
    this.#write('X', right - 18, -26)
    this.#write('Y', 10, 10 - bottom)
  }

  draw_grid_lines(right: number, bottom: number): void {
    const lines = new Graphics()
    for (let y = 0; y < bottom; y += LINE_SPACING) {
      for (const at of [y, -y]) lines.moveTo(-right, at).lineTo(right, at).stroke(styleOf(y))
    }
    for (let x = 0; x < right; x += LINE_SPACING) {
      for (const at of [x, -x]) lines.moveTo(at, -bottom).lineTo(at, bottom).stroke(styleOf(x))
    }
    this.grid.addChild(lines)
  }

  /** Each right of and below the point that it names. */
  label_axis_numbers(right: number, bottom: number): void {
    this.#write('0', 5, 5)
    for (let y = MAJOR_STEP; y < bottom; y += MAJOR_STEP) {
      // The renderer's y grows downwards, the grid's numbers upwards: 100 is written at -95 and
      // -100 at 105.
      this.#write(`${y}`, 5, 5 - y)
      this.#write(`${-y}`, 5, 5 + y)
    }
    for (let x = MAJOR_STEP; x < right; x += MAJOR_STEP) {
      this.#write(`${x}`, 5 + x, 5)
      this.#write(`${-x}`, 5 - x, 5)
    }
  }

  draw_axis_arrows(right: number, bottom: number): void {
    const arrows = new Graphics()
      .poly([right - 10, 5, right, 0, right - 10, -5])
      .poly([-5, 10 - bottom, 0, -bottom, 5, 10 - bottom])
      .fill(AXIS.color)
    this.grid.addChild(arrows)
  }

  /** Twice, to be read on any ground. */
  #write(text: string, x: number, y: number): void {
    const label = (style: TextStyleOptions, top: number) =>
      new Text({ text, style, x, y: top, alpha: LABEL_ALPHA })
    // The white copy is added last and so covers the black one, which shows as a rim above it.
    this.grid.addChild(label(GRID_LABEL_TEXT_STYLE, y), label(GRID_LABEL_SHADOW_TEXT_STYLE, y + 1))
  }
}

function styleOf(place: number): typeof AXIS {
  // Must come first: 0 leaves no remainder either and would pass for a major line. 200 is major,
  // 220 minor.
  if (place === 0) return AXIS
  return place % MAJOR_STEP ? MINOR_LINE : MAJOR_LINE
}
