// The white space around a code, in pixels of the picture.
export const DEFAULT_MARGIN = 10
export const MAX_MARGIN = 100
