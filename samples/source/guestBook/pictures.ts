// A cabin in the mountains at dusk, and the stamps that lie beside its guest book.

const svg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${content}</svg>`

/**
 * x is the middle of the trunk and y the ground it stands on. Other measures are shares of height,
 * so a tree keeps its shape at every size: with y 128 and height 44 the tip is at 84.
 */
const tree = (x: number, y: number, height: number, fill: string) => {
  // One tier, from its tip down to the right, back along the base and closed. It is 0.42 of the
  // height tall, so the tips at 0.78 and 0.54 reach up into the tiers above, whose bases are at
  // 0.58 and 0.36.
  const part = (top: number, width: number) =>
    `M${x} ${y - height * top}l${height * width} ${height * 0.42}h-${height * width * 2}z`
  // Tiers and trunk all run clockwise, so SVG's default fill rule leaves no holes where they
  // overlap.
  return `<path d="${part(1, 0.17)}${part(0.78, 0.24)}${part(0.54, 0.31)}M${x - height * 0.04} ${y - height * 0.15}h${height * 0.08}v${height * 0.15}h-${height * 0.08}z" fill="${fill}"/>`
}

/**
 * The radius cycles through 1, 1.4 and 1.8 by position, so a star put in the middle resizes those
 * after it.
 */
const stars = [
  [28, 30],
  [96, 16],
  [150, 42],
  [206, 20],
  [246, 58],
  [340, 84],
  [16, 86],
]
  .map(
    ([x, y], index) => `<circle cx="${x}" cy="${y}" r="${1 + (index % 3) * 0.4}" fill="#FFF3D6"/>`,
  )
  .join('')

const cabin = `
<path d="M262 122V96l26-20 26 20v26z" fill="#6B4436"/>
<path d="M262 104h52M262 113h52" stroke="#573528" stroke-width="1.500"/>
<path d="M300 76v-14h8v20z" fill="#573528"/>
<path d="M254 100l34-28 34 28-4 4-30-24-30 24z" fill="#F4EEE6"/>
<path d="M270 100h14v13h-14z" fill="#FFD37A"/><path d="M277 100v13M270 106.500h14" stroke="#6B4436" stroke-width="1.500"/>
<path d="M294 122v-20h12v20z" fill="#3E2721"/><circle cx="303" cy="113" r="1.200" fill="#FFD37A"/>
<path d="M304 56c-6-6 6-10 0-18" fill="none" stroke="#fff" stroke-opacity=".35" stroke-width="3" stroke-linecap="round"/>`

/**
 * Later shapes cover earlier ones, so the sky comes first and the trees follow the cabin. It has
 * no svg tag of its own, because the book or the sheet is added behind it in the same picture.
 */
const scene = `
<linearGradient id="sky" x2="0" y2="1"><stop stop-color="#2B3A63"/><stop offset=".24" stop-color="#7C6C94"/><stop offset=".34" stop-color="#E8A889"/></linearGradient>
<path d="M0 0h360v640H0z" fill="url(#sky)"/>${stars}
<path d="M324 22a14 14 0 1 1-17 20 15 15 0 0 0 17-20z" fill="#FFF3D6"/>
<path d="M0 128l44-24 34 16 56-22 46 26 60-40 50 30 70-18v50H0z" fill="#5A6490"/>
<path d="M134 98l-16 6.300 10 1 5 3 6-3 9 1zM240 84l-18 12 10 0 7 5 8-5 9-1z" fill="#F7E6DC"/>
<path d="M0 138c60-24 120-22 180-12s120 6 180-12v526H0z" fill="#2F4A4C"/>${cabin}
${tree(240, 128, 44, '#243B3D')}${tree(338, 124, 56, '#243B3D')}${tree(22, 138, 46, '#243B3D')}${tree(50, 134, 32, '#2A4345')}
<path d="M0 560h360v80H0z" fill="#2F4A4C"/>`

/** A page lies on others; each entry has a line below it. */
const book = `
<path d="M22 146h322v410a12 12 0 0 1-12 12H30z" fill="#20363A" opacity=".5"/>
<rect x="18" y="138" width="324" height="424" rx="12" fill="#D9CDB4"/>
<rect x="16" y="134" width="324" height="422" rx="12" fill="#EFE6D2"/>
<rect x="14" y="130" width="324" height="420" rx="12" fill="#FFFAEE"/>
<path d="M34 254h284M34 376h284" stroke="#DCCFB4" stroke-width="1.500" stroke-dasharray="1 6" stroke-linecap="round"/>`

/**
 * The shadow ends at the paper's right edge, 18 + 328 = 14 + 332 = 346, and shows as a strip
 * below.
 */
const sheet = `
<rect x="18" y="136" width="328" height="412" rx="12" fill="#20363A" opacity=".4"/>
<rect x="14" y="130" width="332" height="412" rx="12" fill="#FFFAEE"/>`

/**
 * The tilt, in degrees, turns about the middle of the 64 by 64 box. The drawing inherits line and
 * empty fill from the group, so it needs just its shapes.
 */
const stamp = (tilt: number, drawing: string) =>
  svg(
    64,
    64,
    `<g transform="rotate(${tilt} 32 32)" fill="none" stroke="#C5432E" stroke-width="2.500" stroke-linecap="round" stroke-linejoin="round"><circle cx="32" cy="32" r="28"/><circle cx="32" cy="32" r="24" stroke-width="1"/>${drawing}</g>`,
  )

const stamps = {
  松果: stamp(
    -8,
    '<path d="M32 15c9 5 13 13 12 21-1 7-6 11-12 12-6-1-11-5-12-12-1-8 3-16 12-21z"/><path d="M24 24l8 6 8-6M20.500 32l11.500 8 11.500-8M23 41l9 5 9-5M32 15v-3"/>',
  ),
  雪山: stamp(
    6,
    '<path d="M13 42l13-20 8 12 5-7 12 15z"/><path d="M21 30l4 3 3-2 3 3"/><circle cx="42" cy="20" r="3.500"/>',
  ),
  热茶: stamp(
    -4,
    '<path d="M18 29h23v8c0 6-4 10-9 10h-5c-5 0-9-4-9-10z"/><path d="M41 31h3c5 0 5 9 0 9h-4M25 24c-3-3 3-5 0-8M33 24c-3-3 3-5 0-8"/>',
  ),
  星星: stamp(9, '<path d="M32 15l5 11 12 1-9 8 3 12-11-6-11 6 3-12-9-8 12-1z"/>'),
}

/**
 * Object.keys gives plain strings; the cast keeps the exact names for the type checker.
 */
export const STAMPS = Object.keys(stamps) as (keyof typeof stamps)[]

export const pictures = {
  '本子.svg': svg(360, 640, scene + book),
  '信纸.svg': svg(360, 640, scene + sheet),
  ...Object.fromEntries(Object.entries(stamps).map(([name, drawing]) => [`${name}.svg`, drawing])),
}

const icon = (path: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1024 1024"><path d="${path}"/></svg>`

/**
 * The two are mirrored about x = 512: 640 in one is 1024 − 640 = 384 in the other, and the arcs
 * bend the other way.
 */
export const icons = {
  ICON_back: icon(
    'M640 196a48 48 0 0 1 68 68L460 512l248 248a48 48 0 0 1-68 68L358 546a48 48 0 0 1 0-68z',
  ),
  ICON_next: icon(
    'M384 196a48 48 0 0 0-68 68l248 248-248 248a48 48 0 0 0 68 68l282-282a48 48 0 0 0 0-68z',
  ),
}
