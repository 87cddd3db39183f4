/**
 * Browsers press a button again and again while Enter is held, and a television's remote control soon holds it: one
 * press would count several points, or also answer the dialog that it opens.
 */
export function pressOnceWithHeldEnter(): void {
  window.addEventListener('keydown', (event) => {
    const { key, repeat, target } = event
    if (repeat && key === 'Enter' && target instanceof HTMLButtonElement) event.preventDefault()
  })
}
