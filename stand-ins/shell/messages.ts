import { install, later } from './install.ts'
import { isRefused } from './permissions.ts'

export interface Sms {
  phoneNumber: string
  text: string
}

/** What went out, and what lies in the system's composer. */
export const sentMessages: Sms[] = []
export const openedMessages: Sms[] = []

let isWatching = false

install('sms', {
  send(phoneNumber, text, { android }, done, failed) {
    if (isRefused('SEND_SMS')) return later(failed, 'no permission')
    const messages = android.intent ? openedMessages : sentMessages
    messages.push({ phoneNumber, text })
    later(done)
  },
})

install('SMSReceive', {
  startWatch(done) {
    isWatching = true
    later(done)
  },
})

export function receiveMessage({ phoneNumber: address, text: body }: Sms): void {
  if (!isWatching) return
  document.dispatchEvent(Object.assign(new Event('onSMSArrive'), { data: { body, address } }))
}
