// One cat with several faces, the rooms around it, and the icons of the buttons.

const FUR = '#FFF9F0'
/**
 * Shared by the tail, the ears and the spots on the fur, so the cat changes colour in one place.
 */
const PATCH = '#F5A85C'
const DARK = '#4A3428'
const PINK = '#F8AFA6'

/**
 * An open stroke with round ends and no fill. The path goes into the attribute as it is, so it
 * must not contain double quotes.
 */
const line = (path: string, width: number, colour = DARK) =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

/**
 * The shift is written before the scale, so x and y stay in picture units whatever the size. The
 * notch lies 6 below that point before scaling: heart(236, 26, 0.9) has it at y 26 + 5.4 = 31.4.
 */
const heart = (x: number, y: number, scale: number) =>
  `<path transform="translate(${x} ${y}) scale(${scale})" d="M0 6c-5-9-18-5-16 5 1 7 10 13 16 18 6-5 15-11 16-18 2-10-11-14-16-5z" fill="#F0716B"/>`

/**
 * Used twice in cat, as the filled fur and as the clip for the spots. Because both take the same
 * outline, the spots end exactly at the edge of the body even after a change of shape.
 */
const BODY = 'M130 44c62 0 98 42 98 94 0 46-38 68-98 68s-98-22-98-68c0-52 36-94 98-94z'

/**
 * SVG paints in the order of writing: shadow, tail and ears come before the body, which covers
 * their inner ends, and the spots, paws and cheeks lie on top of it. The face parts come last, in
 * the order of the arguments, so a later part covers an earlier one.
 */
const cat = (...face: string[]) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 260 220">
<ellipse cx="130" cy="207" rx="100" ry="9" fill="#5B4636" opacity=".16"/>
${line('M218 182c22 4 34-10 28-30', 16, PATCH)}
<path d="M60 84 56 30c-.6-8 7-12 13-7l40 32zM200 84l4-54c.6-8-7-12-13-7l-40 32z" fill="${PATCH}"/>
<path d="M69 66 67 42l20 15zM191 66l2-24-20 15z" fill="${PINK}"/>
<clipPath id="body"><path d="${BODY}"/></clipPath>
<path d="${BODY}" fill="${FUR}"/>
<g clip-path="url(#body)" fill="${PATCH}"><ellipse cx="190" cy="66" rx="46" ry="36" transform="rotate(24 190 66)"/><ellipse cx="58" cy="72" rx="30" ry="22" transform="rotate(-40 58 72)"/></g>
${line('M100 204c-3-12 3-20 12-20s15 8 12 20M136 204c-3-12 3-20 12-20s15 8 12 20', 4, '#EBD9C3')}
<g fill="${PINK}" opacity=".75"><ellipse cx="70" cy="138" rx="13" ry="8"/><ellipse cx="190" cy="138" rx="13" ry="8"/></g>
${face.join('\n')}
</svg>`

/**
 * Centred on x 130, the middle of the body, like the mouth below it.
 */
const nose =
  '<path d="M124 123h12c2 0 3 2 1.600 3.600l-5.600 5.600c-1 1-3 1-4 0l-5.600-5.600c-1.400-1.600-.4-3.600 1.600-3.600z" fill="#E98A80"/>'
/**
 * Two mirrored strokes that start at the same point under the nose.
 */
const mouth = line('M130 133c0 9-15 11-17 2M130 133c0 9 15 11 17 2', 4)
/**
 * Both curves bend upwards. They span 80 to 104 and 156 to 180, so their middles are 92 and 168,
 * the same centres that openEyes uses.
 */
const laughingEyes = line('M80 117c4-10 20-10 24 0M156 117c4-10 20-10 24 0', 5)
/**
 * The same ends as far as x goes, but bent downwards.
 */
const sleepingEyes = line('M80 115c4 7 20 7 24 0M156 115c4 7 20 7 24 0', 5)

/**
 * All measures follow from size. For 9 the left eye is 9 wide and about 10.35 high from its
 * centre, with a glint of radius 3.6 near (95.15, 108.5). The glint is shifted the same way in
 * both eyes, so they seem lit from one side.
 */
const openEyes = (size: number) =>
  [92, 168]
    .map(
      (x) =>
        `<ellipse cx="${x}" cy="113" rx="${size}" ry="${size * 1.15}" fill="${DARK}"/><circle cx="${x + size * 0.35}" cy="${113 - size * 0.5}" r="${size * 0.4}" fill="#fff"/>`,
    )
    .join('')

/**
 * The gill is drawn inside the group, so it moves and tilts with the fish. The tilt is around the
 * fish's own origin, which the shift puts at (132, 150).
 */
const fish = `<g transform="translate(132 150) rotate(-6)"><path d="M-48 0c17-19 52-19 67-2l22-14c3-2 7 0 6 4l-4 12 4 12c1 4-3 6-6 4L19 2c-15 17-50 17-67-2z" fill="#7DB4D4"/><circle cx="-29" cy="-4" r="4" fill="${DARK}"/>${line('M-10-11c5 7 5 15 0 22', 3, '#5791B2')}</g>`

/**
 * The quill ends at (150, 6), and both vanes start there; move the three together.
 */
const feather = `${line('M250 70C236 30 200 4 150 6', 3.5, '#A0785A')}
<path d="M150 6c-16-8-30-4-38 6 10 10 26 8 38-6z" fill="#8E7CC3"/><path d="M150 6c-8 6-20 12-24 22 14 2 24-8 24-22z" fill="#B4A5DC"/>`

/**
 * The pale strip from 414 to 422 is painted last of the three areas and hides the seam between
 * wall and floor at 420. The rug is centred at x 180, under the middle of the cat.
 */
const room = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 360 640">
<path d="M0 0h360v640H0z" fill="#D3E9DE"/>
<path d="M0 420h360v220H0z" fill="#F4DFC4"/><path d="M0 414h360v8H0z" fill="#fff" opacity=".8"/>
<ellipse cx="180" cy="452" rx="150" ry="26" fill="#EFB7A6"/><ellipse cx="180" cy="452" rx="128" ry="20" fill="none" stroke="#FBE3DA" stroke-width="3" stroke-dasharray="2 9" stroke-linecap="round"/>
</svg>`

/**
 * Drawn in the same 240 by 84 as its widget. The tip is at x 120, which comes to 180 on the screen
 * and points at the cat.
 */
const bubble = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 84">
<path d="M26 2h188a24 24 0 0 1 24 24v16a24 24 0 0 1-24 24h-82l-12 14-12-14H26A24 24 0 0 1 2 42V26A24 24 0 0 1 26 2z" fill="#fff"/>
</svg>`

/**
 * The rules at 190, 240, 290 and 340 carry the four diary lines, and the margin at 44 stays left
 * of their text at 56.
 */
const diaryPage = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 360 640">
<path d="M0 0h360v640H0z" fill="#F8EBCF"/>
<path d="M0 190h360M0 240h360M0 290h360M0 340h360" stroke="#E2D0AC" stroke-width="1.500"/>
<path d="M44 0v640" stroke="#F2B8AE" stroke-width="1.500"/>
</svg>`

/**
 * Width and round ends sit on the group, and each path holds all scraps of one colour. In "m40 60
 * 8 12" the second pair is a line relative to the first point.
 */
const party = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 360 640">
<path d="M0 0h360v640H0z" fill="#FFE3D3"/>
<g stroke-width="7" stroke-linecap="round">
<path stroke="#F0716B" d="m40 60 8 12M318 92l-12 8M22 316l12-4M330 430l-8 10M120 560l10 6"/>
<path stroke="#F5A85C" d="m120 36-10 8M250 70l4 13M18 190l13 3M338 236l-12 5M250 590l12-5"/>
<path stroke="#6FB7A0" d="m200 30 12 4M330 50l-7 11M16 420l10 8M304 540l4 12M50 506l-3 13"/>
<path stroke="#8E7CC3" d="m74 92 12-5M326 166l9 9M20 580l12-3M190 600l-5 12M342 340l-11-6"/>
</g></svg>`

/**
 * The keys are the names by which the screens ask for a picture. The eating cat has no mouth,
 * since the fish lies there, and its nose comes after the fish to stay on top. The playing cat
 * gets wider eyes and an open mouth instead of the usual one.
 */
export const pictures = {
  '发呆.svg': cat(openEyes(9), nose, mouth),
  '开心.svg': cat(laughingEyes, nose, mouth, heart(236, 26, 0.9), heart(24, 46, 0.6)),
  '吃鱼.svg': cat(laughingEyes, fish, nose),
  '玩耍.svg': cat(
    openEyes(14),
    nose,
    `<path d="M121 138h18c0 16-18 16-18 0z" fill="${DARK}"/>`,
    feather,
  ),
  '睡觉.svg': cat(
    sleepingEyes,
    nose,
    mouth,
    line('M214 22h16l-16 18h16M238 0h11l-11 12h11', 4, '#8A9BB0'),
  ),
  '气泡.svg': bubble,
  '房间.svg': room,
  '日记本.svg': diaryPage,
  '庆祝.svg': party,
}

/**
 * Sets no colour; the buttons state theirs where they use the icon.
 */
const icon = (path: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24"><path d="${path}"/></svg>`

/**
 * The keys are the iconId values of the buttons. The paw and the diary each serve two of them.
 */
export const icons = {
  ICON_fish: icon(
    'M1.500 12C5 6.500 12 5.500 16 9.800l4.700-3c.8-.5 1.700.2 1.500 1.100L21.200 12l1 4.100c.2.900-.7 1.600-1.500 1.100l-4.700-3C12 18.500 5 17.500 1.500 12zm5-.2a1.300 1.300 0 1 0 2.600 0 1.300 1.300 0 0 0-2.600 0z',
  ),
  ICON_paw: icon(
    'M12 11c3 0 6 3.300 6 6 0 2.300-1.900 3-3.400 3-1 0-1.700-.5-2.600-.5s-1.600.5-2.600.5C7.900 20 6 19.300 6 17c0-2.700 3-6 6-6zM4.500 8.500C6 8.500 7 10 7 11.500S6 14 4.700 14 2 12.500 2 11s1-2.500 2.500-2.500zm15 0C21 8.500 22 9.500 22 11s-1.400 3-2.700 3S17 13 17 11.500s1-3 2.500-3zM8.800 3.500c1.500 0 2.600 1.500 2.600 3.200s-.9 3-2.300 3S6.400 8.200 6.400 6.500s1-3 2.400-3zm6.400 0c1.400 0 2.400 1.300 2.400 3s-1.300 3.200-2.700 3.200-2.300-1.300-2.300-3 1.100-3.200 2.600-3.200z',
  ),
  ICON_feather: icon(
    'M21 3c-6-.8-12 1.500-14.500 6.500-1 2-1.200 4-.9 5.900l-3.300 3.900a1 1 0 0 0 1.500 1.300l3.100-3.700c2.400.5 5 0 7.100-1.500l-3-.6 5.300-1.600c.9-1.100 1.600-2.400 2.200-3.700l-3.200.1L19 7.500C20 6 20.700 4.500 21 3z',
  ),
  ICON_diary: icon(
    'M6 2h12a2 2 0 0 1 2 2v16a2 2 0 0 1-2 2H6a3 3 0 0 1-3-3V5a3 3 0 0 1 3-3zm0 15.500a1.500 1.500 0 0 0 0 3h12v-3zM8 6v2h8V6z',
  ),
}
