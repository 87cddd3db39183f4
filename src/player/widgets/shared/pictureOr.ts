import { resolveImageUrl } from '#player/runtime/resources.ts'

/** The address of a picture that a widget names, else the default one. */
export const pictureOr = (defaultAddress: string, reference: unknown): string =>
  resolveImageUrl(reference) || defaultAddress
