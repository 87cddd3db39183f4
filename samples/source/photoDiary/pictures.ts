// A desk with a cloth, and the two photos that lie on it from the beginning.

const desk = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 360 640">
<path d="M0 0h360v640H0z" fill="#EFD3C6"/>
<g fill="none" stroke="#fff" stroke-opacity=".28" stroke-width="2">
<path d="M20 0v640M60 0v640M100 0v640M140 0v640M180 0v640M220 0v640M260 0v640M300 0v640M340 0v640"/>
<path d="M0 20h360M0 60h360M0 100h360M0 140h360M0 180h360M0 220h360M0 260h360M0 300h360M0 340h360M0 380h360M0 420h360M0 460h360M0 500h360M0 540h360M0 580h360M0 620h360"/>
</g></svg>`

/**
 * Explicit width and height give the photo an intrinsic size of 300 by 340, which the desk, with
 * its viewBox alone, lacks. Later shapes cover earlier ones: the sun reaches down to y 210 (176 +
 * 34), and the water painted from y 190 hides its lower edge so that it seems to set.
 */
const sea = `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="340" viewBox="0 0 300 340">
<linearGradient id="a" x2="0" y2="1"><stop stop-color="#6E7FB8"/><stop offset=".6" stop-color="#F2A58E"/><stop offset="1" stop-color="#FFD9A0"/></linearGradient>
<path d="M0 0h300v200H0z" fill="url(#a)"/>
<circle cx="196" cy="176" r="34" fill="#FFF1C9"/>
<path d="M0 190h300v150H0z" fill="#4C6E9C"/>
<g stroke="#FFE3B0" stroke-width="4" stroke-linecap="round"><path d="M168 204h58M178 220h40M186 236h22M192 252h12"/></g>
<g transform="translate(84 176)"><path d="M-30 14h60c-4 12-10 16-18 16h-24c-8 0-14-4-18-16z" fill="#5B3F3A"/><path d="M2 8v-56l28 52zM-2 8v-44l-20 42z" fill="#FFFDF8"/></g>
<path d="M0 300c60-22 110-18 160-4s90 14 140-2v46H0z" fill="#EBC99B"/>
<path d="M0 304c60-22 110-18 160-4s90 14 140-2" fill="none" stroke="#fff" stroke-opacity=".7" stroke-width="5"/>
</svg>`

/**
 * Has the same 300 by 340 size as the sea. Paint order builds the depth: the half-transparent disc
 * at 134,196 lies under the plate at 130,188, so its rim shows at the lower right as a shadow.
 */
const breakfast = `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="340" viewBox="0 0 300 340">
<path d="M0 0h300v340H0z" fill="#9CBFB4"/>
<path d="M0 0h300v340H0z" fill="none"/>
<circle cx="134" cy="196" r="112" fill="#7FA69B" opacity=".5"/>
<circle cx="130" cy="188" r="110" fill="#FFFDF8"/><circle cx="130" cy="188" r="82" fill="#F3ECE2"/>
<path d="M66 150c0-18 14-24 32-24h62c20 0 32 8 32 26 0 10-6 14-6 20v58c0 10-6 14-16 14H88c-10 0-16-4-16-14v-58c0-8-6-12-6-22z" fill="#C98B4E"/>
<path d="M76 152c0-12 10-16 24-16h58c14 0 24 4 24 16 0 8-6 12-6 20v54c0 6-4 8-10 8H92c-6 0-10-2-10-8v-54c0-8-6-12-6-20z" fill="#F3CF95"/>
<path d="M94 186c-4-22 18-34 36-30s40 4 38 28-12 38-36 38-34-14-38-36z" fill="#fff"/>
<circle cx="130" cy="188" r="17" fill="#FFB52E"/><path d="M121 181c3-4 7-5 11-5" fill="none" stroke="#fff" stroke-width="4" stroke-linecap="round"/>
<circle cx="240" cy="66" r="44" fill="#7FA69B" opacity=".5"/>
<path d="M262 30l20-16" stroke="#E4795F" stroke-width="13" stroke-linecap="round"/>
<circle cx="237" cy="60" r="42" fill="#E4795F"/><circle cx="237" cy="60" r="33" fill="#6B4330"/>
<path d="M237 74c-16-10-14-24-6-24 4 0 6 4 6 6 0-2 2-6 6-6 8 0 10 14-6 24z" fill="#E9CBA7"/>
</svg>`

/**
 * The drawing is stroked and not filled, so it should be lines around the centre at 20,20. It goes
 * into the d attribute unescaped, and a double quote in it would end the attribute.
 */
const round = (drawing: string) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40">
<circle cx="20" cy="20" r="20" fill="#FFFDF8"/>
<path d="${drawing}" fill="none" stroke="#A37A6E" stroke-width="2.600" stroke-linecap="round" stroke-linejoin="round"/></svg>`

/**
 * Keyed by file name. In the first arrow the line runs from 22.5,13 to 15.5,20 and on to 22.5,27,
 * so its tip points left; the second mirrors it and points right.
 */
export const pictures = {
  '桌布.svg': desk,
  '纸条.svg': `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 312 44"><rect width="312" height="44" rx="22" fill="#FFFDF8"/></svg>`,
  '往前翻.svg': round('M22.500 13l-7 7 7 7'),
  '往后翻.svg': round('M17.500 13l7 7-7 7'),
  '撕掉.svg': round(
    'M12 14.500h16M17 14.500v-3h6v3M14 14.500l1 14h10l1-14M18.500 19v5M21.500 19v5',
  ),
}

/**
 * Escaping is needed because a bare # starts the fragment of an address and would cut the picture
 * off at its first colour; #EFD3C6 travels as %23EFD3C6.
 */
const address = (svg: string) => `data:image/svg+xml,${encodeURIComponent(svg)}`

/** Photos stand in the table by their address. */
export const photos = { sea: address(sea), breakfast: address(breakfast) }

/**
 * With evenodd, a shape inside another cuts a hole and a third one inside that is solid again, so
 * one path can hold the whole icon.
 */
const icon = (path: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24"><path fill-rule="evenodd" d="${path}"/></svg>`

/**
 * In the camera, the circle of radius 4.5 is a hole in the body and the one of radius 2.5 fills
 * its middle, which leaves a ring for the lens. In the album, the sun and the mountains are both
 * holes.
 */
export const icons = {
  ICON_camera: icon(
    'M8 6l1.500-2h5L16 6h3a3 3 0 0 1 3 3v8a3 3 0 0 1-3 3H5a3 3 0 0 1-3-3V9a3 3 0 0 1 3-3zm4 2.500a4.500 4.500 0 1 0 0 9 4.500 4.500 0 0 0 0-9zm0 2a2.500 2.500 0 1 1 0 5 2.500 2.500 0 0 1 0-5z',
  ),
  ICON_album: icon(
    'M5 4h14a3 3 0 0 1 3 3v10a3 3 0 0 1-3 3H5a3 3 0 0 1-3-3V7a3 3 0 0 1 3-3zm3 3.500a2 2 0 1 0 0 4 2 2 0 0 0 0-4zM5 17.500h14l-5-7-3.500 4.500-2-2z',
  ),
}
