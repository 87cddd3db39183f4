/*
 * Paints the component icons side by side into one picture and returns the address of a matching
 * sprite sheet. Helpers such as stroke and onDisc return functions that draw later, on the context
 * that iconSheet hands them.
 */
import type { SpritesheetData } from 'pixi.js'

import { disc, paint } from './pictures.ts'

/**
 * Draws within a square of 128 units, whatever size the icon ends up with.
 */
type Draw = (context: CanvasRenderingContext2D) => void

/** All are drawn 128 units wide; some are wanted smaller. */
const ICONS: Record<string, [draw: Draw, size?: number]> = {
  'close.png': [stroke('#000', [20, 20], [108, 108], [64, 64], [108, 20], [20, 108])],
  'recorder.png': [onDisc('#f45', [52, 30, 24, 44], [40, 84, 48, 8])],
  'terminate.png': [onDisc('#f06060', [42, 42, 44, 44])],
  'recognize.png': [onDisc('#297eff', [32, 58, 12, 12], [58, 58, 12, 12], [84, 58, 12, 12])],
  'play.png': [onDisc('#13d18b', [48, 38, 14, 52], [62, 46, 10, 36], [72, 54, 10, 20])],
  'stop.png': [onDisc('#13d18b', [44, 40, 14, 48], [70, 40, 14, 48])],
  'loading.png': [arc('#297eff')],
  'next.png': [stroke('#aeaeae', [30, 44], [64, 84], [98, 44]), 16],
  'idle.png': [
    stroke('#888', [20, 50], [44, 50], [74, 24], [74, 104], [44, 78], [20, 78], [20, 50]),
  ],
  'playing.png': [
    stroke('#297eff', [20, 50], [44, 50], [74, 24], [74, 104], [44, 78], [20, 78], [20, 50]),
  ],
  'vosk_banner_loading.png': [arc('#fff'), 40],
}

/** The address of a sprite sheet with the icons of all components. */
export function iconSheet(): string {
  const frames: SpritesheetData['frames'] = {}
  const entries = Object.entries(ICONS)
  // Cells are 130 apart, which leaves at least two empty pixels between icons. The callback also
  // fills frames, so the sheet can only be put together after painting.
  const picture = paint(130 * entries.length, 128, (context) =>
    entries.forEach(([name, [draw, size = 128]], index) => {
      const x = 130 * index
      // Replaces the previous transform instead of adding to it, so each icon starts afresh. For
      // next.png, at index 7, the scale is 16 / 128 = 0.125 and x is 910.
      context.setTransform(size / 128, 0, 0, size / 128, x, 0)
      draw(context)
      frames[name] = { frame: { x, y: 0, w: size, h: size } }
    }),
  )
  const sheet: SpritesheetData = { frames, meta: { image: picture.toDataURL(), scale: 1 } }
  return URL.createObjectURL(new Blob([JSON.stringify(sheet)], { type: 'application/json' }))
}

function stroke(colour: string, ...points: [x: number, y: number][]): Draw {
  return (context) => {
    context.strokeStyle = colour
    context.lineWidth = 14
    context.lineJoin = context.lineCap = 'round'
    context.beginPath()
    // On an empty path the first lineTo only sets the start. The points form one unbroken line,
    // which is why the cross of close.png goes back through its centre to reach the second
    // diagonal.
    for (const point of points) context.lineTo(...point)
    context.stroke()
  }
}

function onDisc(colour: string, ...boxes: [x: number, y: number, w: number, h: number][]): Draw {
  return (context) => {
    disc(context, 64, 64, 63, colour)
    context.fillStyle = '#fff'
    for (const box of boxes) context.fillRect(...box)
  }
}

function arc(colour: string): Draw {
  return (context) => {
    context.strokeStyle = colour
    context.lineWidth = 14
    context.beginPath()
    // Five radians of about 6.28 leave a gap of some 73 degrees. The radius plus half the line
    // width is 61, so the ring stays inside the square.
    context.arc(64, 64, 54, 0, 5)
    context.stroke()
  }
}
