/*
 * Times moving actors and touch tests, each through the stage and through a plain counterpart.
 * Both moving sides go through `moveAll`, which gets one function to place and one to draw, so
 * that the loop and the path are the same for the two. Stages and the bare renderer are opened on
 * first use, before the clock starts, and kept for later runs.
 */
import { Application, Sprite, Texture } from 'pixi.js'

import type { Actor } from '#stage/actor/actor.ts'
import { create_stage } from '#stage/components/createStage.ts'

import { timed, type Comparison } from '../comparison.ts'

const ACTORS = 1000
const FRAMES = 60
const WIDTH = 720
const HEIGHT = 1280

/** A square whose right half is transparent. */
function drawPicture(size: number): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  canvas.width = size
  canvas.height = size
  canvas.getContext('2d')!.fillRect(0, 0, size / 2, size)
  return canvas
}

/**
 * Shared by both sides and not set back, so a later run goes on along the path instead of
 * repeating places.
 */
let frame = 0

/** Moves everything and draws, again and again: the time of the script alone. */
function moveAll(place: (index: number, x: number, y: number) => void, draw: () => void) {
  return timed(() => {
    for (let count = 0; count < FRAMES; count++) {
      frame += 1
      for (let index = 0; index < ACTORS; index++) {
        // Around zero, within 300 sideways and 550 up and down, so the centres stay inside 720 by
        // 1280. For index 0 at frame 50 this is sin(1) * 300, about 252, and cos(1.25) * 550,
        // about 173.
        place(index, Math.sin(index + frame / 50) * 300, Math.cos(index * 1.7 + frame / 40) * 550)
      }
      draw()
    }
  })
}

async function openStage(actors: number, size: number) {
  const stage = create_stage()
  const view = document.createElement('canvas')
  await stage.init({ renderer: { width: WIDTH, height: HEIGHT, view, forceCanvas: true } })
  stage.scenes.load_scene('SCENE')
  stage.scenes.set_current_scene('SCENE')
  const texture_id = `SQUARE_${size}`
  await stage.textures.load_texture(texture_id, drawPicture(size))
  const cast = Array.from({ length: actors }, (_, index) => {
    const options = { actor_id: `ACTOR_${index}`, parent_scene_id: 'SCENE' }
    const actor = stage.actors.load_actor(options).value as Actor
    actor.add_style({ style_id: texture_id, texture_id, pivot: { x: 0, y: 0 } })
    actor.set_current_style(texture_id)
    return actor
  })
  return { stage, cast }
}

async function openBareRenderer() {
  const app = new Application()
  await app.init({ width: WIDTH, height: HEIGHT, preference: 'canvas', autoStart: false })
  const texture = Texture.from(drawPicture(40))
  const sprites = Array.from({ length: ACTORS }, () => new Sprite({ texture, anchor: 0.5 }))
  app.stage.addChild(...sprites)
  // Puts the origin in the middle of the view, since `moveAll` gives places on both sides of zero.
  app.stage.position.set(WIDTH / 2, HEIGHT / 2)
  return { app, sprites }
}

/**
 * Holds the promise, not its result: a call that comes while the stage is still opening waits for
 * the same one.
 */
let game: ReturnType<typeof openStage> | undefined
let bareGame: ReturnType<typeof openBareRenderer> | undefined

export const movingActors: Comparison = {
  what: `${FRAMES} frames with ${ACTORS.toLocaleString('en')} moving actors`,
  against: 'the bare renderer with the same sprites',
  wanted: 1.5,
  ours: async () => {
    const { stage, cast } = await (game ??= openStage(ACTORS, 40))
    return moveAll(
      (index, x, y) => cast[index]!.set_position(x, y),
      () => stage.render(),
    )
  },
  bare: async () => {
    const { app, sprites } = await (bareGame ??= openBareRenderer())
    return moveAll(
      (index, x, y) => sprites[index]!.position.set(x, y),
      () => app.render(),
    )
  },
}

const TOUCHES = 100
const SIZE = 200

let pair: ReturnType<typeof openStage> | undefined

/** Two halves that lie side by side: no pair of pixels ends the search. */
export const touchTests: Comparison = {
  what: `${TOUCHES} touch tests of two actors of ${SIZE} by ${SIZE}`,
  against: 'looking at every second pixel of both pictures, without turns and sizes',
  wanted: 10,
  ours: async () => {
    const { cast } = await (pair ??= openStage(2, SIZE))
    const [actor, other] = cast as [Actor, Actor]
    // Mirrors the second actor, so its filled half lies where the first one's is transparent.
    other.set_pixi_scale(-1, 1)
    return timed(() => {
      for (let count = 0; count < TOUCHES; count++) {
        if (actor.check_bumped_other(other)) throw new Error('halves side by side touch')
      }
    })
  },
  bare: () => {
    const context = drawPicture(SIZE).getContext('2d')!
    // One 32-bit number for each pixel: a transparent one is 0, and a filled one isn't, because
    // its alpha is 255.
    const pixels = new Uint32Array(context.getImageData(0, 0, SIZE, SIZE).data.buffer)
    return timed(() => {
      let shared = 0
      for (let count = 0; count < TOUCHES; count++) {
        for (let y = 0; y < SIZE; y += 2) {
          for (let x = 0; x < SIZE; x += 2) {
            // Reads the second picture mirrored. In row 0, x = 0 pairs the filled pixel 0 with the
            // transparent pixel 199, so the product of both tests is false, as it is for every
            // other x.
            const isShared = pixels[y * SIZE + x]! && pixels[y * SIZE + SIZE - 1 - x]!
            if (isShared) shared += 1
          }
        }
      }
      if (shared) throw new Error('halves side by side touch')
    })
  },
}
