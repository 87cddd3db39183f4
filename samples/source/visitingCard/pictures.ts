// Hills in the morning, and a face in front of them.

const hills = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 360 640">
<linearGradient id="sky" x2="0" y2="1"><stop stop-color="#F6E7D2"/><stop offset=".6" stop-color="#CFE5DF"/></linearGradient>
<path d="M0 0h360v640H0z" fill="url(#sky)"/>
<circle cx="292" cy="64" r="30" fill="#FFF6E4"/>
<path d="M0 430c70-70 130-60 190-10s110 30 170-30v250H0z" fill="#A9D0C8"/>
<path d="M0 520c60-40 120-30 180 0s120 20 180-30v150H0z" fill="#86BBB2"/>
</svg>`

/**
 * What comes later covers what came before, so the order counts: background, shoulders, neck,
 * hair, face, fringe, and then eyes, mouth and cheeks. The white disc has a radius of 50 and the
 * clip one of 45, which leaves a white rim of 5 around the portrait.
 */
const face = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
<circle cx="50" cy="50" r="50" fill="#fff"/>
<clipPath id="round"><circle cx="50" cy="50" r="45"/></clipPath>
<g clip-path="url(#round)">
<path d="M0 0h100v100H0z" fill="#F4B183"/>
<path d="M20 100c0-22 14-30 30-30s30 8 30 30z" fill="#2F7F79"/>
<path d="M42 62h16v12c0 6-16 6-16 0z" fill="#F3CDB0"/>
<path d="M24 78V46c0-18 12-28 26-28s26 10 26 28v32c-8 2-12-2-12-8H36c0 6-4 10-12 8z" fill="#3A2E39"/>
<ellipse cx="50" cy="49" rx="18" ry="20" fill="#FBDDC4"/>
<path d="M31 46c2-14 12-18 20-18s17 5 18 18c-8 0-14-4-18-10-4 6-12 10-20 10z" fill="#3A2E39"/>
<g fill="#3A2E39"><circle cx="43" cy="51" r="2.200"/><circle cx="57" cy="51" r="2.200"/></g>
<path d="M45 59c2 3 8 3 10 0" fill="none" stroke="#C7695B" stroke-width="2" stroke-linecap="round"/>
<g fill="#F4A58F" opacity=".7"><circle cx="38" cy="56" r="3"/><circle cx="62" cy="56" r="3"/></g>
</g>
</svg>`

/**
 * The keys are the file names by which the card's screen asks for its pictures: 山.svg as the
 * background image and 头像.svg as the fileId of the portrait. Rename them in both places.
 */
export const pictures = { '山.svg': hills, '头像.svg': face }
