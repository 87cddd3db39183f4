import type { Socket } from 'socket.io'

import { shownText, storedText } from './addresses.ts'

/** Whatever a page sends, the server goes on. */
export function hear<Data>(socket: Socket, event: string, handle: (data: Data) => void): void {
  socket.on(event, (data?: Data) => {
    try {
      handle(translate(data, storedText, socket) as Data)
    } catch (error) {
      console.warn(`the message "${event}" was refused:`, error)
    }
  })
}

export const tell = (socket: Socket, event: string, data?: unknown): unknown =>
  socket.emit(event, translate(data, shownText, socket))

function translate(data: unknown, change: typeof shownText, { handshake }: Socket): unknown {
  const text = JSON.stringify(data) as string | undefined
  const changed = text && change(text, handshake.headers.host)
  return changed === text ? data : JSON.parse(changed!)
}
