import { downloadUrl, loadImage } from '#base/files.ts'
import type { BlockSvg } from '#blocks/tamber.ts'
import { setBlockImageDialogInfo } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'

import { getBlockById } from '../workspaces/blockQueries.ts'
import { buildBlockSvg, getPictureBox } from './blockSvg.ts'

const SCALE = 2

/** Shows the picture of a block in the dialog from which one can save it. */
export async function exportBlockImage(blockId: string, scale = SCALE): Promise<void> {
  const block = getBlockById(blockId)
  if (!block) return
  block.workspace?.draw_whole(block)
  const { width, height } = getPictureBox(block.svg_group)
  const text = await buildBlockSvg(block.svg_group)
  rasterizeSvg(text, width * scale, height * scale, 'png', (picture) => {
    dispatchEditorAction(setBlockImageDialogInfo(true, picture))
  })
}

/** Gives the name under which the picture was saved. */
export async function downloadBlockImage(
  block: BlockSvg,
  group: SVGGraphicsElement,
): Promise<string> {
  block.workspace?.draw_whole(block)
  const { width, height } = getPictureBox(group)
  const text = await buildBlockSvg(group)
  const picture = await drawSvg(text, width * SCALE, height * SCALE, 'png')
  const name = getFileName(block)
  downloadUrl(picture, `${name}.png`)
  return name
}

type PictureFormat = 'png' | 'jpeg' | 'webp'

/** Calls back with a data address, but never when the picture can't be drawn. */
function rasterizeSvg(
  text: string,
  width: number,
  height: number,
  format: PictureFormat,
  callback: (picture: string) => void,
): void {
  drawSvg(text, width, height, format).then(callback).catch(console.error)
}

async function drawSvg(
  text: string,
  width: number,
  height: number,
  format: PictureFormat,
): Promise<string> {
  const image = await loadImage(new Image(), `data:image/svg+xml,${encodeURIComponent(text)}`)
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  canvas.getContext('2d')?.drawImage(image, 0, 0, width, height)
  return canvas.toDataURL(`image/${format}`)
}

/** Blocks of widgets share their type: what they are about tells them apart. */
function getFileName(block: BlockSvg): string {
  const part = /^widget_(event|get|set|method)$/.exec(block.type)?.[1]
  if (!part) return block.type
  const mutation = block.mutationToDom?.()
  const read = (name: string) => mutation?.getAttribute(name) ?? ''
  const key = part === 'get' || part === 'set' ? 'property' : part
  return `${read('widget_type').toLowerCase()}_${part}_${read(key)}`
}
