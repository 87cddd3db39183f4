import { create_stage } from '#stage/components/createStage.ts'
import type { HostMakers, RumpleStage } from '#stage/components/rumpleStage.ts'
import type { Stage } from '#stage/stage.ts'
import type { StageInitOptions } from '#stage/stageApp.ts'

import { valueOf } from './valueOf.ts'

interface StageSetting extends Partial<StageInitOptions> {
  width?: number
  height?: number
  /** Canvas pixels for each stage unit. */
  resolution?: number
  /** The 2-D canvas otherwise, as on the phone. */
  webgl?: boolean
  makers?: HostMakers
}

const open: Stage[] = []

/** A stage with one current scene, both named like the id. Draws only when told to. */
export async function openStage(setting: StageSetting = {}): Promise<RumpleStage> {
  const stage = await openEmptyStage(setting)
  stage.scenes.load_scene(stage.app.name)
  stage.scenes.set_current_scene(stage.app.name)
  return stage
}

export async function openEmptyStage(setting: StageSetting): Promise<RumpleStage> {
  const { id = 'STAGE', width = 200, height = 100, resolution = 1, ...others } = setting
  const { webgl = false, makers, ...options } = others
  const view = document.body.appendChild(document.createElement('canvas'))
  view.style.cssText = `display: block; width: ${width}px; height: ${height}px`
  const stage = create_stage(makers)
  open.push(stage)
  await stage.init({
    renderer: { width, height, view, resolution, forceCanvas: !webgl },
    id,
    ...options,
  })
  await stage.stage_animation.init()
  return stage
}

/** For afterEach: textures stay for the next test, under their ids. */
export function closeStages(): void {
  for (const stage of open.splice(0)) stage.destroy()
}

/** Lets sixtieths of a second pass on a stage that doesn't render by itself. */
export function runFrames(stage: Stage, count: number): void {
  const { ticker } = stage.app.get_app()
  for (let frame = 0; frame < count; frame++) ticker.update(ticker.lastTime + 1000 / 60)
}

/** A PNG of that size: the texts name the colours of its parts, left to right and row by row. */
export function drawPicture(width: number, height: number, rows: string[][]): string {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  const context = canvas.getContext('2d')!
  rows.forEach((row, y) =>
    row.forEach((colour, x) => {
      const [w, h] = [width / row.length, height / rows.length]
      context.fillStyle = colour
      context.fillRect(x * w, y * h, w, h)
    }),
  )
  return canvas.toDataURL()
}

export interface ActorSetting {
  /** Its costume: one colour, or parts as in `drawPicture`. */
  picture?: string | string[][]
  size?: [width: number, height: number]
  position?: [x: number, y: number]
  scene?: string
}

export async function addActor(stage: Stage, id: string, setting: ActorSetting = {}) {
  const { picture = 'red', size = [20, 20], position = [0, 0], scene } = setting
  const rows = typeof picture === 'string' ? [[picture]] : picture
  const texture_id = JSON.stringify([size, rows])
  await stage.textures.load_texture(texture_id, drawPicture(...size, rows))
  const parent_scene_id = scene ?? stage.scenes.get_current_scene()!
  const [x, y] = position
  const actor = valueOf(
    stage.actors.load_actor({ actor_id: id, parent_scene_id, position: { x, y } }),
  )
  actor.add_style({ style_id: 'STYLE', texture_id, pivot: { x: 0, y: 0 } })
  actor.set_current_style('STYLE')
  return actor
}

/** The colour at a point of the stage, as #rrggbbaa. */
export function colourAt(stage: Stage, x: number, y: number): string {
  const { width, height } = stage.get_view_size()
  const resolution = stage.app.get_app_view_resolution()
  const left = Math.floor((width / 2 + x) * resolution)
  const top = Math.floor((height / 2 - y) * resolution)
  const bytes = [...stage.extract_pixels(left, top, 1, 1)]
  return '#' + bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('')
}
