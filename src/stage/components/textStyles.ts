// How the stage's components write. Families are tried in the order of the list.
import type { TextStyleOptions } from 'pixi.js'

/**
 * These lists end in a generic family, so that a device without the named fonts still finds one.
 */
const PING_FANG = ['PingFangSC', 'Microsoft YaHei', 'sans-serif']
const PING_FANG_REGULAR = ['PingFangSC-Regular', 'Microsoft YaHei', 'sans-serif']
const YA_HEI = ['Microsoft YaHei', 'sans-serif']
const NOTO = ['NotoSansCJKsc-Medium', 'NotoSansCJKsc', 'sans-serif']
const HEITI = ['STHeitiSC-Medium', 'Microsoft YaHei', 'sans-serif']
const LIST_TITLE = ['PingFangSC-Medium', 'PingFang SC', 'sans-serif']

/**
 * Eight full-width characters of 26 fill a line of 208. Words longer than a line are broken, or
 * they would stick out. Three lines take 108, as the line height counts and not the font size.
 */
export const ACTOR_BUBBLE_TEXT_STYLE = {
  fontFamily: ['PingFangSC-Medium', 'Microsoft YaHei', 'sans-serif'],
  fontSize: 26,
  fill: '#666666',
  wordWrap: true,
  wordWrapWidth: 208,
  breakWords: true,
  lineHeight: 36,
}

export const EDITOR_VALUE_TEXT_STYLE: TextStyleOptions = {
  fontFamily: NOTO,
  fontSize: 19,
  fontWeight: '500',
  fill: 0xffffff,
  align: 'center',
}

/**
 * Names no fill, so the renderer's default, black, applies unless the text sets its own.
 */
export const VOICE_BUTTON_TEXT_STYLE: TextStyleOptions = {
  fontFamily: PING_FANG,
  fontSize: 20,
  fontWeight: '500',
  align: 'center',
}

/**
 * A line holds 27 full-width characters of 20, which take 540 of the 550; the next one wraps.
 */
export const VOICE_CONTENT_TEXT_STYLE: TextStyleOptions = {
  fontFamily: PING_FANG,
  fontSize: 20,
  fontWeight: '400',
  fill: '#000000',
  align: 'left',
  lineHeight: 26,
  wordWrap: true,
  wordWrapWidth: 550,
  breakWords: true,
}

export const STAGE_DIALOG_NAME_TEXT_STYLE: TextStyleOptions = {
  fontFamily: YA_HEI,
  fontSize: 21,
  fill: '#498AD9',
}

/**
 * Does not wrap by itself: without further settings, only line breaks in the text start a new
 * line.
 */
export const STAGE_DIALOG_CONTENT_TEXT_STYLE: TextStyleOptions = {
  fontFamily: YA_HEI,
  fontSize: 22,
  fill: '#333333',
}

export const STAGE_DIALOG_NEXT_TEXT_STYLE: TextStyleOptions = {
  fontFamily: YA_HEI,
  fontSize: 21,
  fill: '#AEAEAE',
}

export const GRID_LABEL_TEXT_STYLE: TextStyleOptions = {
  fontFamily: ['STHeitiSC-Medium', 'sans-serif'],
  fontSize: 16,
  fontWeight: 'bold',
  fill: '#000000',
}

/**
 * Must match the grid's other label style in all but the fill: both copies of a number are laid
 * one unit apart and would not line up with another font, size or weight.
 */
export const GRID_LABEL_SHADOW_TEXT_STYLE: TextStyleOptions = {
  fontFamily: ['STHeitiSC-Medium', 'sans-serif'],
  fontSize: 16,
  fontWeight: 'bold',
  fill: '#ffffff',
}

export const SELECTION_TEXT_STYLE: TextStyleOptions = { fontFamily: YA_HEI, fontSize: 22 }

export const TIMER_TIME_TEXT_STYLE: TextStyleOptions = {
  fontFamily: NOTO,
  fontSize: 30,
  fontWeight: '900',
  fill: '#6B3C3C',
}

/**
 * Shares family, weight and colour with the time, so that both read as one text in two sizes.
 */
export const TIMER_UNIT_TEXT_STYLE: TextStyleOptions = {
  fontFamily: NOTO,
  fontSize: 18,
  fontWeight: '900',
  fill: '#6B3C3C',
}

export const VARIABLE_VALUE_TEXT_STYLE: TextStyleOptions = {
  fontFamily: NOTO,
  fontSize: 18,
  fill: 0x000000,
}

export const VARIABLE_NAME_TEXT_STYLE: TextStyleOptions = {
  fontFamily: NOTO,
  fontSize: 18,
  fill: 0xffffff,
}

export const VARIABLE_PREFIX_TEXT_STYLE: TextStyleOptions = {
  fontFamily: NOTO,
  fontSize: 18,
  fill: 0x523939,
}

/**
 * The stroke has the colour of the fill and no width of its own, so the renderer's default of 1
 * applies: it makes the letters bolder rather than outlining them.
 */
export const VARIABLE_ICON_VALUE_TEXT_STYLE: TextStyleOptions = {
  fontFamily: NOTO,
  fontSize: 18,
  fill: 0xffffff,
  stroke: { color: 0xffffff },
}

/**
 * The white outline keeps the black digits readable on a dark ground. At an angle of 30 degrees
 * and a distance of 2, the shadow falls about 1.7 to the right and 1 down.
 */
export const VARIABLE_PLAIN_VALUE_TEXT_STYLE: TextStyleOptions = {
  fontFamily: ['NotoSansCJKsc-Black', 'NotoSansCJKsc', 'sans-serif'],
  fontSize: 45,
  fill: '#000000',
  stroke: { color: '#ffffff', width: 3 },
  dropShadow: { color: '#333333', blur: 2, angle: Math.PI / 6, distance: 2 },
}

export const LIST_TITLE_TEXT_STYLE: TextStyleOptions = {
  fontFamily: LIST_TITLE,
  fontSize: 20,
  fontWeight: '500',
  fill: '#FFFFFF',
  align: 'center',
}

export const LIST_PREFIX_TEXT_STYLE: TextStyleOptions = {
  fontFamily: LIST_TITLE,
  fontSize: 20,
  fontWeight: '500',
  fill: '#523939',
  align: 'center',
}

export const LIST_EMPTY_TEXT_STYLE: TextStyleOptions = {
  fontFamily: HEITI,
  fontSize: 16,
  fontWeight: 'bold',
  align: 'center',
}

export const LIST_VALUE_TEXT_STYLE: TextStyleOptions = {
  fontFamily: HEITI,
  fontSize: 17.5,
  fontWeight: 'bold',
  fill: '#43372E',
  align: 'center',
}

/**
 * The last two digits are the opacity: 7f is 127 of 255, so the black is half transparent. Size
 * and weight equal those of the values.
 */
export const LIST_INDEX_TEXT_STYLE: TextStyleOptions = {
  fontFamily: HEITI,
  fontSize: 17.5,
  fontWeight: 'bold',
  fill: '#0000007f',
  align: 'center',
}

export const TRANSLATE_TITLE_TEXT_STYLE: TextStyleOptions = {
  fontFamily: PING_FANG_REGULAR,
  fontSize: 20,
  fill: '#808080',
}

/**
 * Wrapping is on without a width, so whoever uses this should set one: the renderer's default of
 * 100 has room for only three full-width characters of 28.
 */
export const TRANSLATE_TEXT_STYLE: TextStyleOptions = {
  fontFamily: PING_FANG_REGULAR,
  fontSize: 28,
  fill: '#000000',
  wordWrap: true,
  breakWords: true,
}

export const LOADING_BANNER_TEXT_STYLE: TextStyleOptions = {
  fontFamily: ['sans-serif'],
  fontSize: 24,
  fill: '#ffffff',
}
