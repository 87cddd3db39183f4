import type { WebSocketPlugin } from '#player/core/shellPlugins.ts'

const sockets = new Map<string, WebSocket>()

/** Does with the browser's sockets what the shell's plugin does with the phone's. */
export const BrowserWebSocketBridge: WebSocketPlugin = {
  wsConnect({ url, timeout = 0 }, received, done, failed) {
    const webSocketId = randomText() + randomText()
    const tellFailure = () =>
      failed({
        webSocketId,
        code: 1006,
        reason: `Error connecting to ${url}`,
        callbackMethod: 'onFail',
      })
    let socket: WebSocket
    try {
      socket = new WebSocket(url)
    } catch {
      // Not every text is an address.
      return void setTimeout(tellFailure)
    }
    const timer = timeout > 0 ? setTimeout(() => socket.close(), timeout) : undefined
    socket.onerror = tellFailure
    socket.onopen = () => {
      clearTimeout(timer)
      sockets.set(webSocketId, socket)
      socket.onmessage = ({ data: message }) =>
        received({ webSocketId, message, callbackMethod: 'onMessage' })
      socket.onclose = ({ code, reason }) => {
        received({ webSocketId, code, reason, callbackMethod: 'onClose' })
        forget(webSocketId)
      }
      done({ webSocketId, code: 0 })
    }
  },

  wsSend: (webSocketId, message) => sockets.get(webSocketId)?.send(message),

  wsClose(webSocketId, code, reason) {
    const socket = forget(webSocketId)
    try {
      socket?.close(code, reason)
    } catch {
      // Pages may use few of the codes that phones may.
      socket?.close()
    }
  },
}

/** From then on nothing is told of it. */
function forget(webSocketId: string): WebSocket | undefined {
  const socket = sockets.get(webSocketId)
  if (socket) socket.onmessage = socket.onclose = null
  sockets.delete(webSocketId)
  return socket
}

const randomText = () => Math.random().toString(36).slice(2, 15)
