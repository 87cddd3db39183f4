/*
 * Drags rows of a list with mouse events and checks what the list reports, how it scrolls and what
 * it leaves behind. `openList` draws a list at a fixed place, so the tests can aim by plain page
 * coordinates. A drag begins only when the press has lasted for `ToviDragContext.DELAY`, so `hold`
 * has to come before the moves and the release.
 */
import { expect, test, vi } from 'vitest'

import { ToviDragContext, type DragResult } from '#kit/dragList/ToviDragContext.tsx'
import { ToviDraggable } from '#kit/dragList/ToviDraggable.tsx'

import { type MouseEventType, sendMouse } from '../mouse.ts'
import { showChanging } from './show.ts'

const ROW_HEIGHT = 40

/** Placed so that row 2 begins at 80. */
function openList(count: number, height = 400) {
  // Gets a copy of each result, so that a later change to the object cannot alter what was noted.
  const results: DragResult[] = []
  const onDragStart = vi.fn<() => void>()
  const { place, remove } = showChanging(
    <div style={{ position: 'fixed', top: -5, left: 0, width: 200, height }}>
      <style>{`.short { height: ${height}px }`}</style>
      <ToviDragContext
        className="short"
        onDragStart={onDragStart}
        onDragEnd={(result) => results.push({ ...result })}
      >
        {Array.from({ length: count }, (_, index) => (
          <ToviDraggable key={index} index={index}>
            <div style={{ height: ROW_HEIGHT }}>{index}</div>
          </ToviDraggable>
        ))}
      </ToviDragContext>
    </div>,
  )
  return { place, remove, results, onDragStart, frame: place.querySelector('.tovi-drag-context')! }
}

/**
 * The x of 50 lies inside the list, which is 200 wide; only the height matters to these tests.
 */
const mouse = (type: MouseEventType, y: number) => sendMouse(type, 50, y)

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

async function hold(y: number) {
  await mouse('mousePressed', y)
  // The 50 ms on top leave room for the timer that starts the drag.
  await wait(ToviDragContext.DELAY + 50)
}

// The destination counts the rows without the dragged one. Before row 4, at y 165, gives 3,
// because row 4 moves up to index 3 once row 2 is taken out. Both gaps around row 2, at 85 and
// 125, give 2.
test.each([
  ['the gap before row 4', 4 * ROW_HEIGHT + 5, 3],
  ['the gap before row 0', 5, 0],
  ['the end', 5 * ROW_HEIGHT - 5, 4],
  ['its own place', 2 * ROW_HEIGHT + 5, 2],
  ['the gap after it', 3 * ROW_HEIGHT + 5, 2],
])('row 2 of five that is dragged to %s', async (_, y, destinationIndex) => {
  const { place, results } = openList(5)
  // Presses at y 100, the middle of row 2.
  await hold(2 * ROW_HEIGHT + 20)
  await expect.poll(() => place.querySelector('.dragged')?.textContent).toBe('2')
  await mouse('mouseMoved', y)
  await mouse('mouseReleased', y)
  // A result comes even when the row goes back to its own place; the two indexes are then equal.
  expect(results).toEqual([{ sourceIndex: 2, destinationIndex }])
  await expect.poll(() => place.querySelector('.dragged')).toBeNull()
})

test('a click drags nothing, and neither does a list of one', async () => {
  const { place, results, onDragStart, remove } = openList(5)
  // Between two calls of the mouse a busy machine may take longer than a click.
  for (const type of ['mousedown', 'mouseup']) {
    place
      .querySelector('.tovi-draggable')!
      .dispatchEvent(new MouseEvent(type, { bubbles: true, clientY: 20 }))
  }
  // Waits past the delay, so that a start which the release failed to call off would show.
  await wait(ToviDragContext.DELAY + 50)
  await mouse('mouseMoved', 100)
  // The second list is fixed at the same place, so the first has to go.
  remove()
  const single = openList(1)
  await hold(20)
  await mouse('mouseMoved', 25)
  await mouse('mouseReleased', 25)
  expect([...results, ...single.results]).toEqual([])
  expect(onDragStart).not.toHaveBeenCalled()
  expect(single.onDragStart).not.toHaveBeenCalled()
})

test('on a busy page the release may follow its first move at once', async () => {
  const { results } = openList(5)
  await hold(20)
  // Both events are sent in one go, so nothing can be drawn between the move and the release.
  for (const type of ['mousemove', 'mouseup']) document.dispatchEvent(new MouseEvent(type))
  expect(results).toHaveLength(1)
  // The real button is still down from `hold` and must be up before the next test.
  await mouse('mouseReleased', 20)
})

test('the list scrolls while the line is near its edge', async () => {
  // Ten rows of 40 in a height of 200 leave plenty to scroll.
  const { frame } = openList(10, 200)
  await hold(20)
  for (const y of [190, 191]) {
    await mouse('mouseMoved', y)
    await wait(70)
  }
  // The two moves with their pauses have scrolled by 10 in all, and the next move adds another 10.
  expect(frame.scrollTop).toBe(10)
  await mouse('mouseMoved', 190)
  expect(frame.scrollTop).toBe(20)
  await mouse('mouseReleased', 190)
})

test('a list that goes away while it is dragged hears nothing more', async () => {
  const { results, remove } = openList(5)
  await hold(20)
  expect(document.body.style.cursor).toBe('grab')
  await mouse('mouseMoved', 100)
  // Taken away in the middle of the drag. The cursor sits on the body, outside the list, so it has
  // to be reset on the way out.
  remove()
  await mouse('mouseMoved', 120)
  await mouse('mouseReleased', 120)
  expect(results).toEqual([])
  expect(document.body.style.cursor).toBe('initial')
})
