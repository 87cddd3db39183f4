import { isAndroidUserAgent, isNativeShell } from '#base/platform.ts'
import { shellPlugin } from '#player/core/shellPlugins.ts'

import { showPermissionNotice } from '../../plugins/permissionNotice.ts'

type SmsListener = (content: string, phoneNumber: string) => void

const smsListeners: SmsListener[] = []
let isWatching = false

/** The phone's messages: the shell's own, or what the browser makes of an "sms:" link. */
export const smsPlugin = {
  /** Opens the system's composer. */
  openMessage(phoneNumber: string, content: string): void {
    if (!phoneNumber) return
    if (isNativeShell()) send(phoneNumber, content, 'INTENT')
    else openSmsLink(phoneNumber, content)
  },

  sendMessage(phoneNumber: string, content: string, sent: () => void, failed: () => void): void {
    if (!isNativeShell()) return openSmsLink(phoneNumber, content)
    send(phoneNumber, content, '', sent, () => {
      failed()
      showPermissionNotice('SEND_SMS', '应用需要开启短信权限')
    })
  },

  /** Once for each page. */
  startWatchReceiveSms(): void {
    if (isWatching || !isNativeShell()) return
    isWatching = true
    const failed = () => console.warn('sms receive: failed to start watching')
    try {
      shellPlugin('SMSReceive').startWatch(() => {}, failed)
    } catch {
      // The work starts all the same, and hears of no messages.
      failed()
    }
  },

  onCall(listener: SmsListener): void {
    if (!isNativeShell()) return
    if (smsListeners.push(listener) > 1) return
    document.addEventListener('onSMSArrive', (event) => {
      const { body, address } = (event as SmsArriveEvent).data
      for (const one of smsListeners) one(body, address)
    })
  },
}

interface SmsArriveEvent extends Event {
  data: { body: string; address: string }
}

function send(
  phoneNumber: string,
  content: string,
  intent: '' | 'INTENT',
  sent: () => void = () => {},
  failed: () => void = () => {},
): void {
  const options = { replaceLineBreaks: false, android: { intent } }
  shellPlugin('sms').send(phoneNumber, content, options, sent, failed)
}

function openSmsLink(phoneNumber: string, content: string): void {
  // Encodes only characters that would end the text: all others have always gone as they are.
  const text = content.replace(/[%&#\r\n]/g, encodeURIComponent)
  location.href = `sms:${phoneNumber}${isAndroidUserAgent() ? '?' : '&'}body=${text}`
}
