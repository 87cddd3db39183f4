// Turns what attributes say of pictures and icons into addresses and records.
import { isResourceUrl } from '#base/urls.ts'
import { getStore } from '#player/core/store.ts'
import { getFileUrl, type IconFileRecord } from '#work/records.ts'

/** The reference is an address, a picture's id, or an icon's name with ".svg". */
export function resolveImageUrl(reference: unknown): string | undefined {
  if (typeof reference !== 'string') return undefined
  if (reference === '' || isResourceUrl(reference)) return reference
  const image = getStore().getState().imageFileMap.get(reference)
  if (image && getFileUrl(image)) return getFileUrl(image)
  const icon = findIconByFileName(reference)
  return icon && getFileUrl(icon)
}

/** The empty text counts: it takes a picture away. */
export const hasImageResource = (reference: unknown): reference is string =>
  resolveImageUrl(reference) !== undefined

/** Something to draw in the widget's own colour, or the address of a picture. */
export function resolveIconResource(reference: unknown): IconFileRecord | string | undefined {
  if (typeof reference !== 'string') return undefined
  const { iconFileMap, imageFileMap } = getStore().getState()
  const icon = iconFileMap.get(reference) ?? findIconByFileName(reference)
  if (icon) return icon

  const image = imageFileMap.get(reference)
  const url = isResourceUrl(reference) ? reference : image ? getFileUrl(image) : ''
  if (image?.extension === '.svg') {
    return { id: image.id, name: image.id, source: image.source, cdnUrl: url }
  }
  return url.endsWith('.svg') ? { id: url, name: url, cdnUrl: url } : url
}

export const hasIconResource = (reference: unknown): boolean =>
  Boolean(resolveIconResource(reference))

function findIconByFileName(name: string): IconFileRecord | undefined {
  if (!name.endsWith('.svg')) return undefined
  const { iconFileMap } = getStore().getState()
  return [...iconFileMap.values()].find((icon) => `${icon.name}.svg` === name)
}
