import { delay } from '#base/timing.ts'

import { uploadScreenshot } from './uploadFile.ts'

/** Draws the element as the page shows it, but without frames, into a PNG as a data address. */
export async function snapshotElement(
  element: HTMLElement,
  scale: number = window.devicePixelRatio,
): Promise<string> {
  await delay(0)
  const { default: html2canvas } = await import('html2canvas-pro')
  const canvas = await html2canvas(element, {
    scale,
    useCORS: true,
    logging: false,
    ignoreElements: ({ tagName }) => tagName === 'IFRAME',
    onclone: resetZoom,
  })
  return canvas.toDataURL('image/png')
}

function resetZoom(page: Document): void {
  try {
    page.getElementById('TOVI_APP_ZONE')!.style.transform = 'none'
  } catch (error) {
    console.error('htmlToImage reset transform error', error)
  }
}

/** Brings the screen's thumbnail to the network, in place. A failure leaves it as it was. */
export async function uploadScreenSnapshot(
  screen: { id: string; snapshot: string },
  shouldRender: boolean,
): Promise<void> {
  const element = shouldRender && findScreenElement(screen.id)
  if (element) {
    try {
      screen.snapshot = await snapshotElement(element, 1)
    } catch (error) {
      console.error('uploadImageDataUrlToCdn htmlToImage error', error)
    }
  }
  if (screen.snapshot.startsWith('http')) return
  try {
    screen.snapshot = await uploadScreenshot(screen.snapshot)
  } catch (error) {
    console.error('uploadImageDataUrlToCdn error', error)
  }
}

/** The screen's row in the toolbox has the same id. */
const findScreenElement = (screenId: string) =>
  [...document.querySelectorAll<HTMLElement>(`#${CSS.escape(screenId)}`)].find(
    (element) => !element.closest('.tamberToolboxDiv'),
  )
