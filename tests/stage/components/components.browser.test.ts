import { Container } from 'pixi.js'
import { afterEach, expect, test, vi } from 'vitest'

import { ResourceLoaderQueue } from '#stage/components/resourceLoaderQueue.ts'
import { RumpleStage } from '#stage/components/rumpleStage.ts'

import sheetUrl from '../examples/walker.json?url'

let stage: RumpleStage

afterEach(() => {
  stage.destroy()
  vi.restoreAllMocks()
})

function component(label: string) {
  const node = new Container({ label })
  return {
    set_parent: (parent: Container) => void parent.addChild(node),
    destroy: () => node.destroy(),
  }
}

async function openStage(): Promise<RumpleStage> {
  let grids = 0
  const makers: object = {
    grid: () => component(`grid ${(grids += 1)}`),
    border_box: () => component('border box'),
    camera: () => component('camera'),
  }
  stage = new RumpleStage(makers)
  await stage.init({
    renderer: { width: 10, height: 10, view: document.createElement('canvas'), forceCanvas: true },
  })
  stage.scenes.load_scene('ONE')
  stage.scenes.load_scene('TWO')
  return stage
}

const labels = (node: Container) => node.children.map(({ label }) => label)

test('components keep their order above the scenes, whichever came first', async () => {
  const { app, components } = await openStage()
  const root = app.get_app().stage
  components.init({ grid: true })
  root.addChild(new Container({ label: 'late' }))
  components.init({ border_box: true, grid: true })
  expect(labels(root)).toEqual(['scenes', 'late', 'border box', 'grid 1'])
  components.destroy({ grid: true, camera: true })
  components.init({ grid: true })
  expect(labels(root)).toEqual(['scenes', 'late', 'border box', 'grid 2'])
})

test('the camera’s picture moves into each scene that is shown, above the background', async () => {
  const { components, scenes, data } = await openStage()
  components.init({ camera: { parent_scene_id: 'ONE' } })
  const placeIn = (id: string) =>
    data
      .get_internal_scene(id)!
      .container.children.indexOf(components.get_scene_children_container())
  expect([placeIn('ONE'), placeIn('TWO')]).toEqual([1, -1])
  scenes.set_current_scene('TWO')
  expect([placeIn('ONE'), placeIn('TWO')]).toEqual([-1, 1])
  scenes.destroy_scene('TWO')
  scenes.set_current_scene('ONE')
  expect(placeIn('ONE')).toBe(1)
  expect(labels(components.get_scene_children_container())).toEqual(['camera'])
})

test('a stage ends its components, and they no longer follow the scenes of others', async () => {
  const { app, components, events } = await openStage()
  components.init({ grid: true, camera: {} })
  const grid = app.get_app().stage.children[1]!
  stage.destroy()
  expect([grid.destroyed, components.get_grid()]).toEqual([true, undefined])
  expect(() => events.fire('scene:current_scene_changed', 'ONE')).not.toThrow()
})

test('sheets come one after the other, and neither a bad one nor a failing component stops them', async () => {
  await openStage()
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  const queue = new ResourceLoaderQueue()
  const outcomes: string[] = []
  const task = (url: string, name: string) => ({
    url,
    on_success: () => void outcomes.push(`${name} has it`),
    on_error: (error: unknown) => void outcomes.push(`${name}: ${String(error)}`),
  })
  const fail = () => {
    throw new Error('destroyed meanwhile')
  }
  queue.add({ url: sheetUrl, on_success: fail })
  queue.add(task('data:application/json,{}', 'second'))
  queue.add(task(sheetUrl, 'third'))
  await expect.poll(() => queue.is_loading).toBe(false)
  expect(outcomes).toEqual(['second: Error: Cannot load the image of sprite sheet', 'third has it'])
  expect(told).toHaveBeenCalledOnce()
  // What is there already doesn't wait.
  queue.add(task(sheetUrl, 'fourth'))
  expect(outcomes).toHaveLength(3)
  expect(Object.keys(queue.get_resources().get(sheetUrl)!.textures)).toContain('walk1')
})
