// A blackboard, and the faces of a class.
import { face } from '../phoneBook/pictures.ts'

/**
 * Drawn in the 360 by 196 of its widget. The green ends at 186 and the ledge, painted later,
 * starts at 184, so no gap shows between them. The list begins right below, at 196.
 */
const board = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 360 196">
<path d="M0 0h360v186H0z" fill="#2F6152"/>
<g fill="none" stroke="#FFFDF2" stroke-linecap="round" stroke-linejoin="round" opacity=".32" stroke-width="3">
<path d="M262 92l30-24 30 24M270 88v26h44V88M286 114v-14h12v14"/>
<circle cx="330" cy="38" r="11"/><path d="M330 19v-6M330 63v-6M311 38h-6M355 38h-6M317 25l-4-4M343 51l4 4M317 51l-4 4M343 25l4-4"/>
<path d="M206 106q9-12 18 0t18 0"/>
</g>
<path d="M0 40q120 26 240 0M30 130q100 14 190-8" fill="none" stroke="#FFFDF2" stroke-width="16" opacity=".035"/>
<path d="M0 184h360v12H0z" fill="#C99461"/><path d="M0 184h360v3H0z" fill="#E0B283"/>
<rect x="178" y="179" width="26" height="6" rx="3" fill="#FFFDF2"/><rect x="211" y="179" width="16" height="6" rx="3" fill="#FFD97A"/>
</svg>`

/**
 * This shape, FRINGE and ROUND are used as hairBefore; LONG, BOB and BUNS as hairBehind.
 */
const SHORT = 'M28 46c-4-20 8-32 23-32 14 0 25 11 21 32-3-4-4-8-5-12-10 3-24 3-33-2-2 5-3 10-6 14z'
const FRINGE = 'M29 47c1-17 9-25 21-25s20 8 21 25c-9-2-17-7-21-14-4 7-12 12-21 14z'
const ROUND = 'M29 46c0-16 9-25 21-25s21 9 21 25c-6-8-12-11-21-11s-15 3-21 11z'
/**
 * Symmetric around x 50, from 22 to 78.
 */
const LONG = 'M22 84V46c0-20 12-32 28-32s28 12 28 32v38z'
const BOB = 'M24 66V44c0-18 11-29 26-29s26 11 26 29v22z'
const BUNS = 'M18 34a12 12 0 1 1 20-10h24a12 12 0 1 1 20 10L74 56H26z'
/**
 * The lenses are centred at 42 and 58, equally far from x 50, and the bridge joins their edges at
 * 49 and 51.
 */
const GLASSES =
  '<g fill="none" stroke="#3A4652" stroke-width="2"><circle cx="42" cy="50" r="7"/><circle cx="58" cy="50" r="7"/><path d="M49 49h2"/></g>'

/**
 * The position in this list decides the file name, and saved rows hold that name. Add new faces at
 * the end: inserting one earlier would give people another face. A face may omit hairBehind or
 * more.
 */
const faces = [
  { behind: '#FBD3C0', clothes: '#D9694F', hair: '#33272B', hairBehind: LONG, hairBefore: FRINGE },
  { behind: '#C5E0EE', clothes: '#39789E', hair: '#2C2830', hairBefore: SHORT, more: GLASSES },
  { behind: '#FFE3A0', clothes: '#6DB181', hair: '#5B3A28', hairBehind: BUNS, hairBefore: ROUND },
  { behind: '#D5E8C8', clothes: '#F0A63C', hair: '#3B2B2B', hairBefore: SHORT },
  {
    behind: '#E0D3EE',
    clothes: '#7A62A6',
    hair: '#2B2530',
    hairBehind: BOB,
    hairBefore: ROUND,
    more: GLASSES,
  },
  { behind: '#F9D7E0', clothes: '#4F9C97', hair: '#704A33', hairBehind: BOB, hairBefore: FRINGE },
]

/**
 * Tells the second screen where to start again: after face 6, a press leads to face 1. It follows
 * the list, but must stay below 10, as one digit is read back.
 */
export const FACE_COUNT = faces.length

/**
 * The picture the list falls back on when nobody was found. The handle starts where the circle
 * ends.
 */
const nobody = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
<path d="M0 0h100v100H0z" fill="#E4EAE2"/>
<g fill="none" stroke="#8FA598" stroke-width="7" stroke-linecap="round"><circle cx="45" cy="45" r="17"/><path d="M58 58l15 15"/></g>
</svg>`

/**
 * The index is raised by one, so the names run from 脸1.svg to 脸6.svg, as the face number expects.
 */
export const pictures = {
  '黑板.svg': board,
  '没找到.svg': nobody,
  ...Object.fromEntries(faces.map((one, index) => [`脸${index + 1}.svg`, face(one)])),
}

export const icons = {
  ICON_add: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24">
<path d="M10.500 4a1.500 1.500 0 0 1 3 0v6.500H20a1.500 1.500 0 0 1 0 3h-6.500V20a1.500 1.500 0 0 1-3 0v-6.500H4a1.500 1.500 0 0 1 0-3h6.500z"/></svg>`,
  ICON_back: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24">
<path d="M14.500 4.500a1.600 1.600 0 0 1 2.300 2.300L11.600 12l5.200 5.200a1.600 1.600 0 0 1-2.300 2.300l-6.300-6.300a1.700 1.700 0 0 1 0-2.400z"/></svg>`,
}
