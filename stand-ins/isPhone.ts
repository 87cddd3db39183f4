/** The shorter side of its screen, in pixels. */
const WIDEST_PHONE = 500

/** However one holds it. */
export const isPhone = (): boolean => Math.min(screen.width, screen.height) < WIDEST_PHONE
