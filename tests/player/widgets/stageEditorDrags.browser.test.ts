import { afterEach, expect, test } from 'vitest'

import { playExample } from '../../stage/examples/playExample.ts'
import { proportions } from '../../stage/examples/transformBox.ts'
import { closeStages } from '../../stage/openStage.ts'

afterEach(closeStages)

test('a face keeps its proportions in the box, and its place', async () => {
  const { stage, find, drag } = await playExample(proportions)
  const editor = stage.components.get_editor()!
  await expect.poll(() => editor.scale_btn.texture.width).toBe(32)
  const face = find('LARGE')
  const place = face.get_position()
  const handle = (name: 'scale_btn' | 'rotate_btn'): [x: number, y: number] => {
    stage.app.get_app().render()
    const { x, y } = stage.app.get_app().stage.toLocal({ x: 0, y: 0 }, editor[name])
    return [x, -y]
  }
  const [x, y] = handle('scale_btn')
  await drag([x, y], [x + 10, y - 10], [x + 20, y - 20])
  const { x: width, y: height } = face.get_scale()
  expect(width).toBeGreaterThan(2.3)
  expect(width / height).toBeCloseTo(2)
  const [right, top] = handle('rotate_btn')
  const [dx, dy] = [right - place.x, top - place.y]
  await drag([right, top], [place.x + dy, place.y - dx])
  expect(face.get_rotation()).toBeCloseTo(-Math.PI / 2)
  expect(face.get_position()).toEqual(place)
})
