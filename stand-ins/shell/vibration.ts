let isRefused = false

/** How long the phone was told to vibrate, in milliseconds; 0 stops it. */
export const vibrations: unknown[] = []

navigator.vibrate = (duration) => {
  vibrations.push(duration)
  return !isRefused
}

export const refuseVibration = (isNowRefused: boolean) => {
  isRefused = isNowRefused
}
