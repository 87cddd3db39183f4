/** The black layer over the page. Its opacity stands for the brightness of the screen. */
export const SCREEN_MASK_ID = 'toviScreenMask'
