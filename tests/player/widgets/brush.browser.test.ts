import { afterEach, expect, test, vi } from 'vitest'

import { toPlayerMessageKey, type RuntimeMessageId } from '#base/messages.ts'
import { deleteStage, getActor, setStageMouse } from '#player/widgets/stages/stages.ts'
import type { Stage } from '#stage/stage.ts'
import type { StageEventPayload } from '#stage/stageEvents.ts'
import type { WidgetAttributes } from '#work/records.ts'

import { closeStages, colourAt } from '../../stage/openStage.ts'
import { mouseOn } from '../../stage/pointer.ts'
import { answerOf, runProgram, watchLog } from '../openWork.ts'
import { CANVAS_ID, drawCanvas, onCanvas, openCanvas } from './openCanvas.ts'

afterEach(() => {
  closeStages()
  vi.restoreAllMocks()
})

const BRUSH = 'BRUSH_WIDGET_1'

const openBrush = (attributes: WidgetAttributes = {}) =>
  openCanvas([onCanvas(BRUSH, { attributes: { color: '#ff0000', penSize: 4, ...attributes } })])

/** Whether the pens have left colour at the points. */
const isDrawn = (stage: Stage, points: number[][]) =>
  points.map(([x, y]) => colourAt(stage, x!, y!) !== '#000000ff')

const ALL = [true, true, true, true]
const NONE = [false, false, false, false]

test.each([
  [
    `brushDrawCircle('${BRUSH}', 50, 10, 20)`,
    [
      [60, 20],
      [10, 70],
      [-40, 20],
      [10, -30],
    ],
    [[10, 20]],
    [10, 20],
  ],
  [
    `brushDrawArc('${BRUSH}', 50, 180, 0, 0)`,
    [
      [0, -50],
      [35, -35],
      [50, 0],
      [35, 35],
    ],
    [
      [-35, 35],
      [-50, 0],
    ],
    [0, 0],
  ],
  [
    `brushDrawArc('${BRUSH}', 50, -90, 0, 0, 180)`,
    [
      [-50, 0],
      [-35, 35],
      [-48, 10],
      [-10, 48],
    ],
    [
      [-35, -35],
      [35, 35],
    ],
    [0, 0],
  ],
  [
    `brushDrawPolygon('${BRUSH}', 4, 60, 5, 5)`,
    [
      [35, 5],
      [65, 35],
      [35, 65],
      [5, 35],
    ],
    [[35, 35]],
    [5, 5],
  ],
  [
    `brushDrawLine('${BRUSH}', -50, -10, 50, -10)`,
    [
      [-50, -10],
      [0, -10],
      [20, -10],
      [50, -10],
    ],
    [[0, 0]],
    [50, -10],
  ],
  [
    `brushDrawPoint('${BRUSH}', 30, 40)`,
    [
      [30, 40],
      [31, 40],
      [30, 41],
      [29, 40],
    ],
    [[0, 0]],
    [30, 40],
  ],
])('%s draws in one go', async (call, drawn, empty, end) => {
  const stage = await openBrush()
  runProgram(`Tovi.actorRotate('${BRUSH}', 30); Tovi.${call}`)
  expect(isDrawn(stage, drawn)).toEqual(ALL)
  expect(isDrawn(stage, empty)).toEqual(empty.map(() => false))
  expect([
    answerOf(`getActorPositionX('${BRUSH}')`),
    answerOf(`getActorPositionY('${BRUSH}')`),
  ]).toEqual(end)
  expect(answerOf(`getBrushRotation('${BRUSH}')`)).toBe(30)
  runProgram(`Tovi.clearCanvasBrush('${CANVAS_ID}')`)
  expect(isDrawn(stage, drawn)).toEqual(NONE)
})

test('drawings can be taken away while another screen shows', async () => {
  const stage = await openBrush()
  runProgram(`Tovi.brushDrawPoint('${BRUSH}', 30, 40)`)
  deleteStage(CANVAS_ID)
  expect(isDrawn(stage, [[30, 40]])).toEqual([true])
  runProgram(`Tovi.clearCanvasBrush('${CANVAS_ID}')`)
  expect(isDrawn(stage, [[30, 40]])).toEqual([false])
})

test.each([
  [`brushDrawPolygonCurrentPosition('${BRUSH}', 1 / 0, 20)`, '多边形'],
  [`brushDrawArcCurrentPosition('${BRUSH}', 20, -1 / 0)`, '角度'],
  [`brushDrawCircle('${BRUSH}', 20, 0, '0')`, '圆心y'],
])('%s draws nothing and says why', async (call, name) => {
  const stage = await openBrush()
  const log = watchLog()
  runProgram(`Tovi.${call}`)
  expect(log).toMatchObject([
    { type: 'error', message: toPlayerMessageKey('argNotNumber'), values: { name } },
  ])
  expect(isDrawn(stage, [[0, 0]])).toEqual([false])
})

test('a pen that is down draws wherever the brush goes, on a straight way', async () => {
  const stage = await openBrush()
  runProgram(`
    Tovi.setBrushPenDown('${BRUSH}')
    Tovi.actorMoveToPosition('${BRUSH}', 60.4, 60.4)`)
  const way = [
    [0, 0],
    [15, 15],
    [30, 30],
    [60, 60],
  ]
  const besides = [
    [30, 0],
    [0, 30],
    [60, 30],
    [30, 60],
  ]
  expect(isDrawn(stage, way)).toEqual(ALL)
  expect(isDrawn(stage, besides)).toEqual(NONE)
  await answerOf(`moveToPositionInTime('${BRUSH}', 0.1, -40, 60)`)
  expect(
    isDrawn(stage, [
      [10, 60],
      [-40, 60],
    ]),
  ).toEqual([true, true])
  runProgram(`Tovi.setBrushPenUp('${BRUSH}'); Tovi.actorSetPositionY('${BRUSH}', -60)`)
  expect(isDrawn(stage, [[-40, 0]])).toEqual([false])
})

test('a brush drawn again has its pen as the program left it', async () => {
  const stage = await openBrush({ isPenDown: true, color: '#00FF0080', penSize: 20 })
  runProgram(`Tovi.actorSetPositionX('${BRUSH}', 50)`)
  expect(
    isDrawn(stage, [
      [25, 0],
      [25, 8],
      [25, 12],
    ]),
  ).toEqual([true, true, false])
  expect(answerOf(`getBrushColor('${BRUSH}')`)).toBe('#00FF0080')
})

test('the way of a brush can be filled', async () => {
  const stage = await openBrush()
  runProgram(`
    Tovi.setBrushFillColor('${BRUSH}', 'blue')
    Tovi.setBrushFillPath('${BRUSH}', 'start')
    Tovi.actorMoveToPosition('${BRUSH}', 80, 0)
    Tovi.actorMoveToPosition('${BRUSH}', 80, 80)
    Tovi.setBrushFillPath('${BRUSH}', 'end')`)
  expect(colourAt(stage, 60, 20)).toBe('#0000ffff')
  expect(isDrawn(stage, [[20, 60]])).toEqual([false])
})

type Given = (string | number)[]

test.each<[string, Given, string, Given, unknown, RuntimeMessageId?]>([
  ['setBrushColor', ['red'], 'getBrushColor', [], '#FF0000FF'],
  ['setBrushColor', ['no colour'], 'getBrushColor', [], '#FF0000FF', 'argNotColor'],
  ['setBrushPenSize', [80], 'getBrushPenSize', [], 50],
  ['setBrushPenSize', [2.5], 'getBrushPenSize', [], 3],
  ['setBrushPenSize', ['3'], 'getBrushPenSize', [], 4, 'argNotNumber'],
  ['changeBrushPenSize', [-1, 10], 'getBrushPenSize', [], 1],
  ['setBrushColorProperty', ['hue', 370], 'getBrushColorProperty', ['hue'], 10],
  ['setBrushColorProperty', ['hue', -30], 'getBrushColorProperty', ['hue'], 330],
  ['changeBrushColorProperty', ['saturation', -1, 40], 'getBrushColorProperty', ['saturation'], 60],
  ['setBrushColorProperty', ['alpha', 34], 'getBrushColorProperty', ['alpha'], 34],
  ['changeBrushColorProperty', ['alpha', 1, 130], 'getBrushColorProperty', ['alpha'], 100],
])('after %s %j, %s %j gives %s', async (setter, given, getter, asked, result, message) => {
  await openBrush()
  const log = watchLog()
  const call = (name: string, values: Given) =>
    answerOf(`${name}(${[BRUSH, ...values].map((value) => JSON.stringify(value)).join()})`)
  call(setter, given)
  expect(call(getter, asked)).toBe(result)
  expect(log.map((record) => record.message)).toEqual(message ? [toPlayerMessageKey(message)] : [])
})

test('a cursor shows size and colour of the latest change', async () => {
  const stage = await openBrush({ cursorShape: 'CIRCLE', penSize: 20 })
  runProgram(`Tovi.setBrushColor('${BRUSH}', 'lime'); Tovi.setBrushPenSize('${BRUSH}', 40)`)
  await expect.poll(() => getActor(BRUSH)!.get_width()).toBe(42)
  expect(colourAt(stage, 0, 0)).toBe('#00ff00ff')
  expect(colourAt(stage, 17, 0)).toBe('#ffffffff')
})

test('a brush without a cursor can be pressed, and nobody sees it', async () => {
  const stage = await openBrush({ penSize: 20 })
  stage.set_background_color(0x808080)
  const pressed = vi.fn()
  stage.events.add_listener('actor:mousedown', pressed)
  stage.render()
  expect(colourAt(stage, 0, 0)).toBe('#808080ff')
  const mouse = mouseOn(stage)
  await mouse.hover(3, 3)
  await mouse.press(3, 3)
  await mouse.release(3, 3)
  await expect.poll(() => pressed.mock.calls[0]?.[0].target_id).toBe(BRUSH)
  stage.events.remove_listener('actor:mousedown', pressed)
})

test('what lies under a brush without a cursor is pressed, though the brush follows the pointer', async () => {
  const pot = 'ACTOR_WIDGET_pot'
  const stage = await openCanvas([onCanvas(pot), onCanvas(BRUSH, { position: { x: 80, y: 80 } })])
  const heard: unknown[] = []
  const names = ['actor:mousedown', 'actor:mouseup', 'actor:click', 'stage:mouseup']
  const listeners = names.map((name) => {
    const listen = ({ target_id }: StageEventPayload) => void heard.push([name, target_id])
    stage.events.add_listener(name, listen)
    return () => stage.events.remove_listener(name, listen)
  })
  const mouse = mouseOn(stage)
  setStageMouse(stage, { x: 3, y: 3 })
  stage.render()
  await mouse.hover(3, 3)
  await mouse.press(3, 3)
  runProgram(`Tovi.actorMoveTo('${BRUSH}', '__mouse')`)
  stage.render()
  await mouse.release(3, 3)
  await expect.poll(() => heard).toContainEqual(['stage:mouseup', CANVAS_ID])
  expect(heard.slice(0, -1)).toEqual([
    ['actor:mousedown', pot],
    ['actor:click', pot],
    ['actor:mouseup', pot],
  ])
  expect(answerOf(`checkIfActorBumpedStageMouse('${pot}')`)).toBe(true)
  for (const end of listeners) end()
})

test('a cursor has size, opacity and visibility of its record', async () => {
  await openBrush({ cursorShape: 'CIRCLE' })
  runProgram(`
    Tovi.setActorScale('${BRUSH}', 300)
    Tovi.setWidgetOpacity('${BRUSH}', 40)
    Tovi.setActorVisible('${BRUSH}', false)`)
  for (let drawing = 1; drawing <= 2; drawing++) {
    const actor = getActor(BRUSH)!
    expect([actor.get_scale().x, actor.get_alpha(), actor.get_visible()]).toEqual([3, 0.4, false])
    await drawCanvas()
  }
})
