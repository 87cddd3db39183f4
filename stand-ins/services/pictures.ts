// The maker's own pictures, which widgets show in place of those that their author didn't choose.
import type { Service } from './server.ts'

const svg =
  (viewBox: string, content: string, attributes = '') =>
  () =>
    new Response(
      `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${viewBox}" ${attributes}>${content}</svg>`,
      { headers: { 'content-type': 'image/svg+xml' } },
    )

/** Fills whatever box it is stretched to, as a photo would. */
const picture = (width: number, height: number, content: string) =>
  svg(
    `0 0 ${width} ${height}`,
    content,
    `width="${width}" height="${height}" preserveAspectRatio="none"`,
  )

const sliderBar = (colour: string) =>
  picture(240, 16, `<rect width="240" height="16" rx="8" fill="${colour}"/>`)

/** A small field or button, for the lists of templates in blocks. */
const preview = (shape: string) => svg('0 0 60 30', `<g transform="translate(3 5)">${shape}</g>`)

export const pictures: Service = () => ({
  'GET /tovi/image/default-button-icon.svg': svg(
    '0 0 1024 1024',
    '<path d="M548 102l107 217 239 35c33 5 46 45 22 68L743 591l41 239c6 32-28 57-57 42L512 759 297 872c-29 15-63-10-57-42l41-239L108 422c-24-23-11-63 22-68l239-35 107-217c15-30 57-30 72 0z"/>',
  ),
  'GET /tovi/image/default-button-background.svg': picture(
    240,
    80,
    '<rect x="2" y="6" width="236" height="72" rx="36" fill="#7a9fc4"/><rect x="2" y="2" width="236" height="70" rx="35" fill="#b8dfff"/><path d="M36 14h150" stroke="#fff" stroke-width="6" stroke-linecap="round" opacity=".7"/>',
  ),
  'GET /tovi/image/default-input-background.png': picture(
    240,
    80,
    '<rect x="2" y="2" width="236" height="76" rx="12" fill="#fff" stroke="#b8dfff" stroke-width="4"/>',
  ),
  'GET /tovi/image/default-cover.png': picture(
    360,
    640,
    '<rect width="360" height="640" fill="#eef2f7"/><rect x="60" y="180" width="240" height="72" rx="36" fill="#b8dfff"/><rect x="60" y="284" width="240" height="72" rx="36" fill="#ffd27a"/><rect x="60" y="388" width="240" height="72" rx="36" fill="#c9ebc0"/>',
  ),
  'GET /velamin/web/1.10.0/static/media/defaultImage.8392642c.svg': svg(
    '0 0 96 96',
    '<path fill="#f1eff5" d="M0 0h96v96H0z"/><path fill="#c3bbd0" d="M24 68l18-24 12 14 8-8 14 18z"/><circle cx="62" cy="36" r="6" fill="#c3bbd0"/>',
  ),
  'GET /884/l4zc62wn.png': picture(
    72,
    40,
    '<rect width="72" height="40" rx="20" fill="#8ed1fc"/><path d="M10 25a5 5 0 0 1 5-5 7 7 0 0 1 13 2 4 4 0 0 1 0 8H15a5 5 0 0 1-5-5z" fill="#fff"/><circle cx="52" cy="20" r="16" fill="#ffd34e"/><circle cx="52" cy="20" r="12" fill="#ffe38a"/>',
  ),
  'GET /884/l4zc62tv.png': picture(
    72,
    40,
    '<rect width="72" height="40" rx="20" fill="#4b5478"/><g fill="#fff"><circle cx="46" cy="12" r="1.5"/><circle cx="60" cy="18" r="2"/><circle cx="49" cy="27" r="1.5"/></g><circle cx="20" cy="20" r="16" fill="#dfe3f2"/><g fill="#c3c9e0"><circle cx="15" cy="14" r="4"/><circle cx="26" cy="21" r="3"/><circle cx="17" cy="27" r="2.5"/></g>',
  ),
  'GET /vto-uploader/2021/12/a80a5ee221aae631f2b8d734b05e34da.png': svg(
    '0 0 96 96',
    '<path fill="#eef2f7" d="M0 0h96v96H0z"/><path fill="#b9c7d8" d="M18 72l22-28 14 17 9-10 15 21z"/><circle cx="62" cy="34" r="7" fill="#ffd27a"/>',
  ),
  'GET /vto-uploader/2021/12/8197a549a1134d2b3e74827779beda72.png': svg(
    '0 0 96 96',
    '<path fill="#dfe9f5" d="M0 0h96v96H0z"/><circle cx="48" cy="38" r="17" fill="#8fb0d3"/><path fill="#8fb0d3" d="M14 96c2-25 16-36 34-36s32 11 34 36z"/>',
  ),
  'GET /vto-uploader/2021/12/4f067ac58261bd9207c8c9fe4f98f684.png': svg(
    '0 0 324 162',
    '<path fill="#dcebf7" d="M0 0h324v162H0z"/><circle cx="250" cy="44" r="18" fill="#ffd27a"/><path fill="#a9c6df" d="M0 162l92-92 60 56 44-38 74 74z"/><path fill="#83abcc" d="M120 162l72-46 60 20 72-34v60z"/>',
  ),
  'GET /tovi/image/slider_default_background_image.png': sliderBar('#e3e8ef'),
  'GET /tovi/image/slider_default_track_image.png': sliderBar('#5dc5fb'),
  'GET /tovi/image/slider_default_handle_image.png': picture(
    40,
    40,
    '<circle cx="20" cy="21" r="18" fill="#2b6f9433"/><circle cx="20" cy="20" r="17" fill="#fff" stroke="#5dc5fb" stroke-width="3"/><circle cx="20" cy="20" r="6" fill="#5dc5fb"/>',
  ),
  'GET /tovi/image/template/OUTLINED_NORMAL.svg': preview(
    '<rect width="54" height="20" rx="3" fill="#fff" stroke="#5dc5fb" stroke-width="2"/>',
  ),
  'GET /tovi/image/template/CONTAINED_NORMAL.svg': preview(
    '<rect width="54" height="20" rx="3" fill="#d8f1fe"/>',
  ),
  'GET /tovi/image/template/CONTAINED_ROUND.svg': preview(
    '<rect width="54" height="20" rx="10" fill="#d8f1fe"/>',
  ),
  'GET /tovi/image/template/OUTLINED_FLAT.svg': preview(
    '<path d="M0 19h54" stroke="#5dc5fb" stroke-width="2"/>',
  ),
  'GET /tovi/image/template/RECTANGLE_FILL.svg': preview(
    '<rect width="54" height="20" rx="5" fill="#7fc2f5"/>',
  ),
  'GET /tovi/image/template/RECTANGLE_OUTLINE.svg': preview(
    '<rect width="54" height="20" rx="5" fill="#fff" stroke="#7fc2f5" stroke-width="2"/>',
  ),
  'GET /tovi/image/template/CIRCLE_FILL.svg': preview(
    '<rect width="54" height="20" rx="10" fill="#7fc2f5"/>',
  ),
  'GET /tovi/image/template/CIRCLE_OUTLINE.svg': preview(
    '<rect width="54" height="20" rx="10" fill="#fff" stroke="#7fc2f5" stroke-width="2"/>',
  ),
})
