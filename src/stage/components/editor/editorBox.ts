/*
 * Builds and draws the transform box: a white frame, three corner handles, a dot for the rotation
 * centre, and the cursor pictures and value shown at the pointer. The constructor builds the
 * display tree once; set_textures() fills in the pictures later, and draw_editor() fits everything
 * to a target. All parts are children of one container that takes over the target's position and
 * rotation but not its scale, so lines and handles keep their thickness and size. Its origin is
 * the middle of the frame, and sizes are therefore laid out in both directions from 0. Nothing
 * here renders or handles pointer events.
 */
import { Container, type Filter, Graphics, Rectangle, Sprite, Text, Texture } from 'pixi.js'

import { type Point, rotate_point } from '#stage/geometry.ts'
import type { StageApp } from '#stage/stageApp.ts'
import { EditorButtonType } from '#stage/stageTypes.ts'

import { makeDropShadow } from '../dropShadow.ts'
import { nodeOf, type OutlineTarget } from '../outlineFollower.ts'
import { EDITOR_VALUE_TEXT_STYLE } from '../textStyles.ts'

export type EditorTarget = OutlineTarget

const BTN_SIZE = 32
/**
 * A smaller target gets a frame of this size, which keeps the 32 wide handles at the corners
 * apart.
 */
const MIN_EDITOR_BOX = 54
const BORDER_WIDTH = 3
const DISPLAY_WIDTH = 51
const DISPLAY_HEIGHT = 35
const DISPLAY_RADIUS = 6
const DISPLAY_OFFSET = 15
const ROTATION_CENTER_HIT_SIZE = 51

const SHADOW = { color: 0x212326, alpha: 0.3 }
/**
 * With distance 0 the shadow shows evenly on all sides of a line.
 */
const HALO = { ...SHADOW, blur: 0.5, distance: 0, angle: 0 }
const WHITE = 0xffffff

const ROTATION_CENTER_STYLES = {
  default: { outer_width: 0, shadow_width: 1, radius: 6 },
  active: { outer_width: 3, shadow_width: 1, radius: 6 },
  hover: { outer_width: 4, shadow_width: 2.5, radius: 8 },
}

/** What is drawn around a target: its frame, the handles, and what shows at the pointer. */
export class EditorBox {
  readonly app: StageApp
  readonly editor = new Container({ visible: false, eventMode: 'static' })
  readonly editor_box_border1 = new Graphics({ eventMode: 'none' })
  readonly editor_box_border2 = new Graphics({ eventMode: 'none' })
  /**
   * Draws nothing: it only catches the pointer inside the frame, through the hit area that
   * draw_editor() sets.
   */
  readonly editor_box = new Container({ eventMode: 'static' })
  readonly left_border = new Graphics()
  readonly right_border = new Graphics()
  readonly top_border = new Graphics()
  readonly bottom_border = new Graphics()
  readonly scale_btn = new Sprite({ label: EditorButtonType.SCALE_BTN, cursor: 'none' })
  readonly rotate_btn = new Sprite({ label: EditorButtonType.ROTATE_BTN, cursor: 'none' })
  readonly menu_btn = new Sprite({ label: EditorButtonType.MENU_BTN, cursor: 'pointer' })
  readonly rotation_center = new Graphics({
    label: EditorButtonType.ROTATION_CENTER,
    eventMode: 'none',
  })
  /**
   * Takes no events, so what it shows at the pointer doesn't cover the handles beneath.
   */
  readonly hover_container = new Container({ eventMode: 'none' })
  readonly cursor_scale = new Sprite({ anchor: 0.5, visible: false })
  readonly cursor_rotate = new Sprite({ anchor: 0.5, visible: false })
  readonly value_bar = new Container({ visible: false })
  readonly value = new Text({ style: EDITOR_VALUE_TEXT_STYLE, anchor: 0.5 })
  /**
   * The hot spot of the picture is at 8, 8; "auto" stands in if the picture can't be used.
   */
  readonly #moveCursor: string

  constructor(app: StageApp, cursor_move_url: string) {
    this.app = app
    this.#moveCursor = `url(${cursor_move_url}) 8 8, auto`
    this.editor.addChild(this.editor_box_border1, this.editor_box_border2, this.editor_box)
    // One filter serves all four borders. Without WebGL there is none, and draw_editor() draws two
    // outlines instead.
    const shadow = app.is_webgl() ? makeDropShadow(HALO) : undefined
    for (const border of this.#borders()) this.init_border_line(border, shadow)
    for (const button of [this.scale_btn, this.rotate_btn, this.menu_btn]) this.init_btn(button)
    // Added last, so that the centre dot and the pointer pictures lie above the frame and the
    // handles.
    this.editor.addChild(this.rotation_center, this.hover_container)
    const bar = new Graphics()
      .roundRect(0, 0, DISPLAY_WIDTH, DISPLAY_HEIGHT, DISPLAY_RADIUS)
      .fill(0x4a4a4a)
    this.value.position.set(DISPLAY_WIDTH / 2, DISPLAY_HEIGHT / 2)
    this.value_bar.addChild(bar, this.value)
    this.hover_container.addChild(this.cursor_scale, this.cursor_rotate, this.value_bar)
    const half = ROTATION_CENTER_HIT_SIZE / 2
    // A square from -25.5 to 25.5 around the dot, which itself has a radius of only 6 to 8. It
    // catches nothing while the dot's eventMode is 'none', as it is at first.
    this.rotation_center.hitArea = new Rectangle(-half, -half, 2 * half, 2 * half)
    this.rotation_center.cursor = this.#moveCursor
    this.set_box_cursor('move')
    this.draw_rotate_center('default')
  }

  /**
   * An arrow function in a field, so it can be handed on without losing its object.
   */
  readonly set_parent = (parent: Container): void => {
    parent.addChild(this.editor)
  }

  init_border_line(border: Graphics, shadow?: Filter): void {
    border.label = EditorButtonType.BORDER_LINE
    border.eventMode = 'static'
    if (shadow) border.filters = [shadow]
    this.editor.addChild(border)
  }

  init_btn(button: Sprite): void {
    // Nothing is drawn until set_textures() brings the pictures.
    button.texture = Texture.EMPTY
    button.setSize(BTN_SIZE)
    button.anchor.set(0.5)
    button.eventMode = 'static'
    this.editor.addChild(button)
  }

  /** The handles keep their size, whatever that of their pictures. */
  set_textures(frames: Record<string, Texture>, names: EditorPictures): void {
    // A frame that the sheet lacks becomes an empty picture instead of an error.
    const find = (name: keyof EditorPictures) => frames[names[name]] ?? Texture.EMPTY
    this.scale_btn.texture = find('scale_btn')
    this.rotate_btn.texture = find('rotation_btn')
    this.menu_btn.texture = find('menu_btn')
    this.cursor_scale.texture = find('cursor_scale')
    this.cursor_rotate.texture = find('cursor_rotate')
    // setSize() works out a scale from the present picture, so it has to follow the change: a
    // picture 64 wide gets the scale 0.5.
    for (const button of [this.scale_btn, this.rotate_btn, this.menu_btn]) button.setSize(BTN_SIZE)
  }

  /**
   * Needed again whenever the target's size or rotation changes; for a mere move
   * update_editor_position() is enough. A target 20 wide gets a frame 54 wide: left is -27, the
   * left border covers -30 to -27 and the right one 27 to 30.
   */
  draw_editor(target: EditorTarget): void {
    const node = nodeOf(target)
    const width = Math.max(node.width, MIN_EDITOR_BOX)
    const height = Math.max(node.height, MIN_EDITOR_BOX)
    const [left, top] = [-width / 2, -height / 2]
    this.update_editor_position(target)
    this.editor.rotation = node.rotation
    if (!this.app.is_webgl()) {
      // These lie beneath the white borders. The second line runs 2 outside the frame and is 3
      // wide, so it reaches 3.5 out and shows half a unit past the border.
      drawOutline(this.editor_box_border1, width + 2, height + 2)
      drawOutline(this.editor_box_border2, width + 4, height + 4)
    }
    this.editor_box.hitArea = new Rectangle(left, top, width, height)
    const [x, y] = [left - BORDER_WIDTH, top - BORDER_WIDTH]
    // The horizontal borders also cover the corners, which the vertical ones leave out.
    const length = width + 2 * BORDER_WIDTH
    drawBorder(this.left_border, x, top, BORDER_WIDTH, height)
    drawBorder(this.right_border, -left, top, BORDER_WIDTH, height)
    drawBorder(this.top_border, x, y, length, BORDER_WIDTH)
    drawBorder(this.bottom_border, x, -top, length, BORDER_WIDTH)
    // The middle of the border's thickness: for a width of 54 it is 28.5, between 27 and 30.
    const corner = { x: (width + BORDER_WIDTH) / 2, y: (height + BORDER_WIDTH) / 2 }
    this.scale_btn.position.set(corner.x, corner.y)
    this.rotate_btn.position.set(corner.x, -corner.y)
    this.menu_btn.position.set(-corner.x, -corner.y)
  }

  /** The middle of the box is that of the target's picture. */
  update_editor_position(target: EditorTarget): void {
    const { position, pivot, scale } = nodeOf(target)
    this.editor.position.copyFrom(position)
    // The editor isn't scaled as the target is, so the pivot must be given in scaled units: a
    // pivot of 10 at scale 2 becomes 20. The dot goes to the same point, which is where the
    // target's position lies.
    this.editor.pivot.set(pivot.x * scale.x, pivot.y * scale.y)
    this.rotation_center.position.copyFrom(this.editor.pivot)
  }

  draw_rotate_center(state: keyof typeof ROTATION_CENTER_STYLES): void {
    const { outer_width, shadow_width, radius } = ROTATION_CENTER_STYLES[state]
    const shape = this.rotation_center.clear()
    if (outer_width) {
      // For 'active' this is 6 + 1 + 3 = 10. The white ring covers 8.5 to 11.5, and the shadow,
      // drawn before it and 1 further out, reaches 12.5, so a rim of 1 stays visible.
      const ring = radius + shadow_width + outer_width
      shape.circle(0, 0, ring + shadow_width).stroke({ ...SHADOW, width: outer_width })
      shape.circle(0, 0, ring).stroke({ color: WHITE, width: outer_width })
    }
    shape.circle(0, 0, radius + shadow_width).stroke({ ...SHADOW, width: shadow_width })
    shape.circle(0, 0, radius).fill(WHITE)
  }

  set_btns_visible(visible: boolean): void {
    for (const button of [this.scale_btn, this.rotate_btn, this.menu_btn]) button.visible = visible
  }

  /** Of the frame and what is in it. */
  set_box_cursor(cursor: 'none' | 'move'): void {
    for (const node of [this.editor_box, ...this.#borders()]) {
      node.cursor = cursor === 'none' ? 'none' : this.#moveCursor
    }
  }

  /** Upright beside the pointer, however the box is turned. */
  update_value_bar(pointer: Point): void {
    const corner = { x: pointer.x + DISPLAY_OFFSET, y: pointer.y + DISPLAY_OFFSET }
    const { rotation } = this.editor
    // The pointer is in the editor's own coordinates. The offset is turned back by the editor's
    // rotation, which the editor then applies again, so the bar ends up 15 to the right and 15
    // below on the view.
    this.value_bar.position.copyFrom(rotate_point(corner, pointer, -rotation))
    this.value_bar.rotation = -rotation
  }

  #borders(): Graphics[] {
    return [this.left_border, this.right_border, this.top_border, this.bottom_border]
  }
}

/** Names of frames in the editor's sprite sheet. */
export interface EditorPictures {
  scale_btn: string
  rotation_btn: string
  menu_btn: string
  cursor_rotate: string
  cursor_scale: string
}

function drawOutline(shape: Graphics, width: number, height: number): void {
  shape
    .clear()
    .rect(-width / 2, -height / 2, width, height)
    .stroke({ color: 0x000000, alpha: 0.3, width: 3 })
}

/** A border can also be held a little to the left of it or above it. */
function drawBorder(shape: Graphics, x: number, y: number, width: number, height: number): void {
  // A width equal to BORDER_WIDTH marks a vertical border. Horizontal ones can't be mistaken for
  // it, being at least 54 + 6 = 60 long. The hit area is twice as thick as the line: for a left
  // border drawn from -30 to -27 it spans -33 to -27.
  shape.clear().rect(x, y, width, height).fill(WHITE)
  shape.hitArea =
    width === BORDER_WIDTH
      ? new Rectangle(x - BORDER_WIDTH, y, 2 * BORDER_WIDTH, height)
      : new Rectangle(x, y - BORDER_WIDTH, width, 2 * BORDER_WIDTH)
}
