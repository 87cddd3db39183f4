// A little fish, all that swims around it, and the sea. Every animal looks to the right, has its tail
// or legs in two places, and is mirrored for its way back.

const INK = '#23314A'

/**
 * A recipe for one animal: its size, and a function that yields bare shapes with no svg element
 * around them. Leaving the wrapper out lets animalPictures put the same shapes either straight
 * into a picture or into a mirrored group.
 */
interface Animal {
  /**
   * Also fixes the mirror: a point at x lands at width - x on the way back, so the shapes have to
   * lie between 0 and this width.
   */
  width: number
  height: number
  /** Bends from 1 to -1 while the animal swims. */
  draw: (bend: number) => string
}

/**
 * The viewBox repeats the size, so one unit in a path is one pixel of the picture's own size. The
 * body goes in as it stands, without escaping, and must be well-formed markup.
 */
const svg = (width: number, height: number, body: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${body}</svg>`

/**
 * Fill is turned off because SVG would otherwise fill the area under an open curve with black. One
 * path may hold several strokes, each begun by its own M, and they share width and colour.
 */
const line = (path: string, width: number, colour = INK) =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

/**
 * White ball, dark pupil and glint, in this order so that each lies on the one before. Pupil and
 * glint are shifted to the right, which makes the animal look ahead. For eye(152, 54, 14) the
 * pupil sits at x 155.5 with radius 8.68, and the glint at 158.3, 49.8 with radius 3.08. The
 * shifts grow with the size, so both stay inside the white.
 */
const eye = (x: number, y: number, size: number) =>
  `<circle cx="${x}" cy="${y}" r="${size}" fill="#fff"/><circle cx="${x + size * 0.25}" cy="${y}" r="${size * 0.62}" fill="${INK}"/><circle cx="${x + size * 0.45}" cy="${y - size * 0.3}" r="${size * 0.22}" fill="#fff"/>`

const hero: Animal = {
  width: 200,
  height: 130,
  // The tail comes first so that the body hides its root. Capital letters in a path are absolute
  // and small ones relative, so moving one point drags the following ones along. The upper tip is
  // at y 30 + 14 * bend, which is 41.2 for 0.8 and 18.8 for -0.8; the lower one is at 102 + 6 *
  // bend and swings less.
  draw: (bend) => `
<path d="M52 66C34 ${40 + bend * 8} 18 ${30 + bend * 12} 8 ${30 + bend * 14}c6 14 8 22 7 ${36 - bend * 4}s-1 24-7 ${36 - bend * 4}c12 0 28-8 44-32z" fill="#F2762E"/>
<path d="M92 24c8-16 32-20 50-14-4 8-6 16-4 24z" fill="#F2762E"/>
<path d="M42 66c14-36 50-50 86-46 34 4 58 24 66 44-8 24-32 44-68 47-38 3-70-12-84-45z" fill="#FF9A3D"/>
<path d="M60 88c30 14 82 12 122-6-12 16-32 27-56 29-28 2-52-6-66-23z" fill="#FFD9A0"/>
<path d="M88 22c-10 26-10 58 2 86 6 2 12 3 18 3-14-28-14-62-2-91-6 0-12 1-18 2z" fill="#fff" opacity=".9"/>
<path d="M104 ${74 + bend * 2}c-14-2-26 6-30 18 14 4 28 0 34-10z" fill="#F2762E"/>
${eye(152, 54, 14)}
<ellipse cx="140" cy="80" rx="9" ry="5" fill="#F2762E" opacity=".55"/>
${line('M172 78c5 4 11 3 15-2', 5)}`,
}

const shrimp: Animal = {
  width: 52,
  height: 38,
  // The legs do most of the moving. The outer two reach down by 6 + 2 * bend and the middle one by
  // 6 - 2 * bend: 7.6, 4.4 and 7.6 for a bend of 0.8, and the other way round for -0.8.
  draw: (bend) => `
<path d="M46 14C38 4 20 2 11 12c-6 7-5 16 1 20 2-9 9-12 18-12 8 0 14-1 16-6z" fill="#FF8F8F"/>
<path d="M12 32c-4 1-8 ${2 + bend} -9 5 5 2 10 0 12-4z" fill="#F06A6A"/>
${line(`M20 20l-2 ${6 + bend * 2}M27 20l-1 ${6 - bend * 2}M34 19l1 ${6 + bend * 2}`, 2, '#F06A6A')}
${line('M22 5c-2 5-2 9 0 13M31 5c-2 5-2 9 0 13', 1.6, '#FFC4C4')}
${line(`M45 12c3-3 4-6 ${4 + bend} -9M46 14c3-1 5-3 5-6`, 1.6, '#F06A6A')}
<circle cx="40" cy="11" r="2.400" fill="${INK}"/>`,
}

const minnow: Animal = {
  width: 76,
  height: 46,
  // Numbers that follow a finished curve repeat its command, so the lower edge of the tail is a
  // second relative curve without a letter of its own.
  draw: (bend) => `
<path d="M22 23C14 ${14 + bend * 3} 7 ${10 + bend * 4} 2 ${10 + bend * 5}c3 8 3 ${18 - bend * 2} 0 ${26 - bend * 2} 7 0 14-5 20-13z" fill="#2E7FC2"/>
<path d="M16 23C24 8 42 3 56 9c9 4 15 9 18 14-3 6-10 12-19 15-14 5-31 0-39-15z" fill="#4FA9E8"/>
<path d="M24 30c14 6 32 5 48-4-5 6-10 10-17 12-12 4-24 1-31-8z" fill="#CFEBFF"/>
<path d="M34 6c4-5 12-6 18-4l-2 6z" fill="#2E7FC2"/>
${eye(58, 20, 6)}
${line('M66 29c2 1 4 0 5-1', 2.4)}`,
}

const angelfish: Animal = {
  width: 136,
  height: 124,
  draw: (bend) => `
<path d="M36 62C24 ${48 + bend * 5} 14 ${42 + bend * 7} 5 ${42 + bend * 8}c4 14 4 ${28 - bend * 3} 0 ${40 - bend * 4} 10 0 22-6 31-20z" fill="#E0A200"/>
<path d="M58 26C56 12 44 4 30 2c2 14 8 26 20 34zM58 98c-2 14-14 22-28 24 2-14 8-26 20-34z" fill="#E0A200"/>
<path d="M28 62c10-32 40-48 66-40 20 7 32 24 38 40-6 18-18 34-38 41-26 8-56-9-66-41z" fill="#FFD23F"/>
<path d="M70 20c-10 26-10 58 0 84 6 2 12 2 16 1-10-27-10-59 0-86-5-1-11-1-16 1zM44 34c-7 18-7 38 0 56 3 4 7 7 11 9-9-22-9-50 0-73-4 2-8 5-11 8z" fill="${INK}" opacity=".8"/>
${eye(108, 54, 10)}
${line('M122 72c3 1 5 0 7-2', 4)}`,
}

const grouper: Animal = {
  width: 220,
  height: 148,
  // The side fin has the bend in its starting point alone. What follows is relative, so the fin
  // shifts as a whole, from y 94.4 to 89.6, and keeps its shape. Brow and teeth come after eye and
  // mouth because they lie over them.
  draw: (bend) => `
<path d="M48 76C34 ${54 + bend * 8} 18 ${46 + bend * 12} 5 ${46 + bend * 14}c7 16 7 ${44 - bend * 5} 0 ${62 - bend * 6} 15 0 31-10 43-32z" fill="#9C2F3F"/>
<path d="M70 32c16-22 62-28 96-14l-10 20z" fill="#9C2F3F"/>
<path d="M36 76c16-40 58-58 100-52 40 5 68 28 80 52-6 8-10 12-18 14 4 6 4 12 2 18-16 18-40 28-66 29-46 2-82-20-98-61z" fill="#D4505F"/>
<path d="M60 104c34 20 86 22 140 4-16 18-40 28-66 29-30 1-56-11-74-33z" fill="#F3B6A8"/>
<g fill="#9C2F3F" opacity=".55"><circle cx="84" cy="60" r="7"/><circle cx="108" cy="44" r="6"/><circle cx="104" cy="78" r="8"/><circle cx="132" cy="62" r="6"/><circle cx="74" cy="86" r="5"/></g>
<path d="M120 ${92 + bend * 3}c-16-4-34 4-40 20 18 6 38 0 46-12z" fill="#9C2F3F"/>
${eye(166, 56, 15)}
${line('M150 36l28 8', 6)}
${line('M214 77c-8 11-28 16-46 13', 5)}
<path d="M186 89l5-9 5 7zM202 84l3-9 5 5z" fill="#fff"/>`,
}

const shark: Animal = {
  width: 330,
  height: 160,
  // The upper tip of the tail is at y 14 + 16 * bend. For -0.8 that is 1.2, just below the upper
  // edge of the picture; a stronger bend would push it out at the top.
  draw: (bend) => `
<path d="M62 84C44 ${56 + bend * 12} 26 ${26 + bend * 14} 6 ${14 + bend * 16}c6 26 12 48 14 64-4 12-10 26-${14 - bend * 2} ${44 - bend * 6} 20-2 40-14 56-38z" fill="#5B7791"/>
<path d="M138 44c2-22-4-34-16-42 34 2 58 18 70 42z" fill="#5B7791"/>
<path d="M46 84c40-36 100-52 160-46 54 5 98 24 120 42-20 26-70 44-126 46-64 2-124-12-154-42z" fill="#7F9DB8"/>
<path d="M70 100c70 18 170 14 252-14-24 22-70 38-122 40-50 2-98-7-130-26z" fill="#E9F1F6"/>
<path d="M172 ${104 + bend * 3}c-18 4-38 22-44 48 28-4 58-20 72-44z" fill="#5B7791"/>
${line('M206 66c-4 9-4 18 0 28M220 66c-4 9-4 18 0 28M234 67c-4 8-4 17 0 26', 4, '#5B7791')}
${eye(264, 68, 12)}
${line('M250 50l26 8', 6)}
<path d="M322 86c-18 12-44 18-68 16l8-10 8 9 8-11 9 9 7-12 9 8 6-11 7 5z" fill="#fff"/>
${line('M324 84c-18 14-46 21-72 18', 4)}`,
}

const jellyfish: Animal = {
  width: 116,
  height: 156,
  // The bell widens and narrows around x 58, the middle of the picture. Its edges are at 8 - 4 *
  // bend and 108 + 4 * bend, so it is 106.4 wide for 0.8 and 93.6 for -0.8.
  draw: (bend) => `
${line(`M30 70c-${8 + bend * 5} 20 ${8 + bend * 6} 36-2 58M48 74c-${4 + bend * 6} 24 ${10 + bend * 4} 44 0 74M68 74c${4 + bend * 6} 24-${10 + bend * 4} 44 0 74M86 70c${8 + bend * 5} 20-${8 + bend * 6} 36 2 58`, 6, '#D79BE8')}
<path d="M${8 - bend * 4} 66C6 26 30 6 58 6s52 20 ${50 + bend * 4} 60c-8 10-16 10-22 2-7 9-18 9-28 0-9 9-20 9-27 0-6 8-15 8-23-2z" fill="#B45BD1" opacity=".92"/>
<path d="M24 44c3-16 14-26 28-28" fill="none" stroke="#EBC6F5" stroke-width="6" stroke-linecap="round"/>
<circle cx="44" cy="50" r="5" fill="${INK}"/><circle cx="74" cy="50" r="5" fill="${INK}"/>
${line('M38 40l10 4M80 40l-10 4M54 62c3-3 7-3 10 0', 3)}`,
}

const crab: Animal = {
  width: 130,
  height: 92,
  // The claws take turns: the left tip is at y 20 - 4 * bend and the right one at 20 + 4 * bend,
  // so 16.8 and 23.2 for 0.8. The right claw has its minus signs outside the braces, so 4 - 4 *
  // bend must not fall below 0; a bend above 1 would put two minus signs in a row and break the
  // path.
  draw: (bend) => `
${line(`M30 62l-18 ${8 + bend * 3}M32 70l-14 ${14 - bend * 3}M100 62l18 ${8 - bend * 3}M98 70l14 ${14 + bend * 3}`, 6, '#C43B2E')}
<path d="M26 50C12 ${46 - bend * 4} 4 ${34 - bend * 4} 8 ${20 - bend * 4}l10 8 6-12c10 8 12 20 8 34zM104 50c14-${4 - bend * 4} 22-${16 - bend * 4} 18-${30 - bend * 4}l-10 8-6-12c-10 8-12 20-8 34z" fill="#E8513F"/>
<path d="M20 58c0-18 20-28 45-28s45 10 45 28-20 28-45 28-45-10-45-28z" fill="#F4695A"/>
${line('M52 34l-4-16M78 34l4-16', 5, '#C43B2E')}
${eye(47, 16, 9)}${eye(83, 16, 9)}
<g fill="#E8513F"><circle cx="36" cy="56" r="4"/><circle cx="94" cy="56" r="4"/></g>
${line('M54 60c6 7 16 7 22 0', 4)}`,
}

/**
 * Each key is the beginning of four file names, built both in swimming and in animalPictures.
 * Renaming a key renames those pictures.
 */
const animals = {
  小橙: hero,
  虾米: shrimp,
  小蓝鱼: minnow,
  神仙鱼: angelfish,
  石斑鱼: grouper,
  鲨鱼: shark,
  水母: jellyfish,
  螃蟹: crab,
}

/**
 * Taken from the keys, so an animal added to the record is accepted by swimming at once.
 */
export type AnimalName = keyof typeof animals

/** The names of the pictures in which an animal swims to the right or back to the left. */
export const swimming = (name: AnimalName, isRight: boolean): string[] =>
  [1, 2].map((step) => `${name}${isRight ? '右' : '左'}${step}.svg`)

/**
 * Pairs of file name and picture, four for each animal. The index gives the step, so 1 is the bend
 * of 0.8 and 2 that of -0.8, in both directions. The matrix turns x into width - x: the shark's
 * tail tip goes from x 6 to 324. Each flatMap removes one level of arrays, which leaves the pairs
 * whole for Object.fromEntries.
 */
const animalPictures = Object.entries(animals).flatMap(([name, { width, height, draw }]) =>
  [0.8, -0.8].flatMap((bend, index) => [
    [`${name}右${index + 1}.svg`, svg(width, height, draw(bend))],
    [
      `${name}左${index + 1}.svg`,
      svg(width, height, `<g transform="matrix(-1 0 0 1 ${width} 0)">${draw(bend)}</g>`),
    ],
  ]),
)

/**
 * Grows from the lower edge of the sea at y 640. The two curves climb 0.65 and 0.35 of the height,
 * together all of it: weed(36, 110, ...) ends at x 38, y 530.
 */
const weed = (x: number, height: number, colour: string) =>
  line(
    `M${x} 640c-10-${height * 0.3} 10-${height * 0.4} 0-${height * 0.65}s8-${height * 0.2} 2-${height * 0.35}`,
    9,
    colour,
  )

/**
 * Painted from back to front: water, rays of light, a distant slope, weeds, sand. The sand has to
 * follow the weeds, since it covers their feet.
 */
const sea = svg(
  360,
  640,
  `<defs><linearGradient id="a" x2="0" y2="1"><stop stop-color="#7FD8E8"/><stop offset=".45" stop-color="#2FA3C7"/><stop offset="1" stop-color="#14577F"/></linearGradient></defs>
<path d="M0 0h360v640H0z" fill="url(#a)"/>
<g fill="#fff" opacity=".09"><path d="M40 0h50L10 520h-60zM150 0h36l-30 460h-66zM260 0h60l40 500h-90z"/></g>
<path d="M0 560c60-26 120-20 180-4s130 14 180-10v94H0z" fill="#0F4767" opacity=".8"/>
${weed(36, 110, '#1F8A70')}${weed(56, 76, '#2BA886')}${weed(318, 96, '#1F8A70')}${weed(338, 130, '#2BA886')}
<path d="M0 604c70-20 130-10 190-2s120 6 170-8v46H0z" fill="#E9CF9B"/>
<g fill="#D9B878"><circle cx="60" cy="622" r="3"/><circle cx="140" cy="628" r="2.500"/><circle cx="226" cy="620" r="3"/><circle cx="300" cy="626" r="2.500"/></g>`,
)

/**
 * Radius 12.5 and half the stroke make 13.5, which leaves a margin of 1.5 inside the 30 by 30
 * picture.
 */
const bubble = svg(
  30,
  30,
  '<circle cx="15" cy="15" r="12.500" fill="#fff" fill-opacity=".16" stroke="#fff" stroke-opacity=".6" stroke-width="2"/><path d="M9 13c1-4 3-5 6-6" fill="none" stroke="#fff" stroke-width="2.500" stroke-linecap="round"/>',
)

const albumPage = svg(
  360,
  640,
  `<path d="M0 0h360v640H0z" fill="#FFF6E3"/><path d="M0 0h360v96c-60 20-120-14-180 0s-130 16-180-4z" fill="#2FA3C7"/>`,
)

/**
 * The key type is plain string, so the compiler doesn't notice a misspelt file name. Names from
 * swimming fit because both sides build them by the same pattern.
 */
export const pictures: Record<string, string> = {
  ...Object.fromEntries(animalPictures),
  '大海.svg': sea,
  '泡泡.svg': bubble,
  '图鉴.svg': albumPage,
}
