/*
 * Sends text messages, opens the composer and passes on incoming messages as events. On the web
 * platform it imitates sending and shows the composer through the store; elsewhere it hands over
 * to `smsPlugin`.
 */
import { isWebPlatform } from '#base/platform.ts'
import { toText } from '#base/values.ts'
import { getStore } from '#player/core/store.ts'
import { setEmulatorPhoneInfo } from '#player/core/storeActions.ts'
import { InvisibleWidget, type WidgetInstanceProps } from '#player/runtime/widgetInstances.ts'

import { smsPlugin } from './smsPlugin.ts'

export class SmsServiceWidget extends InvisibleWidget {
  phoneNumber: unknown
  smsContent: unknown

  constructor(props: WidgetInstanceProps) {
    super(props)
    this.phoneNumber = props.phoneNumber
    this.smsContent = props.smsContent
    smsPlugin.startWatchReceiveSms()
    // Each instance adds its own listener, so one incoming message raises `onReceiveSms` in all of
    // them.
    smsPlugin.onCall((content, phoneNumber) => this.emit('onReceiveSms', content, phoneNumber))
  }

  sendSms(): void {
    if (!this.phoneNumber) return this.widgetWarn('smsNumberNotEmpty')
    if (!this.smsContent) return this.widgetWarn('smsContentNotEmpty')
    // Converted once, so the later event reports what was sent even if the program has changed the
    // properties meanwhile.
    const phoneNumber = toText(this.phoneNumber)
    const content = toText(this.smsContent)
    // Nothing is sent here: success is emitted at once.
    if (isWebPlatform()) {
      this.emit('onSendSmsSuccess', content, phoneNumber)
      this.widgetLog('sendSmsLog', { phoneNumber })
      return
    }
    smsPlugin.sendMessage(
      phoneNumber,
      content,
      () => this.emit('onSendSmsSuccess', content, phoneNumber),
      () => this.emit('onSendSmsFailed', content, phoneNumber),
    )
  }

  /**
   * Unlike `sendSms`, it accepts missing values and passes them on as empty text.
   */
  openSms(): void {
    const phoneNumber = toText(this.phoneNumber ?? '')
    const content = toText(this.smsContent ?? '')
    if (!isWebPlatform()) return smsPlugin.openMessage(phoneNumber, content)
    getStore().dispatch(
      setEmulatorPhoneInfo({
        smsWidgetId: this.__widgetId,
        sendSmsPageVisible: true,
        sendSmsNumber: phoneNumber,
        sendSmsContent: content,
      }),
    )
  }
}
