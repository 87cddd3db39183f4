// Where the work runs without a phone, the page around the preview plays the phone's part. This is
// what the two tell each other.
import { SimpleEmitter } from '#base/simpleEmitter.ts'
import { emitWidgetEventType } from '#player/core/eventBus.ts'
import { getHostWindow } from '#player/core/hostMessages.ts'
import { isTrustedMessage } from '#player/core/isTrustedMessage.ts'
import { getStore, type EmulatorPhoneInfo } from '#player/core/store.ts'
import { setEmulatorPhoneInfo } from '#player/core/storeActions.ts'

import { PhoneCallEndState } from '../widgets/phoneDialer/phoneCallEndState.ts'

/** Listens from its first use until the page ends. */
export class EmulatorBridge extends SimpleEmitter {
  static #instance?: EmulatorBridge

  static get instance(): EmulatorBridge {
    return (this.#instance ??= new EmulatorBridge())
  }

  private constructor() {
    super()
    window.addEventListener('message', (event) => {
      if (!isTrustedMessage(event) || event.data?.type !== 'EMULATOR') return
      for (const [name, value] of Object.entries(event.data.data ?? {})) {
        this.emit(name, value)
        followPhone(name, (value ?? {}) as Partial<EmulatorPhoneInfo>)
      }
    })
  }

  emitToParent(event: string, value?: unknown): void {
    post({ type: 'EMULATOR', data: { [event]: value } })
  }
}

/** Tells the page around the preview what the user does with the emulated phone. */
export const postToEmulator = (data: object): void => post({ type: 'TO_EMULATOR', data })

/** Unlike the log and the watched data, this goes to hosts of any origin. */
const post = (message: object): void => getHostWindow().postMessage(message, '*')

function followPhone(event: string, info: Partial<EmulatorPhoneInfo>): void {
  if (!PHONE_EVENTS.includes(event)) return
  getStore().dispatch(setEmulatorPhoneInfo({ ...info }))
  if (event === 'onReceivePhoneCall') {
    void emitWidgetEventType('PHONE_DIALER_WIDGET', event)
  } else if (event === 'onPhoneCallEnd') {
    const isIncoming = info.callType === 'incomingCall'
    const state = isIncoming
      ? PhoneCallEndState.INCOMING_CALL_REFUSE_END
      : PhoneCallEndState.DIAL_OUT_CALL_END
    void emitWidgetEventType('PHONE_DIALER_WIDGET', event, state)
  } else if (event === 'onReceiveSms') {
    const { receiveSmsContent, receiveSmsNumber } = info
    void emitWidgetEventType('SMS_SERVICE_WIDGET', event, receiveSmsContent, receiveSmsNumber)
  }
}

const PHONE_EVENTS = ['onPhoneCallConnect', 'onReceivePhoneCall', 'onPhoneCallEnd', 'onReceiveSms']
