const raise = (name: string) => document.dispatchEvent(new Event(name))

/** The phone's shell is ready once the page's own scripts have run. */
export const reportReady = () =>
  document.addEventListener('DOMContentLoaded', () => setTimeout(raise, 0, 'deviceready'))

/** The user leaves the app, and comes back. */
export const pause = () => raise('pause')
export const resume = () => raise('resume')
