import { onTestFinished } from 'vitest'
import { cdp } from 'vitest/browser'

/** Keeps the browser from waiting for a real window. Without `cancel` the test chooses the file. */
export async function answerChooser({ cancel }: { cancel: boolean }): Promise<void> {
  await cdp().send('Page.enable')
  await cdp().send('Page.setInterceptFileChooserDialog', { enabled: true, cancel })
  // The next file of tests gets the same page, and a chooser that is cancelled twice over stays so.
  onTestFinished(async () => {
    await cdp().send('Page.setInterceptFileChooserDialog', { enabled: false })
  })
}

export function chooseFile(input: HTMLInputElement, file: File): void {
  const files = new DataTransfer()
  files.items.add(file)
  input.files = files.files
  input.dispatchEvent(new Event('change', { bubbles: true }))
}
