import { isNativeShell } from '#base/platform.ts'
import { getStore } from '#player/core/store.ts'
import { setEmulatorPhoneInfo } from '#player/core/storeActions.ts'
import { noteDeviceFile } from '#player/runtime/deviceFiles.ts'
import { InvisibleWidget, type WidgetInstanceProps } from '#player/runtime/widgetInstances.ts'

import { contactsPlugin } from './contactsPlugin.ts'

/** Keeps the contact that was chosen last. */
export class ContactPickerWidget extends InvisibleWidget {
  contactName: unknown
  phoneNumber: unknown
  phoneNumberList: unknown
  contactAvatar: unknown

  constructor(props: WidgetInstanceProps) {
    super(props)
    this.contactName = props.contactName
    this.phoneNumber = props.phoneNumber
    this.phoneNumberList = props.phoneNumberList
    this.contactAvatar = props.contactAvatar
  }

  pickContact(): void {
    if (!isNativeShell()) {
      const { __widgetId: contactWidgetId } = this
      getStore().dispatch(setEmulatorPhoneInfo({ contactWidgetId, contactPageVisible: true }))
      return
    }
    contactsPlugin.pickContact((name, phoneNumber, phoneNumberList, avatar) => {
      this.contactName = name
      this.phoneNumber = phoneNumber
      this.phoneNumberList = phoneNumberList
      this.contactAvatar = avatar
      noteDeviceFile(avatar)
      this.emit('onContactPickerSelected', name, phoneNumber, phoneNumberList)
    })
  }
}
