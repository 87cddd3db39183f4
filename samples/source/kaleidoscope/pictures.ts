/**
 * Builds as SVG text the paint swatches, wall and button icons of the kaleidoscope, and exports
 * them under the names its widgets ask for. A swatch spreads its colours evenly across a circle
 * from corner to corner, three of them at 0, 0.5 and 1. It needs at least two, as the offset is
 * divided by their number less one.
 */
const swatch = (...colours: string[]) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="52" height="52" viewBox="0 0 52 52"><defs><linearGradient id="a" x2="1" y2="1">${colours
    .map(
      (colour, index) => `<stop offset="${index / (colours.length - 1)}" stop-color="${colour}"/>`,
    )
    .join(
      '',
    )}</linearGradient></defs><circle cx="26" cy="26" r="23" fill="url(#a)" stroke="#fff" stroke-width="4"/></svg>`

/**
 * The stripes end at 560, and the skirting board and floor, drawn later, cover their lower ends.
 */
const wall = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 360 640"><path d="M0 0h360v640H0z" fill="#F3E7DA"/><path d="M0 0h360v640H0z" fill="none"/><g stroke="#E9D9C7" stroke-width="2">${[
  40, 80, 120, 160, 200, 240, 280, 320,
]
  .map((x) => `<path d="M${x} 0v560"/>`)
  .join(
    '',
  )}</g><path d="M0 556h360v84H0z" fill="#C79A6B"/><path d="M0 550h360v10H0z" fill="#fff"/></svg>`

export const pictures = {
  '彩虹.svg': swatch('#FF5D6C', '#FFC93C', '#4CD98A', '#4C9BFF', '#B46BFF'),
  '冰雪.svg': swatch('#E8FBFF', '#6FD3F2', '#4C6FFF'),
  '火焰.svg': swatch('#FFE45C', '#FF8A3C', '#E8313F'),
  '樱花.svg': swatch('#FFD1E8', '#FF7AC0', '#A94CE8'),
  '墙.svg': wall,
}

const icon = (path: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24"><path d="${path}"/></svg>`

/**
 * Each icon is a single path, so holes such as the inside of the frame depend on the direction of
 * its parts.
 */
export const icons = {
  ICON_wand: icon(
    'M3.300 18.600 14.500 7.400l2.100 2.100L5.400 20.700a1.500 1.500 0 0 1-2.100-2.100zM15.600 6.300l1-1a1.500 1.500 0 0 1 2.100 2.100l-1 1zM8 2l.9 2.100L11 5l-2.100.9L8 8l-.9-2.100L5 5l2.100-.9zM20 12l.9 2.100 2.100.9-2.100.9L20 18l-.9-2.100L17 15l2.100-.9z',
  ),
  ICON_eraser: icon(
    'M14.800 3.600a2 2 0 0 1 2.800 0l3.800 3.800a2 2 0 0 1 0 2.800L12.600 19H21v2H7.500l-4.900-4.900a2 2 0 0 1 0-2.800zM8.300 19h1.500l2.600-2.600-5.200-5.200L4 14.700z',
  ),
  ICON_frame: icon('M3 3h18v18H3zm3 3v12h12V6zm1.500 10.500 3-4.500 2.200 3 1.500-2 2.300 3.500z'),
}
