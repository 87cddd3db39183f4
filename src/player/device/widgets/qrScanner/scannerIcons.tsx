/**
 * Draws the scanner page's icons as inline outlines that share these stroke settings.
 * `currentColor` lets the surrounding text colour decide theirs.
 */
const line = {
  fill: 'none',
  stroke: 'currentColor',
  strokeWidth: 1.8,
  strokeLinecap: 'round',
  strokeLinejoin: 'round',
} as const

/**
 * `strokeWidth` must follow the spread to override 1.8: in a 24-unit box shown at 20 pixels, 2.2
 * units come out about 1.8 pixels thick.
 */
export const BackIcon = () => (
  <svg viewBox="0 0 24 24" width="20" height="20" {...line} strokeWidth={2.2}>
    <path d="M14.5 5.5 8 12l6.5 6.5" />
  </svg>
)

export const PhotoIcon = () => (
  <svg viewBox="0 0 24 24" width="26" height="26" {...line}>
    <rect x="3.5" y="5" width="17" height="14" rx="2.5" />
    <circle cx="8.5" cy="9.8" r="1.4" />
    <path d="m4 17 5-4.5 3.2 2.8L16 11l4.3 4.2" />
  </svg>
)

/**
 * When on, the lamp is filled and has three rays.
 */
export const LightIcon = ({ isOn }: { isOn: boolean }) => (
  <svg viewBox="0 0 24 24" width="28" height="28" {...line}>
    <path d="M7 7.5h10v2.8l-2.5 3V21h-5v-7.7L7 10.3Z" fill={isOn ? 'currentColor' : 'none'} />
    <path d={isOn ? 'M12 4.5V2.2M7.8 4.6 6.6 2.9M16.2 4.6l1.2-1.7' : 'M12 15.8v1.4'} />
  </svg>
)

export const ErrorIcon = () => (
  <svg viewBox="0 0 24 24" width="24" height="24" {...line}>
    <circle cx="12" cy="12" r="9" />
    <path d="M12 7.5v5.5M12 16.3v.2" />
  </svg>
)
