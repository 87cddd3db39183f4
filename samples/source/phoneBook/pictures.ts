// Faces large enough for eyes without glasses.

interface Face {
  behind: string
  clothes: string
  /**
   * Colours the hair behind the face as well as the hair before it.
   */
  hair: string
  /** Drawn around the face. */
  hairBehind?: string
  /**
   * Path data, not markup; it lies over the forehead.
   */
  hairBefore: string
  /**
   * Ready markup, put in last and so on top of everything else.
   */
  more?: string
}

/**
 * The order of the shapes is the depth: hair behind, clothes, neck, head, hair before, then eyes,
 * mouth and cheeks. All paths use the 100 by 100 viewBox, with the head centred at 50, 48.
 */
export const face = ({ behind, clothes, hair, hairBehind = '', hairBefore, more = '' }: Face) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
<path d="M0 0h100v100H0z" fill="${behind}"/>
<path d="${hairBehind}" fill="${hair}"/>
<path d="M14 102c0-20 16-28 36-28s36 8 36 28z" fill="${clothes}"/>
<path d="M42 62h16v14c0 7-16 7-16 0z" fill="#F0C6A6"/>
<ellipse cx="50" cy="48" rx="20" ry="22" fill="#FBDDC4"/>
<path d="${hairBefore}" fill="${hair}"/>
<g fill="#3A2E39"><circle cx="42" cy="50" r="2.400"/><circle cx="58" cy="50" r="2.400"/></g>
<path d="M43 59c3 4 11 4 14 0" fill="none" stroke="#B95F52" stroke-width="2.400" stroke-linecap="round"/>
<g fill="#F4A58F" opacity=".65"><circle cx="37" cy="57" r="3.500"/><circle cx="63" cy="57" r="3.500"/></g>
${more}</svg>`

/**
 * The hair behind spans x 22 to 78 and the head 30 to 70, so 8 units show on either side.
 */
const daughter = face({
  behind: '#FFD3C2',
  clothes: '#E4725C',
  hair: '#3B2B2B',
  hairBehind: 'M22 84V46c0-20 12-32 28-32s28 12 28 32v38z',
  hairBefore: 'M29 47c1-17 9-25 21-25s20 8 21 25c-9-2-17-7-21-14-4 7-12 12-21 14z',
})

/**
 * The glasses are centred on the eyes that face draws at 42, 50 and 58, 50, and must move with
 * them. The bridge fills the gap from 49 to 51 between the two rims.
 */
const son = face({
  behind: '#C9E2F2',
  clothes: '#3D7EA6',
  hair: '#2F2A33',
  hairBefore: 'M28 46c-4-20 8-32 23-32 14 0 25 11 21 32-3-4-4-8-5-12-10 3-24 3-33-2-2 5-3 10-6 14z',
  more: `<g fill="none" stroke="#3A4652" stroke-width="2"><circle cx="42" cy="50" r="7"/><circle cx="58" cy="50" r="7"/><path d="M49 49h2"/></g>`,
})

const granddaughter = face({
  behind: '#FFE6A8',
  clothes: '#7BBF8E',
  hair: '#5B3A28',
  hairBehind:
    'M16 40a11 11 0 1 1 16 8zM84 40a11 11 0 1 0-16 8zM26 56c-4-28 8-40 24-40s28 12 24 40z',
  hairBefore: 'M29 46c0-16 9-25 21-25s21 9 21 25c-6-8-12-11-21-11s-15 3-21 11z',
})

const nobody = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
<path d="M0 0h100v100H0z" fill="#EFE6DA"/>
<path d="M50 32v36M32 50h36" stroke="#B7A58E" stroke-width="7" stroke-linecap="round"/>
</svg>`

/**
 * Stands in for a contact that has no portrait.
 */
const somebody = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
<path d="M0 0h100v100H0z" fill="#E3D8EA"/>
<g fill="#A993BC"><circle cx="50" cy="42" r="20"/><path d="M14 102c0-22 16-32 36-32s36 10 36 32z"/></g>
</svg>`

/**
 * phoneBook.ts finds these by name, the first three through its family list.
 */
export const pictures = {
  '女儿.svg': daughter,
  '儿子.svg': son,
  '孙女.svg': granddaughter,
  '空位.svg': nobody,
  '某人.svg': somebody,
}

export const icons = {
  ICON_swap: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24">
<path d="M7 4 2.500 8.500 7 13v-3h10a1.500 1.500 0 0 0 0-3H7zM17 11v3H7a1.500 1.500 0 0 0 0 3h10v3l4.500-4.500z"/></svg>`,
}
