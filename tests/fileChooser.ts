import { cdp } from 'vitest/browser'

/** Keeps the browser from waiting for a real window. Without `cancel` the test chooses the file. */
export async function answerChooser({ cancel }: { cancel: boolean }): Promise<void> {
  await cdp().send('Page.enable')
  await cdp().send('Page.setInterceptFileChooserDialog', { enabled: true, cancel })
}

export function chooseFile(input: HTMLInputElement, file: File): void {
  const files = new DataTransfer()
  files.items.add(file)
  input.files = files.files
  input.dispatchEvent(new Event('change', { bubbles: true }))
}
