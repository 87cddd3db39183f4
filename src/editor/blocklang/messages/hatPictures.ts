/** White drawings for the circles at the edge of hat blocks, by the names that definitions use. */
export const hatPictures = {
  BLOCK_TAB_ICON: draw(
    '<circle cx="19" cy="19" r="10.5" fill="none" stroke="#fff" stroke-width="2.5"/><circle cx="19" cy="19" r="5"/>',
  ),
  BLOCK_CLOUD_ICON: draw(
    '<circle cx="13.5" cy="21.5" r="5.5"/><circle cx="20" cy="16.5" r="7"/><circle cx="26" cy="22" r="5"/><path d="M13.5 20H26v7H13.5z"/>',
  ),
  BLOCK_PHONE_ICON: draw(
    '<path d="M12 13c0 8 6 14 14 14" fill="none" stroke="#fff" stroke-width="4.5"/><rect x="9.5" y="9" width="6.5" height="7.5" rx="2"/><rect x="22" y="22.5" width="7.5" height="6.5" rx="2"/>',
  ),
  BLOCK_SMS_ICON: draw(
    '<path fill-rule="evenodd" d="M11 9.5h16a3 3 0 0 1 3 3v10a3 3 0 0 1-3 3h-8l-5.5 4.5v-4.5H11a3 3 0 0 1-3-3v-10a3 3 0 0 1 3-3zM12 16v3h3v-3zm5.5 0v3h3v-3zm5.5 0v3h3v-3z"/>',
  ),
  BLOCK_PEDOMETER_ICON: draw(
    '<ellipse cx="14" cy="17" rx="3.5" ry="5.5"/><circle cx="14.5" cy="26" r="2.5"/><ellipse cx="24" cy="13.5" rx="3.5" ry="5.5"/><circle cx="23.5" cy="22.5" r="2.5"/>',
  ),
}

/**
 * Follows the keys above, so a new drawing extends the type by itself.
 */
export type HatPicture = keyof typeof hatPictures

/**
 * Has to stay a function declaration: hatPictures calls it further up while the module loads,
 * which hoisting allows and a const would not.
 */
function draw(shapes: string): string {
  // Shapes inherit the white fill unless they set their own, as the stroked ones do with "none".
  // The centre is at 19, 19.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 38 38" fill="#fff">${shapes}</svg>`
  // A raw # would begin the address's fragment; encoded, #fff becomes %23fff.
  return `data:image/svg+xml,${encodeURIComponent(svg)}`
}
