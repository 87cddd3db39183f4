/** The browser itself never asks again for a picture that it couldn't get. */
export const askForPicturesWhenOnline = (): void => window.addEventListener('online', askAgain)

function askAgain(): void {
  for (const image of document.querySelectorAll<HTMLImageElement>('img[src]')) {
    if (image.complete && !image.naturalWidth) image.setAttribute('src', image.src)
  }
  // Nothing tells which of these are missing, but the browser asks for no others.
  for (const { style } of document.querySelectorAll<HTMLElement>('[style*="url("]')) {
    const { backgroundImage } = style
    // Together with variables a background can't be read, or given back.
    if (!backgroundImage) continue
    style.backgroundImage = 'none'
    style.backgroundImage = backgroundImage
  }
}
