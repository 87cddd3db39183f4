import type { ResizeMode } from '#work/widgetTypes.ts'

export const IMAGE_ICON = 'icon-widget-image'

export interface ImageAttributes {
  /** A picture's id, an icon's name with ".svg", or an address. */
  fileId?: string
  backgroundColor?: string
  resizeMode?: ResizeMode
  borderRadius?: number
}

/** Stands for a picture that is missing on a screen. */
export const TRANSPARENT_GIF =
  'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'

/** Stands for a picture that is missing in a row of a list. */
export const IMAGE_PLACEHOLDER_URL = `data:image/svg+xml,${encodeURIComponent(`
<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96">
  <path fill="#f1eff5" d="M0 0h96v96H0z"/>
  <g fill="none" stroke="#c3bbd0" stroke-width="3" stroke-linejoin="round">
    <rect x="26" y="30" width="44" height="36" rx="5"/>
    <path d="m28 62 13-13 8 8 7-6 12 11"/>
  </g>
  <circle cx="57" cy="41" r="4" fill="#c3bbd0"/>
</svg>`)}`
