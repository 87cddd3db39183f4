import { install } from './install.ts'

/** What the user has read so far. */
export const toasts: string[] = []

install('plugins.toast', {
  showShortTop: (text) => void toasts.push(text),
  showLongCenter: (text) => void toasts.push(text),
})
