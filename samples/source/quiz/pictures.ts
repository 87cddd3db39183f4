// Planets with faces, in a sky full of stars.

const INK = '#2B2F5B'

/**
 * Content is painted in the order given, so whatever should lie in front has to come later in the
 * list.
 */
const svg = (width: number, height: number, ...content: string[]) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${content.join('\n')}</svg>`

/**
 * The last argument is raw attribute text, such as an opacity, placed inside the tag.
 */
const disc = (x: number, y: number, radius: number, fill: string, more = '') =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}" ${more}/>`

/** Eyes, cheeks and a smile, as wide as the planet's radius allows. */
const face = (x: number, y: number, radius: number, ink = INK) => {
  // Measures are shares of the radius: at radius 25 the eyes stand 9 to either side of x and the
  // cheeks 14.
  const apart = radius * 0.36
  const size = radius * 0.085
  // Side is -1 for left and 1 for right. It mirrors the eye and the cheek but not the white glint,
  // which sits up and to the right in both eyes.
  const eye = (side: number) =>
    disc(x + side * apart, y, size, ink) +
    disc(x + side * apart + size * 0.35, y - size * 0.4, size * 0.35, '#fff') +
    `<ellipse cx="${x + side * radius * 0.56}" cy="${y + radius * 0.17}" rx="${radius * 0.11}" ry="${radius * 0.07}" fill="#FF8C8C" opacity=".55"/>`
  // Starts 0.12 of the radius left of x and ends 0.24 further right, so the smile is centred; its
  // control point below makes the curve sag.
  const smile = `M${x - radius * 0.12} ${y + radius * 0.1}q${radius * 0.12} ${radius * 0.15} ${radius * 0.24} 0`
  return `${eye(-1)}${eye(1)}<path d="${smile}" fill="none" stroke="${ink}" stroke-width="${radius * 0.05}" stroke-linecap="round"/>`
}

/** The side turned away from the sun. */
const shade = (x: number, y: number, radius: number) => {
  // Both ends lie on the planet's rim, as 0.643 and 0.766 squared add up to 1: one at the upper
  // right, the other at the lower left.
  const [fromX, fromY] = [x + radius * 0.643, y - radius * 0.766]
  const [toX, toY] = [x - radius * 0.766, y + radius * 0.643]
  // The outer arc follows the rim round the lower right, and this flatter one leads back inside
  // it, which leaves a crescent about 0.29 of the radius wide at its thickest. The value has to
  // stay above half the distance between the ends, about 0.996 of the radius, or the arc would be
  // scaled up to fit.
  const inner = radius * 1.02
  return `<path d="M${fromX} ${fromY}A${radius} ${radius} 0 1 1 ${toX} ${toY}A${inner} ${inner} 0 0 0 ${fromX} ${fromY}z" fill="${INK}" opacity=".14"/>`
}

/** The planet stands between the ring's two halves. */
const ringed = (
  x: number,
  y: number,
  [rx, ry]: [number, number],
  tilt: number,
  line: string,
  ...planet: string[]
) => {
  // Half is the arc's sweep flag. From the left end to the right, 1 goes over the top and 0 along
  // the bottom.
  const ring = (half: string) =>
    `<g transform="rotate(${tilt} ${x} ${y})"><path d="M${x - rx} ${y}A${rx} ${ry} 0 0 ${half} ${x + rx} ${y}" fill="none" ${line}/></g>`
  // The upper half is painted before the planet and hidden by it, the lower half after it and so
  // in front.
  return [ring('1'), ...planet, ring('0')]
}

/**
 * The path reaches 1 unit from its centre to each tip, so size is that reach in the picture: 7
 * gives a star 14 across.
 */
const star = (x: number, y: number, size: number, fill = '#FFE08A') =>
  `<path transform="translate(${x} ${y}) scale(${size})" d="M0-1Q.14-.14 1 0 .14.14 0 1-.14.14-1 0-.14-.14 0-1z" fill="${fill}"/>`

/**
 * Each row is x, y and radius in the 360 by 640 sky. The const assertion keeps the rows as triples
 * for the unpacking in sky.
 */
const dots = [
  [24, 60, 1.6],
  [70, 24, 1],
  [128, 70, 1.2],
  [196, 34, 1.6],
  [250, 88, 1],
  [318, 46, 1.4],
  [342, 130, 1],
  [14, 168, 1.2],
  [88, 208, 1],
  [330, 232, 1.6],
  [40, 300, 1.4],
  [286, 322, 1],
  [12, 410, 1],
  [346, 420, 1.2],
  [60, 480, 1.6],
  [200, 520, 1],
  [308, 560, 1.4],
  [30, 600, 1],
  [140, 612, 1.2],
] as const

const sky = svg(
  360,
  640,
  '<linearGradient id="g" x2="0" y2="1"><stop stop-color="#20245A"/><stop offset="1" stop-color="#4B4FA6"/></linearGradient>',
  '<path d="M0 0h360v640H0z" fill="url(#g)"/>',
  ...dots.map(([x, y, radius]) => disc(x, y, radius, '#fff', 'opacity=".7"')),
  star(300, 150, 7),
  star(52, 118, 5),
)

/**
 * The bands run from x 70 to 250 and are clipped to the disc, which spans 82 to 238. The face
 * comes after the ringed parts, so the front of the ring can't cross it. The clip id c is used
 * again in jupiter, which works while each drawing is a document of its own.
 */
const saturn = svg(
  320,
  220,
  ...ringed(
    160,
    116,
    [142, 34],
    -16,
    'stroke="#B9A3F2" stroke-width="13"',
    disc(160, 110, 78, '#FFCF7A'),
    '<clipPath id="c"><circle cx="160" cy="110" r="78"/></clipPath>',
    '<path clip-path="url(#c)" d="M70 42q90 26 180-6v16q-90 30-180 4zM70 168q90 30 180-6v14q-90 30-180 4z" fill="#F5B45C"/>',
    shade(160, 110, 78),
  ),
  face(160, 92, 78),
  star(40, 50, 11),
  star(284, 186, 8),
)

/**
 * The shade follows the bands and the spot so that it darkens them too, and the face follows the
 * shade to stay bright.
 */
const jupiter = svg(
  240,
  132,
  disc(120, 66, 62, '#F2C29B'),
  '<clipPath id="c"><circle cx="120" cy="66" r="62"/></clipPath>',
  '<g clip-path="url(#c)"><path d="M50 22h140v12H50zM50 84h140v14H50zM50 108h140v8H50z" fill="#D99268"/><path d="M50 40h140v5H50zM50 76h140v4H50z" fill="#E8AE84"/><ellipse cx="154" cy="92" rx="13" ry="8" fill="#C96A4B"/></g>',
  shade(120, 66, 62),
  face(120, 56, 62),
  star(28, 34, 8),
  star(212, 100, 6),
)

/**
 * Ring and face turn by the same -76 degrees around the planet's centre, which moves the middle of
 * the face from 120,50 to about 104.5,62.
 */
const uranus = svg(
  240,
  132,
  ...ringed(
    120,
    66,
    [64, 13],
    -76,
    'stroke="#E9FBFF" stroke-width="4"',
    disc(120, 66, 48, '#8FDDE3'),
    shade(120, 66, 48),
  ),
  // It rolls along on its side.
  `<g transform="rotate(-76 120 66)">${face(120, 50, 48)}</g>`,
  star(36, 96, 8),
  star(206, 28, 6),
)

/**
 * Land goes between disc and shade, so the shadow falls on it as well. The face sits a tenth of
 * the radius above the centre: at y 78 and radius 32 that is 74.8.
 */
const planet = (x: number, y: number, radius: number, fill: string, land = '') =>
  disc(x, y, radius, fill) + land + shade(x, y, radius) + face(x, y - radius * 0.1, radius)

/**
 * The green land is drawn in the picture's own coordinates, so moving or resizing the planet at
 * 143,78 means redrawing it.
 */
const family = svg(
  240,
  132,
  planet(28, 98, 16, '#C9C4BD'),
  planet(78, 86, 25, '#F4D59A'),
  planet(
    143,
    78,
    32,
    '#6DB7F2',
    '<path d="M119 57q12-11 24-9t2 10-14 5-12-6zM150 96q10-6 16 0-6 10-14 10-6-4-2-10z" fill="#8FD08A"/>',
  ),
  planet(208, 94, 20, '#F08A62'),
  star(108, 22, 7),
  star(200, 40, 5),
)

/**
 * The faint disc of radius 64 behind the one of 54 leaves a glow 10 wide around it.
 */
const moon = svg(
  240,
  132,
  disc(120, 66, 64, '#FFF3C4', 'opacity=".16"'),
  disc(120, 66, 54, '#F6EDCF'),
  disc(88, 92, 9, '#E2D6B0'),
  disc(150, 34, 7, '#E2D6B0'),
  disc(146, 98, 5, '#E2D6B0'),
  disc(98, 30, 4, '#E2D6B0'),
  shade(120, 66, 54),
  face(120, 62, 54),
  star(34, 40, 7),
  star(210, 84, 8),
)

/**
 * The group opened in the first string is closed by a later one, so everything listed between them
 * leans by 24 degrees while the stars after it stay upright.
 */
const rocket = svg(
  240,
  200,
  '<g transform="rotate(24 120 100)">',
  '<path d="M98 150q22 46 44 0l-6-12h-32z" fill="#FFB547"/><path d="M108 150q12 26 24 0l-4-10h-16z" fill="#FFE08A"/>',
  '<path d="M88 92 66 124q-4 12 4 18l24-10zM152 92l22 32q4 12-4 18l-24-10z" fill="#FF7D7D"/>',
  '<path d="M120 14c28 26 38 64 28 120q-2 10-12 10h-32q-10 0-12-10C82 78 92 40 120 14z" fill="#fff"/>',
  '<path d="M120 14c12 11 20 24 26 40H94c6-16 14-29 26-40z" fill="#FF7D7D"/>',
  disc(120, 86, 19, '#6C7BFF'),
  disc(120, 86, 13, '#CFE6FF'),
  '</g>',
  star(40, 60, 11),
  star(204, 150, 9),
  star(190, 34, 6),
)

/**
 * What is given as behind is painted first, as the round ground under the speaker.
 */
const loudspeaker = (ink: string, ...behind: string[]) =>
  svg(
    40,
    40,
    ...behind,
    `<path d="M10 17h4l6-5v16l-6-5h-4z" fill="${ink}" stroke="${ink}" stroke-width="1.500" stroke-linejoin="round"/>`,
    `<path d="M24 16q3 4 0 8M27.500 13q5.500 7 0 14" fill="none" stroke="${ink}" stroke-width="2" stroke-linecap="round"/>`,
  )

/**
 * The quiz refers to these drawings by file name, both in its widgets and in the block that swaps
 * the speaker's picture while a question is read, so a renamed key has to change there too.
 */
export const pictures = {
  '星空.svg': sky,
  '土星.svg': saturn,
  '木星.svg': jupiter,
  '天王星.svg': uranus,
  '行星一家.svg': family,
  '月亮.svg': moon,
  '火箭.svg': rocket,
  '喇叭.svg': loudspeaker('#fff', disc(20, 20, 19, '#fff', 'opacity=".16"')),
  '朗读.svg': loudspeaker(INK, disc(20, 20, 19, '#fff')),
}
