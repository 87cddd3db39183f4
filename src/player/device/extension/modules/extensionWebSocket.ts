import { isNativeShell } from '#base/platform.ts'
import { isBlockedSocketHost } from '#base/urls.ts'
import { shellPlugin, type WebSocketPlugin } from '#player/core/shellPlugins.ts'

import { BrowserWebSocketBridge } from './browserWebSocketBridge.ts'

const plugin = () =>
  isNativeShell() ? shellPlugin('CordovaWebsocketPlugin') : BrowserWebSocketBridge

/** The module "websocket". */
export const extensionWebSocket: WebSocketPlugin = {
  /** For the hosts of our own rooms nothing happens, and nothing is called back. */
  wsConnect(options, received, done, failed) {
    if (!isBlockedSocketHost(options.url)) plugin().wsConnect(options, received, done, failed)
  },
  wsSend: (webSocketId, message) => plugin().wsSend(webSocketId, message),
  wsClose: (webSocketId, code = 1000, reason = 'bye') =>
    plugin().wsClose(webSocketId, code, reason),
}
