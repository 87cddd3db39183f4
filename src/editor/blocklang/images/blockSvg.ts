/*
 * Turns the drawn group of a block into the text of a standalone SVG, which exportBlockImage.ts
 * then draws on a canvas. getPictureBox gives both the size and the view box, so a caller that
 * takes its pixel size from the same function keeps the proportions. The changes are made on a
 * clone, and the group on the page stays as it is.
 */
import { fetchBlob } from '#base/files.ts'
import { BINDING, Tamber } from '#blocks/tamber.ts'

import { getEditorWorkspace } from '../workspaces/editorWorkspace.ts'

const SVG = 'http://www.w3.org/2000/svg'
const XLINK = 'http://www.w3.org/1999/xlink'
const MARGIN = 5

/** The size of a block's picture. */
export function getPictureBox(group: SVGGraphicsElement): DOMRect {
  const { x, y, width, height } = group.getBBox()
  // The margin lies on both sides: a box of 100 by 40 at 0, 0 becomes 110 by 50 at -5, -5.
  return new DOMRect(x - MARGIN, y - MARGIN, width + 2 * MARGIN, height + 2 * MARGIN)
}

/** An SVG document that shows the block as the page does, without the page. */
export async function buildBlockSvg(group: SVGGraphicsElement): Promise<string> {
  const { x, y, width, height } = getPictureBox(group)
  const copy = group.cloneNode(true) as SVGGraphicsElement
  // getBBox measures in the group's own coordinates, before its transform. A transform left on the
  // copy would shift the drawing out of the view box.
  for (const name of ['width', 'height', 'transform']) copy.removeAttribute(name)
  for (const image of copy.querySelectorAll('image')) await inlineSvg(image)

  const style = document.createElementNS(SVG, 'style')
  const { CONTENT } = Tamber.di_container.get(BINDING.css)
  style.textContent = `${CONTENT} .tamberDropdownArrow { fill: rgba(0, 0, 0, .1); }`
  const definitions = getEditorWorkspace()?.options.svg_defs
  // Without an editor workspace the definitions are undefined, and join turns them into an empty
  // line.
  const parts = [definitions, style, copy].map((part) => part && toText(part))
  const box = [x, y, width, height].join(' ')
  return `<svg xmlns="${SVG}" xmlns:xlink="${XLINK}" width="${width}" height="${height}" viewBox="${box}">
${parts.join('\n')}
</svg>`
}

const toText = (element: Element) => new XMLSerializer().serializeToString(element)

/** A picture may not load others. */
async function inlineSvg(image: SVGImageElement): Promise<void> {
  const address = image.getAttributeNS(XLINK, 'href')
  if (!address?.endsWith('.svg')) return
  const text = await (await fetchBlob(address)).text()
  // Encoding keeps a # in the text from cutting the data address short.
  image.setAttributeNS(XLINK, 'href', `data:image/svg+xml,${encodeURIComponent(text)}`)
}
