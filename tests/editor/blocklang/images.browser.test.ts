/*
 * Exports blocks as pictures and checks size, margin, colour and failure. The good case goes
 * through the editor's store, where the picture arrives as a data URL, is loaded again and is read
 * pixel by pixel; the bad case awaits the download itself.
 */
import { expect, test, vi } from 'vitest'

import { loadImage } from '#base/files.ts'
import { Tamber } from '#blocks/tamber.ts'
import { downloadBlockImage, exportBlockImage } from '#editor/blocklang/images/exportBlockImage.ts'
import { startBlockEditor } from '#editor/startBlockEditor.ts'
import { editorStore } from '#editor/store/editorStore.ts'

import { block, savedBlocks, text } from '../../../samples/source/savedBlocks.ts'

const workspace = startBlockEditor(document.body)
const make = (words: string) => {
  workspace.clear()
  // The fixed id lets the export find the block by name, and clearing first keeps that id free for
  // the next one.
  const json = savedBlocks(block('console_log', { VALUE: text(words) }, { id: 'PRINT' }))
  Tamber.json.json_to_workspace(json, workspace)
  return workspace.get_block_by_id('PRINT')!
}

test('the picture of a block is twice as large as the block, and in its colours', async () => {
  const { width, height } = make('你好').svg_group.getBBox()
  await exportBlockImage('PRINT')
  const getPicture = () => editorStore.getState().common.blockImageDialogInfo.imgSrc
  await expect.poll(getPicture).toMatch(/^data:image\/png/)
  const picture = await loadImage(new Image(), getPicture())
  // Ten units are added to each side length before doubling, and fractions are cut off: a width of
  // 100.3 gives 220.6 and so 220 pixels.
  expect(picture.width).toBe(Math.floor(2 * (width + 10)))
  expect(picture.height).toBe(Math.floor(2 * (height + 10)))
  const pen = document.createElement('canvas').getContext('2d')!
  pen.drawImage(picture, 0, 0)
  const colourAt = (x: number, y: number) => [...pen.getImageData(x, y, 1, 1).data]
  // This near the corner lies the margin, which has to stay transparent.
  expect(colourAt(2, 2)).toEqual([0, 0, 0, 0])
  expect(colourAt(20, picture.height / 2)).toEqual([0x68, 0xcd, 0xff, 255])
})

test('a picture that can not be drawn ends with an error, not with an endless wait', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // No XML can hold this character.
  const broken = make('\u0001')
  await expect(downloadBlockImage(broken, broken.svg_group)).rejects.toThrow(
    "the picture can't be shown",
  )
})
