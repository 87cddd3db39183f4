import { isEditorPlayer } from '#base/platform.ts'
import { valueToText } from '#base/values.ts'

export type HostMessageType =
  | 'DEVICE_VIBRATE'
  | 'DEVICE_NOT_VIBRATE'
  | 'PLAYER_DATA_WATCH'
  | 'RUNTIME_LOG'

export interface HostMessage {
  type: HostMessageType
  data?: object
}

/** The editor around the preview, else the player's own window. */
export const getHostWindow = (): Window => (isEditorPlayer() ? window.parent : window)

/** Never throws. */
export function postToHost(message: HostMessage): void {
  if (typeof window === 'undefined') return
  const host = getHostWindow()
  try {
    // The origin of this page, also for a page that was opened from a file.
    host.postMessage(message, '/')
  } catch {
    // A function or a page element inside a value can't be copied; its text can.
    host.postMessage({ ...message, data: message.data && withTexts(message.data) }, '/')
  }
}

export function postDataWatch(screenId: string, tab: string, id: string, value: unknown): void {
  postToHost({ type: 'PLAYER_DATA_WATCH', data: { screenId, tab, id, value } })
}

function withTexts(data: object): object {
  const { value, message, values } = data as Record<string, unknown>
  return {
    ...data,
    ...(value !== undefined && { value: valueToText(value) }),
    ...(message !== undefined && { message: valueToText(message) }),
    ...(Boolean(values) && {
      values: Object.fromEntries(
        Object.entries(values as object).map(([name, one]) => [name, valueToText(one)]),
      ),
    }),
  }
}
