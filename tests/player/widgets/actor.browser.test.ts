import { afterEach, expect, test, vi } from 'vitest'

import { toPlayerMessageKey, type RuntimeMessageId } from '#base/messages.ts'
import { showActor } from '#player/widgets/actor/showActor.ts'
import { getActor, setStageMouse } from '#player/widgets/stages/stages.ts'
import type { WidgetAttributes } from '#work/records.ts'

import { closeStages, colourAt, drawPicture } from '../../stage/openStage.ts'
import { answerOf, runProgram, watchLog } from '../openWork.ts'
import { drawCanvas, onCanvas, openCanvas, openCanvasWork } from './openCanvas.ts'

afterEach(() => {
  closeStages()
  vi.restoreAllMocks()
})

const HERO = 'ACTOR_WIDGET_hero'
const OTHER = 'ACTOR_WIDGET_other'

const openHero = (attributes: WidgetAttributes = {}) =>
  openCanvas([onCanvas(HERO, { attributes }), onCanvas(OTHER, { position: { x: 0, y: 100 } })])

/** Where the actor is on the stage, and what its record says. */
function placeOf(id: string) {
  const { x, y } = getActor(id)!.get_position()
  return [x, y, answerOf(`getActorPositionX('${id}')`), answerOf(`getActorPositionY('${id}')`)]
}

test.each([
  ['actorMoveToPosition', [10.6, -3.5], [10.6, -3.5, 11, -3]],
  ['changeActorPositionX', [5, -1], [-5, 0, -5, 0]],
  ['actorSetPositionY', [2.4], [0, 2.4, 0, 2]],
  ['actorMoveBackward', [8], [-8, 0, -8, 0]],
  ['actorMoveBackward', ['8'], [0, 0, 0, 0], '移动'],
  ['actorMoveTo', [OTHER], [0, 100, 0, 100]],
  ['actorMoveTo', ['__mouse'], [12.5, 7, 13, 7]],
  ['changeActorPositionXInTime', [9, 1, 0], [9, 0, 9, 0]],
  ['moveToPositionInTime', [-2, 3, 4], [3, 4, 3, 4], 'warning'],
  ['moveToPositionInTime', ['1', 3, 4], [0, 0, 0, 0], '时间'],
  ['setWidgetPositionX', [30], [30, 0, 30, 0]],
])('%s %j takes the actor to %j', async (operation, values, place, logged = '') => {
  setStageMouse(await openHero(), { x: 12.5, y: 7 })
  const log = watchLog()
  await answerOf(`${operation}(${[HERO, ...values].map((value) => JSON.stringify(value)).join()})`)
  expect(placeOf(HERO)).toEqual(place)
  expect(log.map(({ type, values }) => values?.name ?? type)).toEqual(logged ? [logged] : [])
})

test('small steps add up, though the record holds whole numbers', async () => {
  await openHero()
  runProgram(`for (let i = 0; i < 100; i++) Tovi.actorMoveForward('${HERO}', 0.3)`)
  expect(getActor(HERO)!.get_position().x).toBeCloseTo(30)
})

test('an actor moves over time while its record waits, and the program with it', async () => {
  await openHero()
  const move = answerOf(`changeActorPositionXInTime('${HERO}', 100, 1, 0.3)`) as Promise<void>
  await expect.poll(() => getActor(HERO)!.get_position().x).toBeGreaterThan(0)
  expect(answerOf(`getActorPositionX('${HERO}')`)).toBe(0)
  await move
  expect(placeOf(HERO)).toEqual([100, 0, 100, 0])
})

test.each([
  [`actorRotate('${HERO}', 90); Tovi.actorRotate('${HERO}', 400)`, 490],
  [`actorSetRotation('${HERO}', 35)`, 35],
  [`actorFaceTo('${HERO}', '${OTHER}')`, 90],
  [`actorFaceTo('${HERO}', '${HERO}')`, 0],
  [`setActorScale('${HERO}', 55); Tovi.actorRotate('${HERO}', 12)`, 12],
])('after %s the actor faces %d degrees', async (calls, degrees) => {
  await openHero()
  runProgram(`Tovi.${calls}`)
  expect(answerOf(`getActorRotation('${HERO}')`)).toBe(degrees)
  const shown = (getActor(HERO)!.get_rotation() * 180) / Math.PI
  expect((((shown - degrees) % 360) + 360) % 360).toBeCloseTo(0)
})

test('an actor that circled another one can be turned back to where it faced before', async () => {
  await openHero({ rotation: 0 })
  runProgram(
    `Tovi.actorRotateAround('${HERO}', '${OTHER}', 90); Tovi.actorSetRotation('${HERO}', 0)`,
  )
  expect(getActor(HERO)!.get_rotation()).toBe(0)
})

test.each([
  [`setActorScale('${HERO}', 55)`, 55, [0.55, 0.55]],
  [`changeActorScale('${HERO}', 20, -1)`, 80, [0.8, 0.8]],
  [`setActorScaleWithSection('${HERO}', 'scale_x', 20000)`, 20000, [200, 1]],
  [`setActorScale('${HERO}', -5)`, -5, [0, 0]],
  [`setActorFlipped('${HERO}', 'horizontal')`, 100, [-1, 1]],
  [`setActorFlipped('${HERO}', 'vertical'); Tovi.setActorScale('${HERO}', 200)`, 200, [2, -2]],
])('after %s the actor reads %d percent', async (calls, percent, [x, y]) => {
  await openHero({ flipped: { horizontal: false, vertical: false } })
  runProgram(`Tovi.${calls}`)
  expect(answerOf(`getActorProperty('${HERO}', 'scale')`)).toBe(percent)
  const { scale } = getActor(HERO)!.sprite
  expect([scale.x, scale.y].map((one) => Number(one.toFixed(9)) + 0)).toEqual([x, y])
})

test('an actor that fades ends as the program asked, and waits for nothing when it can’t', async () => {
  await openHero()
  await answerOf(`setActorFadeOut('${HERO}', 0.05)`)
  expect(getActor(HERO)!.get_alpha()).toBe(0)
  await answerOf(`setActorFadeIn('${HERO}', -1)`)
  expect(getActor(HERO)!.get_alpha()).toBe(1)
  runProgram(`Tovi.changeActorOpacity('${HERO}', 130, -1)`)
  expect(getActor(HERO)!.get_alpha()).toBe(0)
})

test.each(['setWidgetOpacity', 'changeActorOpacity'])(
  'an actor that has faded out is back after %s',
  async (operation) => {
    await openCanvas([onCanvas(HERO, { opacity: 100 })])
    await answerOf(`setActorFadeOut('${HERO}', 0.05)`)
    runProgram(`Tovi.actorSetPositionX('${HERO}', 5)`)
    expect(getActor(HERO)!.get_alpha()).toBe(0)
    runProgram(`Tovi.${operation}('${HERO}', 100, 1)`)
    expect(getActor(HERO)!.get_alpha()).toBe(1)
  },
)

test('an actor that was hidden from the start and faded in can be hidden again', async () => {
  await openCanvas([onCanvas(HERO, { visible: false })])
  await answerOf(`setActorFadeIn('${HERO}', 0)`)
  expect(getActor(HERO)!.get_visible()).toBe(true)
  runProgram(`Tovi.setActorVisible('${HERO}', false)`)
  expect(getActor(HERO)!.get_visible()).toBe(false)
})

const COLOURS = ['red', 'lime', 'blue', 'yellow']

/** Two actions, 走 with three colours and 跳 with the last one. */
const DRESSED = {
  actionList: [
    ['ACTOR_ACTION_walk', '走', COLOURS.slice(0, 3)],
    ['ACTOR_ACTION_jump', '跳', COLOURS.slice(3)],
  ].map(([id, name, colours]) => ({
    id,
    name,
    styleList: (colours as string[]).map((colour) => ({
      id: `STYLE_${colour}`,
      source: drawPicture(20, 20, [[colour]]),
    })),
  })),
  selectedStyleId: 'STYLE_red',
}

test.each<[call: string, colour: string, message?: RuntimeMessageId]>([
  [`setActorStyle('${HERO}', 2, '走')`, 'lime'],
  [`setActorStyle('${HERO}', 'STYLE_blue', 'ACTOR_ACTION_jump')`, 'blue'],
  // The style of another action stands for its position.
  [`setActorStyle('${HERO}', 'STYLE_red', '跳')`, 'yellow'],
  [`setActorStyle('${HERO}', 'STYLE_lime', '跳')`, 'red', 'actorStyleIndexNotExists'],
  [`setActorStyle('${HERO}', 4, '走')`, 'red', 'actorStyleIndexNotExists'],
  [`setActorStyle('${HERO}', 1, '')`, 'red', 'actorStyleIndexNotExists'],
  [`setActorStyle('${HERO}', 1, '飞')`, 'red', 'actorActionNameNotExists'],
  [`setActorStyle('${HERO}', 1, 5)`, 'red', 'mustToBeString'],
  [`changeActorStyle('${HERO}', -1)`, 'blue'],
  [`changeActorStyle('${HERO}', 1)`, 'lime'],
])('after %s the actor wears %s', async (call, colour, message) => {
  const stage = await openHero(DRESSED)
  const log = watchLog()
  runProgram(`Tovi.${call}`)
  expect(answerOf(`getActorStyleIndex('${HERO}')`)).toBe((COLOURS.indexOf(colour) % 3) + 1)
  const shown = { red: '#ff0000ff', lime: '#00ff00ff', blue: '#0000ffff', yellow: '#ffff00ff' }
  expect(colourAt(stage, 0, 0)).toBe(shown[colour as keyof typeof shown])
  expect(log.map((record) => record.message)).toEqual(message ? [toPlayerMessageKey(message)] : [])
})

test('an action shows its styles in turn, from the one that is worn, as often as asked', async () => {
  await openHero(DRESSED)
  vi.useFakeTimers()
  const worn: unknown[] = []
  const look = () => worn.push(answerOf(`getActorStyleIndex('${HERO}')`))
  const done = vi.fn()
  const play = answerOf(`actorPlayActionAndWait('${HERO}', '走', 100, 2)`) as Promise<void>
  void play.then(done)
  look()
  for (let tick = 0; tick < 6; tick++) {
    expect(done).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(100)
    look()
  }
  expect(worn).toEqual([1, 2, 3, 1, 2, 3, 3])
  expect(done).toHaveBeenCalled()
  // Another action ends the first, whose program goes on as well.
  const first = answerOf(`actorPlayActionAndWait('${HERO}', '走', 100, Infinity)`)
  runProgram(`Tovi.actorPlayAction('${HERO}', '跳', 100, 1)`)
  await vi.advanceTimersByTimeAsync(200)
  await first
  expect(answerOf(`getActorStyleIndex('${HERO}')`)).toBe(1)
  vi.useRealTimers()
})

test('an actor that the program turns before it shows turns about the same point', async () => {
  const id = 'ACTOR_WIDGET_hand'
  const centre = () => {
    const { x, y } = getActor(id)!.get_center_position()
    return [Math.round(x), Math.round(y) + 0]
  }
  openCanvasWork([onCanvas(id, { attributes: { pivotToCenter: { x: 40, y: 0 } } })])
  for (const scale of [100, 50]) {
    runProgram(`Tovi.actorSetRotation('${id}', 90); Tovi.setActorScale('${id}', ${scale})`)
    await drawCanvas()
    expect(centre()).toEqual([0, (40 * scale) / 100])
    runProgram(`Tovi.actorSetRotation('${id}', 0)`)
    expect(centre()).toEqual([(40 * scale) / 100, 0])
  }
})

test('an actor whose picture is missing wears its other styles', async () => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  const [walk, jump] = DRESSED.actionList
  const broken = { id: 'STYLE_broken', source: 'data:image/png;base64,broken' }
  const actionList = [{ ...walk, styleList: [broken, ...walk!.styleList] }, jump]
  const stage = await openHero({ ...DRESSED, actionList })
  expect(told).toHaveBeenCalledOnce()
  expect(colourAt(stage, 0, 0)).toBe('#ff0000ff')
})

test('an actor whose canvas is left while its pictures load ends in silence', async () => {
  const stage = await openHero()
  stage.actors.destroy_actor(HERO)
  const shown = showActor(HERO)
  closeStages()
  await expect(shown).resolves.toBeUndefined()
})

test('programs learn whom and what an actor touches', async () => {
  const stage = await openHero()
  const touches = () => [
    answerOf(`checkIfActorBumpedActor('${HERO}', '${OTHER}')`),
    answerOf(`checkIfActorBumpedBoundary('${HERO}', '__boundary_any')`),
    answerOf(`checkIfActorBumpedBoundary('${HERO}', '__boundary_top')`),
    answerOf(`checkIfActorLeftBoundary('${HERO}', '__boundary_top')`),
    answerOf(`checkIfActorBumpedStageMouse('${HERO}')`),
  ]
  const expectAt = (y: number, answers: string) => {
    runProgram(`Tovi.actorMoveToPosition('${HERO}', 0, ${y})`)
    expect(touches().map(Number).join('')).toBe(answers)
  }
  expectAt(0, '00000')
  setStageMouse(stage, { x: 0, y: 90 })
  // The other actor stands above it.
  expectAt(90, '10000')
  runProgram(`Tovi.moveActorZIndex('${HERO}', 'top')`)
  expectAt(90, '10001')
  expectAt(190, '01100')
  expectAt(300, '01110')
  expect(answerOf(`checkIfActorLeftStage('${HERO}')`)).toBe(true)
  expectAt(90, '10001')
  runProgram(`Tovi.setActorVisible('${HERO}', false)`)
  expectAt(90, '00000')
})

test('a watch tells of each new bump, and of none while its handler is at work', async () => {
  await openHero()
  const frames = vi.spyOn(window, 'requestAnimationFrame').mockReturnValue(0)
  let finish = () => {}
  const handler = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)))
  const { onActorBumpActor } = runProgram('return Tovi') as { onActorBumpActor: Function }
  onActorBumpActor(HERO, OTHER, handler)
  const bumpAt = async (y: number) => {
    runProgram(`Tovi.actorSetPositionY('${HERO}', ${y})`)
    frames.mock.lastCall![0](0)
    await Promise.resolve()
  }
  await bumpAt(0)
  await bumpAt(90)
  await bumpAt(95)
  expect(handler).toHaveBeenCalledTimes(1)
  await bumpAt(0)
  await bumpAt(90)
  expect(handler).toHaveBeenCalledTimes(1)
  finish()
  await bumpAt(0)
  await bumpAt(90)
  expect(handler).toHaveBeenCalledTimes(2)
})
