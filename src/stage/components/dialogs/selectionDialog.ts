/*
 * Asks the user to pick one of up to four options, with an optional header above them. The
 * constructor builds the nodes once and measures them again at each change of the stage's size;
 * show then fills the same cells anew for each question and starts a slide that runs on the app's
 * frame callback. A release over a cell ends in select_item, which puts the panel below the view
 * and hands the index to the callback of the latest show. Positions count from the centre of the
 * stage, so its bottom edge is at half its height.
 */
import { Container, Graphics, Rectangle, Text } from 'pixi.js'

import type { Size } from '#stage/geometry.ts'
import type { StageApp } from '#stage/stageApp.ts'

import { drawBoxShadow } from '../dropShadow.ts'
import { fitText } from '../fitText.ts'
import { onStageResize } from '../stageSize.ts'
import { SELECTION_TEXT_STYLE } from '../textStyles.ts'
import { keepPresses, onButtonPress } from './dialogButton.ts'

const MARGIN = 10
const RECT_RADIUS = 9
/** On both sides of a text. */
const TEXT_MARGIN = 16
const MAX_SELECTIONS = 4
/** Of the view's height. */
const SELECTION_HEIGHT = 0.0888
const OUTLINE = { width: 2, color: 0xd8d8d8 }

/** Up to four options slide up from the bottom of the stage: the user picks one. */
export class SelectionDialog {
  /**
   * Needed beyond the constructor for the view's size, the frame callbacks and each render after a
   * change.
   */
  readonly app: StageApp
  readonly container = new Container({ label: 'selection_dialog', visible: false })
  readonly selection_container = new Container()
  readonly selection_header = new Container({ visible: false })
  /** Until the stage changes its size, options stand in one column. */
  is_landscape = false
  stage_width = 0
  stage_height = 0
  dialog_width = 0
  dialog_height = 0
  selection_width = 0
  selection_height = 0
  /** What the slide still has to go. */
  distance = 0
  readonly #panel = new Graphics()
  /**
   * Made once and used again for each question. A question may have no more options than there are
   * cells, for show doesn't add any.
   */
  readonly #cells = Array.from({ length: MAX_SELECTIONS }, () => new SelectionCell())
  readonly #headerText = new Text({
    style: SELECTION_TEXT_STYLE,
    anchor: { x: 0, y: 0.5 },
    x: TEXT_MARGIN,
  })
  readonly #headerPanel = new Graphics()
  readonly #stopListening: () => void
  #onComplete: ((index: number) => void) | undefined

  constructor(app: StageApp) {
    this.app = app
    // The header's shadow lies below the panel.
    this.container.addChild(this.selection_header, this.selection_container)
    this.selection_container.addChild(this.#panel, ...this.#cells)
    this.selection_header.addChild(this.#headerPanel, this.#headerText)
    this.#measure(app.get_app_view_size())
    this.#stopListening = onStageResize(app, (size) => {
      // Must be set before measuring, which halves the cells by it: a stage 800 wide leaves 780
      // for the dialog, so 390 for a cell in landscape and 780 otherwise.
      this.is_landscape = size.width > size.height
      this.#measure(size)
    })
    keepPresses(this.selection_container)
    // The press is tracked for the whole container, so the cell under the release counts, even if
    // the press began on another one. An index of -1 means that the release hit no cell.
    onButtonPress(this.selection_container, ({ target }) => {
      const index = this.#cells.indexOf(target as SelectionCell)
      if (index !== -1) this.select_item(index)
    })
  }

  set_parent(parent: Container): void {
    parent.addChild(this.container)
  }

  /** The callback takes the index of the option. An empty header isn't shown. */
  show(
    selections: readonly string[],
    header_text: string,
    on_complete?: (index: number) => void,
  ): void {
    const columns = this.is_landscape ? 2 : 1
    const roomIn = (width: number): Size => ({
      width: width - 2 * TEXT_MARGIN,
      height: this.selection_height,
    })
    // Replaces the callback of an earlier question, which then hears nothing more.
    this.#onComplete = on_complete
    // Rounded up, so that an odd option gets a row of its own: three options take two rows in two
    // columns.
    this.dialog_height = Math.ceil(selections.length / columns) * this.selection_height
    const size = { width: this.dialog_width, height: this.dialog_height }
    this.#panel.clear()
    drawBoxShadow(this.#panel, this.app, size, RECT_RADIUS)
    this.#panel
      .roundRect(0, 0, this.dialog_width, this.dialog_height, RECT_RADIUS)
      .fill(0xffffff)
      .stroke(OUTLINE)
    this.#cells.forEach((cell, index) => {
      cell.visible = index < selections.length
      // Cells without an option are emptied as well as hidden.
      cell.text.text = selections[index] ?? ''
      fitText(cell.text, roomIn(this.selection_width))
      // A touch that picked an option leaves its cell highlighted, since only a touch that ends
      // elsewhere resets it.
      cell.highlight(false)
      // Row by row: in two columns, index 3 stands in the second column of the second row.
      cell.x = (index % columns) * this.selection_width
      cell.y = Math.floor(index / columns) * this.selection_height
    })
    this.#headerText.text = header_text
    fitText(this.#headerText, roomIn(this.dialog_width))
    this.selection_header.visible = header_text !== ''
    this.selection_header.y = -this.selection_height
    // Starts with its top at the lower edge of the view, just out of sight; the slide lifts it by
    // its height and the margin.
    this.container.position.set(MARGIN - this.stage_width / 2, this.stage_height / 2)
    this.container.visible = true
    this.distance = this.dialog_height + MARGIN
    this.app.add_frame_callback(this.pop_selection)
    this.app.render()
  }

  /**
   * Leaves the callback uncalled. A slide that is still under way runs out unseen.
   */
  hide(): void {
    this.container.visible = false
    this.app.render()
  }

  get_width(): number {
    return this.dialog_width
  }

  destroy(): void {
    // A later frame would move a container that is already destroyed.
    this.app.remove_frame_callback(this.pop_selection)
    this.#stopListening()
    this.container.destroy({ children: true })
  }

  /** Out of sight first, for the callback may ask the next question. */
  select_item(index: number): void {
    this.app.remove_frame_callback(this.pop_selection)
    this.container.y = this.stage_height / 2
    // The header sticks out above the container's top, so it would still show at the lower edge of
    // the view.
    this.selection_header.visible = false
    this.app.render()
    this.#onComplete?.(index)
  }

  draw_header(): void {
    const size = { width: this.dialog_width, height: this.selection_height }
    this.#headerPanel.clear()
    drawBoxShadow(this.#headerPanel, this.app, size, 6)
    this.#headerPanel.roundRect(0, 0, size.width, size.height, 6).fill(0xffffff)
    this.#headerText.y = this.selection_height / 2
  }

  /** Fast at first, then slower. */
  readonly pop_selection = (): void => {
    // Tests for less than zero, too: the distance may be a fraction while steps are whole, so the
    // last step can go past it.
    if (this.distance <= 0) return this.app.remove_frame_callback(this.pop_selection)
    // A quarter of the rest, rounded up so that a short rest still gets done: 365.2 gives a step
    // of 92 and leaves 273.2.
    const step = Math.ceil(this.distance / 4)
    this.distance -= step
    this.container.y -= step
  }

  #measure({ width, height }: Size): void {
    this.stage_width = width
    this.stage_height = height
    this.dialog_width = width - 2 * MARGIN
    this.selection_width = this.is_landscape ? this.dialog_width / 2 : this.dialog_width
    this.selection_height = SELECTION_HEIGHT * height
    // Cells and header are drawn from the sizes above, so these come first.
    for (const cell of this.#cells) cell.draw(this.selection_width, this.selection_height)
    this.draw_header()
  }
}

/**
 * One option. Its frame and its highlight lie on each other, and just one of them shows at a time.
 */
class SelectionCell extends Container {
  readonly text = new Text({ style: { ...SELECTION_TEXT_STYLE, align: 'center' }, anchor: 0.5 })
  readonly #frame = new Graphics()
  readonly #highlight = new Graphics()

  constructor() {
    super({ eventMode: 'static', cursor: 'pointer' })
    this.addChild(this.#frame, this.#highlight, this.text)
    this.on('touchstart', () => this.highlight(true)).on('mouseover', () => this.highlight(true))
    this.on('mouseout', () => this.highlight(false))
    // A finger that is lifted elsewhere sends no mouseout.
    this.on('touchendoutside', () => this.highlight(false))
  }

  draw(width: number, height: number): void {
    const rectangle = (shape: Graphics) => shape.clear().roundRect(0, 0, width, height, RECT_RADIUS)
    rectangle(this.#frame).fill(0xffffff).stroke(OUTLINE)
    rectangle(this.#highlight).fill(0x297eff)
    this.text.position.set(width / 2, height / 2)
    // The whole cell takes presses, whichever of its two shapes is visible.
    this.hitArea = new Rectangle(0, 0, width, height)
  }

  highlight(isOn: boolean): void {
    this.#frame.visible = !isOn
    this.#highlight.visible = isOn
    this.text.style.fill = isOn ? 'white' : 'black'
  }
}
