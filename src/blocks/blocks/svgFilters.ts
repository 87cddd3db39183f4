import { type CommentTheme, THEME_COLOR_MAP } from '#blocks/core/enumerations.ts'
import { create_svg_element, parse_to_SVG } from '#blocks/core/util/dom.ts'

/** Ids of the filters in the page's SVG. */
export const FILTER = {
  REPLACEMENT_GLOW: 'tamberReplacementGlowFilter',
  DRAG_SHADOW: 'tamberDragFilter',
  SURROUND_SHADOW: 'tamberSurroundShadowFilter',
  SELECTED: 'tamberSelectedFilter',
  BOXSHADOW: 'tamberBoxShadowFilter',
  SURROUND_SHADOW_DARK: 'tamberSurroundShadowDarkFilter',
  DISABLED_HEAD_ICON: 'tamberDisabledHeadIconFilter',
  FOCUSED: 'tamberFocusedFilter',
} as const

/** Makes all that shows at all opaque: a blur becomes a halo with a hard edge. */
const OPAQUE = '<feFuncA type="table" tableValues="0 1 1 1 1 1 1 1 1 1 1 1 1 1 1 1 1"/>'

const white_halo = (blur: number) => `
  <feGaussianBlur in="SourceGraphic" stdDeviation="${blur}"/>
  <feComponentTransfer result="outBlur">${OPAQUE}</feComponentTransfer>
  <feFlood flood-color="#FFFFFF" flood-opacity="1" result="outColor"/>
  <feComposite in="outColor" in2="outBlur" operator="in" result="outGlow"/>`

const black_shadow = (down: number, blur: number, opacity: number, result: string) => `
  <feOffset dx="0" dy="${down}" in="SourceAlpha" result="shadowOffsetOuter1"/>
  <feGaussianBlur stdDeviation="${blur}" in="shadowOffsetOuter1" result="shadowBlurOuter1"/>
  <feColorMatrix type="matrix" values="0 0 0 0 0   0 0 0 0 0   0 0 0 0 0  0 0 0 ${opacity} 0"
    in="shadowBlurOuter1" result="${result}"/>
  <feComposite in="SourceGraphic" in2="${result}" operator="over"/>`

const WIDE = 'x="-40%" y="-30%" width="180%" height="160%"'
const HIGH = 'x="-30%" y="-40%" width="160%" height="180%"'

const FILTERS: Record<keyof typeof FILTER, [attributes: string, content: string]> = {
  REPLACEMENT_GLOW: [
    WIDE,
    `${white_halo(1.5)}
    <feComposite in="SourceGraphic" in2="outGlow" operator="over"/>`,
  ],
  DRAG_SHADOW: [
    HIGH,
    `${white_halo(1)}
    <feGaussianBlur in="SourceAlpha" stdDeviation="6"/>
    <feOffset dx="0" dy="2"/>
    <feComponentTransfer result="outShadow"><feFuncA type="linear" slope="0.4"/></feComponentTransfer>
    <feMerge>
      <feMergeNode in="outShadow"/><feMergeNode in="outGlow"/><feMergeNode in="SourceGraphic"/>
    </feMerge>`,
  ],
  SURROUND_SHADOW: [
    HIGH,
    `<feFlood flood-color="#000" flood-opacity="0.2" result="shadowColor"/>
    <feComposite in="shadowColor" in2="SourceAlpha" operator="in" result="floodShape"/>
    <feGaussianBlur in="floodShape" stdDeviation="6" result="outShadow"/>
    <feOffset dx="0" dy="0"/>
    <feMerge><feMergeNode in="outShadow"/><feMergeNode in="SourceGraphic"/></feMerge>`,
  ],
  // In linear light the orange would be a pale yellow.
  SELECTED: [
    `${WIDE} color-interpolation-filters="sRGB"`,
    `<feGaussianBlur stdDeviation="1"/>
    <feComponentTransfer result="outColor">
      <feFuncR type="table" tableValues="1 1"/>
      <feFuncG type="table" tableValues="0.67 0.67"/>
      <feFuncB type="table" tableValues="0.21 0.21"/>
      ${OPAQUE}
    </feComponentTransfer>
    <feGaussianBlur result="outShadow" in="outColor" stdDeviation="4"/>
    <feComposite in="SourceGraphic" in2="outShadow" operator="over"/>`,
  ],
  BOXSHADOW: [
    'x="-47.9%" y="-43.8%" width="195.8%" height="195.8%" filterUnits="objectBoundingBox"',
    black_shadow(1, 3, 0.25, 'outGlow'),
  ],
  SURROUND_SHADOW_DARK: [
    'x="-21.1%" y="-23.1%" width="140.1%" height="142.5%" filterUnits="objectBoundingBox"',
    black_shadow(0, 2, 0.4, 'outShadow'),
  ],
  DISABLED_HEAD_ICON: ['', '<feColorMatrix in="SourceGraphic" type="saturate" values="0"/>'],
  FOCUSED: [
    HIGH,
    `<feGaussianBlur stdDeviation="1"/>
    <feComponentTransfer result="outColor">${OPAQUE}</feComponentTransfer>
    <feGaussianBlur result="outShadow" in="outColor" stdDeviation="4"/>
    <feComposite in="SourceGraphic" in2="outShadow" operator="over"/>`,
  ],
}

const COMMENT_GRADIENTS: Record<CommentTheme, [top: string, bottom: string]> = {
  RED: ['#FF838D', '#F04E39'],
  BLUE: ['#70C3FF', '#3882FF'],
  GREEN: ['#A1FF5C', '#26E32D'],
  YELLOW: ['#FFE06B', '#FFB93A'],
}

/** Adds the filters that aren't there yet. */
export function inject_extra_filters(defs: SVGDefsElement): void {
  const present = new Set(Array.from(defs.children, ({ id }) => id))
  for (const key of Object.keys(FILTER) as (keyof typeof FILTER)[]) {
    const id = FILTER[key]
    if (present.has(id)) continue
    const [attributes, content] = FILTERS[key]
    defs.append(parse_to_SVG(`<filter id="${id}" ${attributes}>${content}</filter>`))
  }
}

/** Colours for the icons of comments, from top to bottom. */
export function inject_comment_filters(defs: SVGDefsElement): void {
  for (const theme of Object.keys(THEME_COLOR_MAP) as CommentTheme[]) {
    const gradient = create_svg_element(
      'linearGradient',
      {
        id: `CommentLinearGradient-${theme}`,
        x1: '50%',
        y1: '0%',
        x2: '50%',
        y2: '85.4676513%',
      },
      defs,
    )
    const [top, bottom] = COMMENT_GRADIENTS[theme]
    create_svg_element('stop', { offset: '0%', 'stop-color': top }, gradient)
    create_svg_element('stop', { offset: '100%', 'stop-color': bottom }, gradient)
  }
}
