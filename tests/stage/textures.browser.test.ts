import { afterEach, expect, test, vi } from 'vitest'

import { wavFile } from '../../samples/wavFile.ts'
import sheetUrl from './examples/walker.json?url'
import { addActor, closeStages, colourAt, drawPicture, openStage } from './openStage.ts'

afterEach(closeStages)

const picture = (colour: string) => drawPicture(20, 20, [[colour]])

const messageOf = (error: unknown) => (error as { error: { message: string } }).error.message

test('two loads of one id show the first picture, and both wait for it', async () => {
  const { textures, data } = await openStage()
  const loads = [textures.load_texture('TWICE', picture('red'))]
  loads.push(textures.load_texture('TWICE', picture('blue')))
  expect(data.get_texture('TWICE')).toBe(undefined)
  const [first, second] = await Promise.all(loads)
  expect(first).toBe(undefined)
  expect(messageOf(second)).toBe('Texture TWICE already exists. Please use new texture id')
  expect(textures.get_texture_img_url('TWICE').value).toBe(picture('red'))
  expect(data.get_texture_points_color_data('TWICE')).toHaveLength(400)
})

test('a picture that can’t be loaded rejects, and the next try loads anew', async () => {
  const { textures, data } = await openStage()
  const broken = 'data:image/png;base64,broken'
  await expect(textures.load_texture('BROKEN', broken)).rejects.toThrow('decode')
  await expect(textures.load_texture('BROKEN', broken)).rejects.toThrow('decode')
  expect(await textures.load_texture('BROKEN', picture('#123456'))).toBe(undefined)
  expect(data.get_texture('BROKEN')).toBeDefined()
})

test('a video that holds a sound alone rejects', async () => {
  const { textures } = await openStage()
  const sound = new Blob([wavFile([0, 0.1, 0], 8000)], { type: 'audio/wav' })
  const video = document.createElement('video')
  video.src = URL.createObjectURL(sound)
  await expect(textures.load_texture('SOUND', video)).rejects.toThrow('no picture')
})

test('a picture stays while another texture, or another stage, shows it', async () => {
  const stage = await openStage()
  const other = await openStage({ id: 'OTHER' })
  await stage.textures.load_texture('ONE', picture('#00ffff'))
  expect(messageOf(await stage.textures.load_texture('TWO', picture('#00ffff')))).toContain(
    'already available',
  )
  const actors = await Promise.all([stage, other].map((place) => addActor(place, 'A')))
  for (const actor of actors) {
    actor.add_style({ style_id: 'TWO', texture_id: 'TWO', pivot: { x: 0, y: 0 } })
    actor.set_current_style('TWO')
  }
  stage.textures.destroy_texture('ONE')
  expect(colourAt(stage, 0, 0)).toBe('#00ffffff')
  stage.textures.destroy_texture('TWO')
  expect(colourAt(other, 0, 0)).toBe('#00ffffff')
  stage.destroy()
  expect(colourAt(other, 0, 0)).toBe('#00ffffff')
  expect(messageOf(other.textures.destroy_texture('TWO'))).toBe('Cannot find texture TWO')
})

test('a picture whose pixels may not be read is shown, and never touched', async () => {
  const stage = await openStage()
  const read = vi.spyOn(CanvasRenderingContext2D.prototype, 'getImageData')
  read.mockImplementation(() => {
    throw new DOMException('tainted', 'SecurityError')
  })
  const actor = await addActor(stage, 'A', { picture: '#ff00ff' })
  expect([actor.hit_test(0, 0), actor.hit_test(0, 0)]).toEqual([false, false])
  expect(actor.check_relation_with_edge('collision')).toBe(false)
  expect(read).toHaveBeenCalledTimes(1)
  read.mockRestore()
  expect(colourAt(stage, 0, 0)).toBe('#ff00ffff')
})

test('frames of a sprite sheet are hit and stamped like pictures of their own', async () => {
  const stage = await openStage()
  const loads = [sheetUrl, sheetUrl].map((url) => stage.textures.load_sprite_sheet(url))
  const [frames, busy] = await Promise.all(loads)
  expect(messageOf(busy)).toBe('Sprite sheet is being loaded.')
  expect(frames).toEqual(['walk1', 'walk2', 'walk3', 'walk4'])
  expect(await stage.textures.load_sprite_sheet(sheetUrl)).toEqual(frames)
  expect(messageOf(stage.textures.destroy_texture('walk1'))).toBe(
    'Texture walk1 is part of sprite sheet. Cannot destroy it alone',
  )
  const walker = await addActor(stage, 'WALKER')
  for (const id of frames as string[]) {
    walker.add_style({ style_id: id, texture_id: id, pivot: { x: 0, y: 0 } })
    walker.set_current_style(id)
    expect(walker.get_width()).toBe(64)
    const points = [-20, -10, 0, 10, 20].flatMap((x) => [-40, -20, 0, 20, 30].map((y) => [x, y]))
    const shown = points.map(([x, y]) => colourAt(stage, x!, y!))
    const hit = points.map(([x, y]) => walker.hit_test(x! + 0.5, y! - 0.5))
    expect(hit).toEqual(shown.map((colour) => colour !== '#000000ff'))
    expect(new Set(hit).size).toBe(2)
    walker.get_brush().draw_image_stamp()
    walker.set_visible(false)
    expect(points.map(([x, y]) => colourAt(stage, x!, y!))).toEqual(shown)
    walker.get_brush().clear()
    walker.set_visible(true)
  }
  stage.textures.destroy_sprite_sheet(sheetUrl)
  expect(stage.data.get_texture('walk1')).toBe(undefined)
})

test('a drawing keeps its size and stays sharp when it is enlarged', async () => {
  const stage = await openStage()
  const address = `data:image/svg+xml,${encodeURIComponent(
    '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><path d="M0 0h4.5v9H0z" fill="red"/></svg>',
  )}`
  await stage.textures.load_texture('DRAWING', address)
  expect(stage.textures.get_texture_img_url('DRAWING').value).toBe(address)
  const actor = await addActor(stage, 'A')
  actor.add_style({ style_id: 'DRAWING', texture_id: 'DRAWING', pivot: { x: 0, y: 0 } })
  actor.set_current_style('DRAWING')
  expect([actor.get_width(), actor.hit_test(-3, 0), actor.hit_test(3, 0)]).toEqual([9, true, false])
  actor.set_scale(20)
  expect([-80, -2, 2].map((x) => colourAt(stage, x, 0))).toEqual([
    '#ff0000ff',
    '#ff0000ff',
    '#000000ff',
  ])
})

test.each([
  ['missing.json', /./],
  ['data:application/json,{"frames":{},"meta":{"image":"data:,"}}', /Cannot load the image/],
  ['data:application/json,{}', /Cannot load the image/],
  [`data:application/json,{"meta":{"image":"${picture('red')}"}}`, /Cannot parse/],
])('the sprite sheet %s gives an error', async (url, message) => {
  const { textures } = await openStage()
  expect(messageOf(await textures.load_sprite_sheet(url))).toMatch(message)
})
