/*
 * Draws the handles and cursors of the transform box at run time and packs them as a sprite sheet.
 * NAMES fixes the order of the cells, and both the drawing and the frame table follow it. The
 * sheet's JSON goes out as a blob address with the picture embedded, next to a separate cross for
 * moving.
 */
import type { EditorOptions } from '#stage/components/editor/stageEditor.ts'

import { disc, paint } from './pictures.ts'

const SIZE = 32
const NAMES = ['scale', 'turn', 'menu', 'scaleCursor', 'turnCursor']

/** What the transform box needs to show its handles. */
export function handlePictures(): EditorOptions {
  const sheet = paint(SIZE * NAMES.length, SIZE, (context) => {
    // Matched to NAMES by position, so both lists must keep the same order. The last two repeat
    // the arrow and the circle as cursors.
    const draw = [arrow, circle, dots, arrow, circle]
    draw.forEach((icon, place) => {
      const isCursor = place > 2
      disc(context, SIZE * (place + 0.5), SIZE / 2, isCursor ? 11 : 14, isCursor ? '#333' : '#fff')
      // Both styles are set because dots fills while arrow and circle stroke.
      context.strokeStyle = context.fillStyle = isCursor ? '#fff' : '#555'
      context.save()
      // Icons draw around the origin, here moved to the middle of the cell: x = 112 for place 3.
      // Without the restore afterwards these shifts would add up.
      context.translate(SIZE * (place + 0.5), SIZE / 2)
      context.lineWidth = 2
      icon(context)
      context.restore()
    })
  })
  const frames = NAMES.map((name, place) => [
    name,
    { frame: { x: SIZE * place, y: 0, w: SIZE, h: SIZE } },
  ])
  const data = {
    frames: Object.fromEntries(frames),
    meta: { image: sheet.toDataURL(), scale: '1' },
  }
  const cross = paint(16, 16, (context) => {
    context.lineWidth = 2
    context.strokeRect(7, 0, 1, 16)
    context.strokeRect(0, 7, 16, 1)
  })
  return {
    url: URL.createObjectURL(new Blob([JSON.stringify(data)], { type: 'application/json' })),
    texture_name: {
      scale_btn: 'scale',
      rotation_btn: 'turn',
      menu_btn: 'menu',
      cursor_scale: 'scaleCursor',
      cursor_rotate: 'turnCursor',
    },
    cursor_move_url: cross.toDataURL(),
  }
}

function arrow(context: CanvasRenderingContext2D): void {
  context.beginPath()
  context.moveTo(-1, -5)
  context.lineTo(-5, -5)
  context.lineTo(-5, -1)
  context.moveTo(-5, -5)
  context.lineTo(5, 5)
  context.moveTo(1, 5)
  context.lineTo(5, 5)
  context.lineTo(5, 1)
  context.stroke()
}

function circle(context: CanvasRenderingContext2D): void {
  context.beginPath()
  // The arc stops short of a full turn, near (1.9, -5.7), and the line from there forms the tip.
  context.arc(0, 0, 6, 0, 1.6 * Math.PI)
  context.lineTo(-2, -5)
  context.stroke()
}

function dots(context: CanvasRenderingContext2D): void {
  for (const x of [-6, 0, 6]) context.fillRect(x - 1.5, -1.5, 3, 3)
}
