import { expect, test } from 'vitest'

import { findFreePlace } from '#work/freePlace.ts'
import type { Position, Size } from '#work/records.ts'

const button = { width: 120, height: 40 }

function addButtons(count: number, others: { position: Position; size: Size }[] = []) {
  const widgets = [...others]
  for (let index = 0; index < count; index++) {
    widgets.push({ position: findFreePlace(button, widgets), size: button })
  }
  return widgets.slice(others.length).map(({ position }) => position)
}

const portrait = { position: { x: 32, y: 0 }, size: { width: 296, height: 640 } }

test.each([
  ['an empty screen', []],
  ['a portrait', [portrait]],
])(
  'on %s new widgets go below each other, then beside, and cover nothing while there is room',
  (_, others) => {
    const places = addButtons(27, others)
    expect(places.slice(0, 3)).toEqual([120, 180, 240].map((y) => ({ x: 120, y })))
    expect(places[9]).toEqual({ x: 240, y: 120 })
    expect(new Set(places.map(({ x, y }) => `${x} ${y}`)).size).toBe(27)
    for (const { x, y } of places) {
      expect([0, 120, 240]).toContain(x)
      expect((y - 120) % 60).toBe(0)
    }
  },
)
