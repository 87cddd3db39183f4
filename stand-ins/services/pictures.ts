// The maker's own pictures, which widgets show in place of those that their author didn't choose.
import type { Service } from './server.ts'

const svg = (viewBox: string, content: string) => () =>
  new Response(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="${viewBox}">${content}</svg>`, {
    headers: { 'content-type': 'image/svg+xml' },
  })

export const pictures: Service = () => ({
  'GET /tovi/image/default-button-icon.svg': svg(
    '0 0 1024 1024',
    '<path d="M548 102l107 217 239 35c33 5 46 45 22 68L743 591l41 239c6 32-28 57-57 42L512 759 297 872c-29 15-63-10-57-42l41-239L108 422c-24-23-11-63 22-68l239-35 107-217c15-30 57-30 72 0z"/>',
  ),
  'GET /tovi/image/default-button-background.svg': svg(
    '0 0 240 80',
    '<rect x="2" y="6" width="236" height="72" rx="36" fill="#7a9fc4"/><rect x="2" y="2" width="236" height="70" rx="35" fill="#b8dfff"/><path d="M36 14h150" stroke="#fff" stroke-width="6" stroke-linecap="round" opacity=".7"/>',
  ),
  'GET /tovi/image/default-input-background.png': svg(
    '0 0 240 80',
    '<rect x="2" y="2" width="236" height="76" rx="12" fill="#fff" stroke="#b8dfff" stroke-width="4"/>',
  ),
  'GET /velamin/web/1.10.0/static/media/defaultImage.8392642c.svg': svg(
    '0 0 96 96',
    '<path fill="#f1eff5" d="M0 0h96v96H0z"/><path fill="#c3bbd0" d="M24 68l18-24 12 14 8-8 14 18z"/><circle cx="62" cy="36" r="6" fill="#c3bbd0"/>',
  ),
})
