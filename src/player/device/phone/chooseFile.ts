import { createObjectUrl } from '#base/files.ts'

/** Opens the system's chooser. Gives the address of the chosen file, or nothing. */
export function chooseFile(input: HTMLInputElement): Promise<string | null> {
  // Without a press just before, the browser opens no chooser and never says so.
  if (navigator.userActivation?.isActive === false) return Promise.resolve(null)
  return new Promise((resolve) => {
    // An earlier call that still waits at the same input ends without a file.
    input.oncancel?.(new Event('cancel'))
    input.oncancel = () => resolve(null)
    input.onchange = () => {
      const file = input.files?.[0]
      resolve(file ? createObjectUrl(file) : null)
    }
    // The same file chosen again is a change, too.
    input.value = ''
    input.click()
  })
}

/** With an input of its own, which is gone afterwards. */
export async function chooseNewFile(accept: 'image/*' | 'video/*'): Promise<string | null> {
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', name: 'files[]', accept, className: 'tovi-camera-select' })
  input.hidden = true
  document.body.append(input)
  try {
    return await chooseFile(input)
  } finally {
    input.remove()
  }
}
