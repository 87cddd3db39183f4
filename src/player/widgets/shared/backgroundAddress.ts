import { resolveImageUrl } from '#player/runtime/resources.ts'

/** The address of the picture behind a screen or canvas, which names an image, an icon or an address. */
export function backgroundAddress(reference: string | undefined): string | undefined {
  const isAddress = /:\/\/|data:image\//.test(reference ?? '')
  return resolveImageUrl(reference) || (isAddress ? reference : undefined)
}
