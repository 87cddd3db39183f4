// A clearing in the woods at night, and a fire that grows with every log.

const svg = (viewBox: string, ...parts: string[]) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${viewBox}">${parts.join('\n')}</svg>`

/**
 * The base is the y of the foot, and y grows downwards, so a taller tree reaches a smaller y. All
 * measures but the 8 wide trunk follow from the height.
 */
const tree = (x: number, base: number, height: number, colour: string) => {
  const width = height * 0.42
  // Three triangles from the top down, each wider than the last and starting above the bottom of
  // the one before, so no sky shows between them. With height 100 and base 270 they span 170 to
  // 220, 196 to 240.8 and 220 to 260. The trunk starts at 258, just inside the lowest.
  const layers = [0, 0.26, 0.5].map((from) => {
    const [top, bottom] = [base - height * (1 - from), base - height * (0.5 - from * 0.8)]
    const half = width * (0.3 + from * 0.5)
    return `M${x} ${top}L${x + half} ${bottom}H${x - half}z`
  })
  return `<path d="${layers.join('')}M${x - 4} ${base - height * 0.12}h8V${base}h-8z" fill="${colour}"/>`
}

/**
 * Remainders scatter the stars without chance, so the sky is the same at every start. Star 5 lands
 * at x = 485 % 360 = 125 and y = 325 % 230 = 95. Stars that fall below a high horizon are covered
 * by the ground, which is drawn later.
 */
const stars = Array.from({ length: 34 }, (_, index) => {
  const [x, y] = [(index * 97) % 360, (index * index * 13) % 230]
  return `<circle cx="${x}" cy="${y}" r="${0.7 + (index % 3) * 0.5}" opacity="${0.35 + (index % 4) * 0.15}"/>`
})

/** The clearing begins at this height. */
const night = (ground: number) =>
  svg(
    '0 0 360 640',
    '<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="#141A3C"/><stop offset="1" stop-color="#433B78"/></linearGradient></defs>',
    `<path d="M0 0h360v${ground + 20}H0z" fill="url(#sky)"/>`,
    `<g fill="#FFF4D6">${stars.join('')}</g>`,
    `<g transform="translate(0 ${ground - 270})">`,
    ...[8, 62, 112, 250, 304, 352].map((x, index) =>
      tree(x, 270, 96 + (index % 3) * 22, '#262250'),
    ),
    ...[-4, 36, 324, 366].map((x, index) => tree(x, 292, 150 + (index % 2) * 26, '#1B1838')),
    '<path d="M0 276c70-22 290-22 360 0v540H0z" fill="#231D36"/></g>',
  )

/**
 * Pairs of colour and outline, from the largest to the smallest, since later ones are painted on
 * top. Every outline starts at 0 0, the foot of the flame, so scaling makes it grow upwards from
 * the logs.
 */
const FLAMES = [
  [
    '#F4703A',
    'M0 0C-36 0-38-34-22-56C-20-44-12-42-13-58C-14-78 0-90 4-106C10-80 40-62 34-28C31-8 18 0 0 0z',
  ],
  [
    '#FFB03B',
    'M0 0C-24 0-26-24-14-40C-12-32-6-32-6-44C-6-56 2-64 5-74C9-56 27-42 23-18C21-5 12 0 0 0z',
  ],
  ['#FFE58A', 'M0 0C-13 0-14-13-7-23C-4-17-1-19 0-28C6-22 15-16 12-7C10-1 6 0 0 0z'],
]

/** Each flame moves at a pace of its own. */
const flame = ([colour, path]: string[], index: number) =>
  `<path d="${path}" fill="${colour}"><animateTransform attributeName="transform" type="scale" values="1 1;.95 1.080;1.040 .94;.98 1.040;1 1" dur="${1.1 + index * 0.23}s" repeatCount="indefinite"/></path>`

/**
 * Drawn around its own middle, so the turn does not move it from its place. The two logs of the
 * fire turn 14 degrees in opposite ways and cross.
 */
const log = (x: number, turn: number) =>
  `<g transform="translate(${x} 150) rotate(${turn})"><rect x="-42" y="-8" width="84" height="16" rx="8" fill="#7A4A32"/><path d="M-26-2h30M-8 3h26" stroke="#5C3524" stroke-width="2" stroke-linecap="round"/><circle cx="36" r="7" fill="#D9A273"/><circle cx="36" r="3" fill="#B97F52"/></g>`

/**
 * Size stretches the glow and the flames, while logs and shadow stay as they are. At 1.28 the glow
 * is about 118.6 wide on each side, just within the 120 that the picture has; from about 1.32 on
 * it would be cut off. The scale sits on the group around the flames, because their animation sets
 * the transform of each path itself.
 */
const fire = (size: number) =>
  [
    `<defs><radialGradient id="glow"><stop stop-color="#FFB45A" stop-opacity=".6"/><stop offset="1" stop-color="#FF8A3A" stop-opacity="0"/></radialGradient></defs>`,
    `<ellipse cx="120" cy="116" rx="${70 + size * 38}" ry="${56 + size * 36}" fill="url(#glow)"/>`,
    '<ellipse cx="120" cy="160" rx="66" ry="10" fill="#120E20" opacity=".5"/>',
    log(108, 14),
    log(132, -14),
    `<g transform="translate(120 150) scale(${size})">${FLAMES.map(flame).join('')}</g>`,
  ].join('\n')

/** A friend who is warm on the side of the fire. */
const friend = (x: number, colour: string, ears: string, look: number) =>
  `<g transform="translate(${x} 168)"><ellipse cy="2" rx="34" ry="6" fill="#120E20" opacity=".5"/>
<path d="${ears}" fill="${colour}"/>
<path d="M-30 0c-4-40 8-62 30-62S34-40 30 0z" fill="${colour}"/>
<path d="M${look * 30} 0c${look * 4}-40 ${look * -8}-62 ${look * -30}-62c${look * 16} 6 ${look * 20} 34 ${look * 16} 62z" fill="#FFC27A" opacity=".45"/>
<g fill="#2B2440"><circle cx="${look * 8 - 8}" cy="-36" r="3"/><circle cx="${look * 8 + 8}" cy="-36" r="3"/></g>
<path d="M${look * 8 - 4}-29q4 4 8 0" fill="none" stroke="#2B2440" stroke-width="2.400" stroke-linecap="round"/></g>`

/**
 * The fire's middle is at 40 + 120 = 160 and the friends sit 108 to either side. The last
 * argument, 1 or −1, turns face and warm side towards it.
 */
const friends = svg(
  '0 0 320 220',
  `<g transform="translate(40 0)">${fire(1)}</g>`,
  friend(52, '#9A7B63', 'M-22-48a9 9 0 1 1 14-10zM22-48a9 9 0 1 0-14-10z', 1),
  friend(268, '#C9C3D8', 'M-16-52c-8-20-4-40 2-40s8 22 6 40zM16-52c8-20 4-40-2-40s-8 22-6 40z', -1),
)

const oneLog = svg(
  '0 0 100 70',
  '<g transform="rotate(-12 50 40)"><rect x="8" y="26" width="84" height="28" rx="14" fill="#8A5639"/><path d="M26 36h34M40 45h30" stroke="#6A3F29" stroke-width="3" stroke-linecap="round"/><circle cx="78" cy="40" r="13" fill="#E2AE80"/><circle cx="78" cy="40" r="7" fill="none" stroke="#B97F52" stroke-width="2.500"/></g>',
)

/**
 * The keys are the file names the screens ask for. A ground of 178 lifts trees and clearing by 92
 * compared with 270, which leaves the lower part of the fire screen to the lines of chat.
 */
export const pictures = {
  '林子边.svg': night(270),
  '火边.svg': night(178),
  '朋友.svg': friends,
  '木柴.svg': oneLog,
  '火0.svg': svg('0 0 240 220', fire(0.72)),
  '火1.svg': svg('0 0 240 220', fire(1)),
  '火2.svg': svg('0 0 240 220', fire(1.28)),
}

const icon = (path: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1024 1024"><path d="${path}"/></svg>`

/**
 * The keys must equal the iconId given to the icon buttons. The paths name no colour of their own.
 */
export const icons = {
  ICON_send: icon('M150 170l760 342-760 342 90-290 380-52-380-52z'),
  ICON_back: icon(
    'M640 190a56 56 0 0 1 40 96L454 512l226 226a56 56 0 0 1-80 80L334 552a56 56 0 0 1 0-80l266-266a56 56 0 0 1 40-16z',
  ),
}
