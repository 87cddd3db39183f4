import { isNativeShell, isWebPlatform } from '#base/platform.ts'
import { toText } from '#base/values.ts'
import { getStore } from '#player/core/store.ts'
import { setEmulatorPhoneInfo } from '#player/core/storeActions.ts'
import { InvisibleWidget, type WidgetInstanceProps } from '#player/runtime/widgetInstances.ts'

import { postToEmulator } from '../../emulator/emulatorBridge.ts'
import { PhoneCallEndState } from './phoneCallEndState.ts'
import { phoneDialerPlugin } from './phoneDialerPlugin.ts'

/** Shared by all dialers: the phone makes one call at a time. */
const line = {
  /** The dialer that placed the latest call or opened the dial page. */
  widgetId: '',
  /** From the call's start until the phone is idle again: further calls are ignored. */
  isDialling: false,
}

function freeLine(): void {
  line.isDialling = false
}

export class PhoneDialerWidget extends InvisibleWidget {
  phoneNumber: unknown
  #callState = ''
  #isIncoming = false

  constructor(props: WidgetInstanceProps) {
    super(props)
    this.phoneNumber = props.phoneNumber
    phoneDialerPlugin.onCall((state) => this.#followCall(state))
  }

  callNumber(): void {
    if (!this.phoneNumber) return this.widgetWarn('phoneNumberNotEmpty')
    const phoneNumber = toText(this.phoneNumber)
    if (isWebPlatform()) return this.#callInEmulator(phoneNumber)
    if (isNativeShell()) {
      if (line.isDialling) return
      line.isDialling = true
      // Without the permission for it the phone reports no states: by then the user is back from the call.
      document.addEventListener('resume', freeLine, { once: true })
    }
    line.widgetId = this.__widgetId
    phoneDialerPlugin.callNumber(phoneNumber, freeLine)
  }

  dialNumber(): void {
    const phoneNumber = toText(this.phoneNumber ?? '')
    if (!isWebPlatform()) {
      line.widgetId = this.__widgetId
      return phoneDialerPlugin.dialNumber(phoneNumber)
    }
    const store = getStore()
    if (store.getState().emulatorPhoneInfo.dialPageVisible) this.widgetWarn('dialNumberRepeat')
    store.dispatch(
      setEmulatorPhoneInfo({
        phoneDialWidgetId: this.__widgetId,
        dialPageVisible: true,
        phoneNumber,
      }),
    )
  }

  #callInEmulator(phoneNumber: string): void {
    const store = getStore()
    if (store.getState().emulatorPhoneInfo.callingPageVisible)
      return this.widgetWarn('callNumberRepeat')
    const call = { callType: 'dialOutCall', callStatus: 'RINGING' } as const
    store.dispatch(
      setEmulatorPhoneInfo({
        ...call,
        phoneDialWidgetId: this.__widgetId,
        callingPageVisible: true,
        phoneNumber,
      }),
    )
    this.emit('onPhoneCallStart')
    postToEmulator({ phoneCallInfo: { ...call, dialOutPhoneNumber: phoneNumber } })
  }

  #followCall(state: string): void {
    document.removeEventListener('resume', freeLine)
    const before = this.#callState
    this.#callState = state
    if (state === 'RINGING') {
      this.emit('onReceivePhoneCall')
    } else if (state === 'OFFHOOK') {
      const isAnswered = before === 'RINGING'
      const isOwnCall = !isAnswered && line.widgetId === this.__widgetId
      // A phone that tells "OFFHOOK" twice still has the same call.
      if (isOwnCall || before !== 'OFFHOOK') this.#isIncoming = isAnswered
      if (isAnswered) this.emit('onConnectReceivePhoneCall')
      if (isOwnCall) this.emit('onPhoneCallStart')
    } else if (state === 'IDLE') {
      // First, so that a handler of the end can call again.
      freeLine()
      if (before === 'RINGING') {
        this.emit('onPhoneCallEnd', PhoneCallEndState.INCOMING_CALL_REFUSE_END)
      } else if (before === 'OFFHOOK') {
        const { INCOMING_CALL_CONNECT_END, DIAL_OUT_CALL_END } = PhoneCallEndState
        this.emit(
          'onPhoneCallEnd',
          this.#isIncoming ? INCOMING_CALL_CONNECT_END : DIAL_OUT_CALL_END,
        )
      }
    }
  }
}
