// A plant in a pot that grows with every deed, until it flowers.

const INK = '#33503F'
const LEAF = '#6DBB78'
/**
 * Also the colour of the stem, so veins and stem look like one piece.
 */
const VEIN = '#4E9E63'

/**
 * Turns the content about its own origin first and then moves it to x, y. Draw around 0, 0 to use
 * it.
 */
const at = (x: number, y: number, turn: number, content: string) =>
  `<g transform="translate(${x} ${y}) rotate(${turn})">${content}</g>`

/** Grows to the right from where it is put. */
const leaf = (x: number, y: number, turn: number, length: number) => {
  // The leaf is 0.34 of its length to each side at the control points near the tip, and 1.4 times
  // that near the stem, so it is fuller at its base. For length 40 these are 13.6 and about 19,
  // and the vein ends at 28.
  const [tip, belly] = [length, length * 0.34]
  return at(
    x,
    y,
    turn,
    `<path d="M0 0C${tip * 0.25} ${-belly * 1.4} ${tip * 0.8} ${-belly} ${tip} 0C${tip * 0.8} ${belly} ${tip * 0.25} ${belly * 1.4} 0 0z" fill="${LEAF}"/><path d="M4 0H${tip * 0.7}" stroke="${VEIN}" stroke-width="2" stroke-linecap="round"/>`,
  )
}

/**
 * The angles mirror each other, as -152 is -180 + 28. Since y points down in SVG, negative turns
 * make both leaves rise.
 */
const leaves = (x: number, y: number, length: number) =>
  leaf(x, y, -28, length) + leaf(x, y, -152, length)

/**
 * Top is a y, so a smaller number means a taller plant. The two control points lie a little left
 * and right of the middle and 8 below and above it, which gives a slight bend: for 104 the middle
 * is 123 and they sit at 131 and 115.
 */
const stem = (top: number) =>
  `<path d="M80 142C78 ${(142 + top) / 2 + 8} 82 ${(142 + top) / 2 - 8} 80 ${top}" fill="none" stroke="${VEIN}" stroke-width="5" stroke-linecap="round"/>`

/**
 * Only eyes and cheeks follow y. The mouth is a path with its own coordinates, so both must be
 * moved together.
 */
const smile = (y: number, mouth: string) =>
  `<g fill="${INK}"><circle cx="68" cy="${y}" r="3.5"/><circle cx="92" cy="${y}" r="3.5"/></g><path d="${mouth}" fill="none" stroke="${INK}" stroke-width="3" stroke-linecap="round"/><g fill="#fff" opacity=".35"><ellipse cx="59" cy="${y + 7}" rx="5.500" ry="3.500"/><ellipse cx="101" cy="${y + 7}" rx="5.500" ry="3.500"/></g>`

const pot = `<ellipse cx="80" cy="202" rx="44" ry="6" fill="${INK}" opacity=".12"/>
<path d="M44 150h72l-8 42a10 10 0 0 1-10 8H62a10 10 0 0 1-10-8z" fill="#E9976D"/>
<path d="M44 150h72l-2 10H46z" fill="#C97A52" opacity=".5"/>
<rect x="37" y="134" width="86" height="20" rx="8" fill="#F2AB84"/>
<ellipse cx="80" cy="136" rx="36" ry="5" fill="#8A5B45"/>
${smile(172, 'M75 178q5 6 10 0')}`

/**
 * The pot is painted last, so that its rim, from y 134 to 154, covers the foot of the stem at 142.
 */
const plant = (...parts: string[]) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 160 210">${parts.join('\n')}\n${pot}</svg>`

/**
 * Ten petals, 36 degrees apart, make the full circle. Each reaches from 10 to 40 away from the
 * middle.
 */
const petals = Array.from({ length: 10 }, (_, index) =>
  at(80, 46, index * 36, '<ellipse cx="25" rx="15" ry="9.500" fill="#FFC94D"/>'),
).join('')

/**
 * The disc, with a radius of 19, covers the inner ends of the petals and, reaching down to y 65,
 * the tip of the stem at 60. It shares its centre 80, 46 with the petals.
 */
const flower = `${petals}<circle cx="80" cy="46" r="19" fill="#9A6240"/><circle cx="80" cy="46" r="15" fill="#B37650"/>
<g fill="#fff"><circle cx="74" cy="43" r="2.500"/><circle cx="86" cy="43" r="2.500"/></g><path d="M75 50q5 5 10 0" fill="none" stroke="#fff" stroke-width="2.500" stroke-linecap="round"/>`

/**
 * The green cup is painted over the lower edge of the yellow bud. Its place is fixed, to suit a
 * stem that ends at 66.
 */
const bud = `<path d="M66 62c0-16 8-24 14-32 6 8 14 16 14 32 0 9-28 9-28 0z" fill="#FFC94D"/><path d="M64 60c8 2 12-6 16-14 4 8 8 16 16 14-1 14-31 14-32 0z" fill="${LEAF}"/>`

/**
 * Stages from 0 to 4, each with a taller stem: the tops go 126, 104, 78, 66, 60. The upper leaves
 * start near or below the top, so a stem and its leaves have to be changed together. Bud and
 * flower come last, to lie over both.
 */
export const pictures = {
  '花盆0.svg': plant(stem(126), leaves(80, 128, 20)),
  '花盆1.svg': plant(stem(104), leaves(80, 106, 36)),
  '花盆2.svg': plant(stem(78), leaves(80, 118, 38), leaves(80, 80, 34)),
  '花盆3.svg': plant(stem(66), leaves(80, 120, 40), leaves(80, 94, 36), bud),
  '花盆4.svg': plant(stem(60), leaves(80, 120, 42), leaves(80, 96, 36), flower),
}

const glyph = (path: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24"><path d="${path}"/></svg>`

export const icons = {
  ICON_add: glyph(
    'M13 4.500a1 1 0 0 0-2 0V11H4.500a1 1 0 0 0 0 2H11v6.500a1 1 0 0 0 2 0V13h6.500a1 1 0 0 0 0-2H13z',
  ),
  ICON_remove: glyph(
    'M7.100 5.700a1 1 0 0 0-1.400 1.400L10.600 12l-4.900 4.900a1 1 0 1 0 1.400 1.400L12 13.400l4.900 4.900a1 1 0 0 0 1.400-1.400L13.400 12l4.900-4.900a1 1 0 0 0-1.400-1.400L12 10.600z',
  ),
}
