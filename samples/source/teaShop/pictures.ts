// A cup of tea in layers that lie on each other, a paper bag to write on, and the shop around them.

const INK = '#4B3425'
const STRAW = '#E2725B'

/**
 * Width and height set only the viewBox, so the widget decides the size on screen. Pieces are
 * painted in the order given, later ones over earlier ones.
 */
const svg = (width: number, height: number, ...content: string[]) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${content.join('\n')}</svg>`

/** Every layer has the size of the whole cup. */
const layer = (...content: string[]) => svg(180, 250, ...content)

/**
 * The text in more is put into the tag as it stands, so it must be complete attributes, such as
 * opacity or a dash pattern.
 */
const line = (path: string, width: number, colour: string, more = '') =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`

/**
 * Starts at the left of the rim, 120 wide at y 66, and narrows to a rounded bottom at y 237.
 */
const CUP = 'M30 66h120l-13 158a14 14 0 0 1-14 13H57a14 14 0 0 1-14-13z'
/**
 * Has a wavy top and the lower part of CUP. Its right side runs from 147, 97 by -10, 127 to 137,
 * 224, which is just where the side of CUP ends, so a change to one outline needs the same change
 * to the other.
 */
const TEA = 'M33 96c20-8 38 7 58 1s38-5 56 0l-10 127a14 14 0 0 1-14 13H57a14 14 0 0 1-14-13z'

const FACE = `<g fill="${INK}"><circle cx="72" cy="158" r="4.500"/><circle cx="108" cy="158" r="4.500"/></g>
${line('M84 164q6 7 12 0', 3.5, INK)}
<g fill="#FF8C7A" opacity=".5"><ellipse cx="61" cy="168" rx="7" ry="4.500"/><ellipse cx="119" cy="168" rx="7" ry="4.500"/></g>`

/**
 * The order makes the cup: shadow and straw first, then the glass over the straw's foot, the tea
 * with its lighter band, the face, and the lid last, which hides where the straw enters. Only the
 * two colours vary, so every tea has the same outline and the layers of ice and extras fit them
 * all.
 */
const cup = (tea: string, light: string) =>
  layer(
    `<ellipse cx="90" cy="239" rx="56" ry="7" fill="${INK}" opacity=".12"/>`,
    line('M104 66 122 8', 10, STRAW),
    line('M108 52 120 14', 3, '#fff', 'opacity=".35"'),
    `<path d="${CUP}" fill="#fff" opacity=".75"/>`,
    `<path d="${TEA}" fill="${tea}"/>`,
    `<path d="M33 96c20-8 38 7 58 1s38-5 56 0l-1 13c-18-6-36-2-56 3s-36-8-56-1z" fill="${light}"/>`,
    line('M48 118l7 84', 7, '#fff', 'opacity=".35"'),
    FACE,
    `<path d="M24 58a8 8 0 0 1 8-8h116a8 8 0 0 1 8 8v6a6 6 0 0 1-6 6H30a6 6 0 0 1-6-6z" fill="#fff"/>`,
    `<path d="M24 62h132v2a6 6 0 0 1-6 6H30a6 6 0 0 1-6-6z" fill="${INK}" opacity=".08"/>`,
  )

/**
 * The glint has a fixed size and offset: for a dot at 57, 226 it lies at 55, 223.5. It reaches
 * about 5 from the centre, so a radius below that would let it stick out.
 */
const dots = (places: [number, number][], radius: number) =>
  places
    .map(
      ([x, y]) =>
        `<circle cx="${x}" cy="${y}" r="${radius}" fill="${INK}"/><circle cx="${x - 2}" cy="${y - 2.5}" r="1.800" fill="#fff" opacity=".6"/>`,
    )
    .join('')

/**
 * The square is drawn around the origin, then turned, then moved, so it turns about its own middle
 * and x and y are its centre. Size 22 gives a square from -11 to 11 with corners of 5.5.
 */
const cube = (x: number, y: number, size: number, turn: number, look: string) =>
  `<rect x="${-size / 2}" y="${-size / 2}" width="${size}" height="${size}" rx="${size / 4}" transform="translate(${x} ${y}) rotate(${turn})" ${look}/>`

/**
 * Half transparent, so that the tea shows through.
 */
const ICE = 'fill="#fff" fill-opacity=".5" stroke="#fff" stroke-opacity=".85" stroke-width="2"'
const JELLY = 'fill="#FFF7DC" fill-opacity=".92"'

/**
 * The keys are file names that the shop puts together from a number: 茶底 and 配料 count from 1, in
 * the order of TEAS and EXTRAS, so names and lists must change together. The torn edge of 小票.svg
 * is 20 teeth of 16.4, which add up to its full width of 328; they reach down to y 224 + 10 = 234,
 * just inside the height of 236.
 */
export const pictures = {
  '茶底1.svg': cup('#C98A54', '#E3B27F'),
  '茶底2.svg': cup('#9DBB6B', '#C3D898'),
  '茶底3.svg': cup('#B79BCB', '#D6C3E2'),
  '冰块.svg': layer(
    cube(58, 112, 22, 14, ICE),
    cube(90, 120, 20, -20, ICE),
    cube(122, 110, 22, 32, ICE),
  ),
  '配料1.svg': layer(
    dots(
      [
        [57, 226],
        [71, 228],
        [85, 226],
        [99, 228],
        [113, 226],
        [124, 220],
        [63, 213],
        [78, 214],
        [92, 213],
        [107, 214],
      ],
      7,
    ),
  ),
  '配料2.svg': layer(
    cube(58, 198, 13, 20, JELLY),
    cube(78, 190, 13, -14, JELLY),
    cube(97, 199, 13, 40, JELLY),
    cube(116, 190, 13, 8, JELLY),
    cube(125, 204, 12, -30, JELLY),
  ),
  '配料3.svg': layer(
    `<path d="M31 78c10-9 22-9 32-4 12-9 34-9 46 0 12-6 28-4 40 4l-2 24c-6 9-16 8-20 1-4 12-18 12-22 2-6 9-18 9-24 0-5 12-19 11-23-1-7 8-20 7-25-3z" fill="#FFFBF1"/>`,
    line('M52 84q10-5 20 0M96 82q12-5 22 1', 3, '#EBDCC0'),
  ),
  '纸袋.svg': svg(
    240,
    230,
    `<ellipse cx="120" cy="218" rx="92" ry="8" fill="${INK}" opacity=".12"/>`,
    line('M88 44c0-36 64-36 64 0', 7, '#B98B5E'),
    '<path d="M36 42h168l10 166a8 8 0 0 1-8 8H34a8 8 0 0 1-8-8z" fill="#E0B98C"/>',
    '<path d="M36 42h168l1 16H35z" fill="#CFA475"/>',
    '<path d="M204 42l10 166a8 8 0 0 1-8 8h-18z" fill="#CFA475" opacity=".5"/>',
    '<rect x="52" y="92" width="136" height="76" rx="12" fill="#FFFBF1"/>',
    line('M66 156h108', 2, '#E4D3B8', 'stroke-dasharray="1 6"'),
  ),
  '小票.svg': svg(
    328,
    236,
    `<path d="M16 0h296a16 16 0 0 1 16 16v208${'l-8.2 10-8.2-10'.repeat(20)}V16A16 16 0 0 1 16 0z" fill="#fff"/>`,
    line('M24 64h280', 2, '#EADBC6', 'stroke-dasharray="2 7"'),
  ),
}

/**
 * Uses a grid of 24 by 24, so paths must be drawn to that scale.
 */
const icon = (path: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24"><path d="${path}"/></svg>`

/**
 * The key is the iconId that the shop's back button asks for.
 */
export const icons = {
  ICON_back: icon(
    'M14.800 4.300a1.200 1.200 0 0 1 1.700 1.700L10.600 12l5.900 6a1.200 1.200 0 0 1-1.700 1.700l-6.800-6.800a1.300 1.300 0 0 1 0-1.800z',
  ),
}
