import { IconFont } from '#kit/IconFont.tsx'
import { emitWidgetEvent } from '#player/core/eventBus.ts'
import { setProperties } from '#player/runtime/widgetProperties.ts'

import { emulatorSampleContacts, type EmulatorContact } from './emulatorContacts.ts'
import { BackButton, EmulatorPage } from './EmulatorPage.tsx'
import { updatePhoneInfo, usePhoneInfo } from './phoneInfo.ts'

export function EmulatorContactList() {
  const { contactPageVisible, contactWidgetId } = usePhoneInfo()
  return (
    <EmulatorPage className="emulator-contacts" isShown={contactPageVisible}>
      <BackButton page="contactPageVisible" />
      <ul>
        {emulatorSampleContacts.map((contact) => (
          <li key={contact.number}>
            <button type="button" onClick={() => pick(contact, contactWidgetId)}>
              <img src={contact.avatar} alt="" />
              <strong>{contact.name}</strong>
              <span>{contact.number}</span>
              <IconFont type="icon-fold-left" />
            </button>
          </li>
        ))}
      </ul>
    </EmulatorPage>
  )
}

function pick({ name, number, avatar }: EmulatorContact, widgetId: string): void {
  updatePhoneInfo({ contactPageVisible: false })
  // First, so that the program's handler finds them.
  setProperties(widgetId, {
    contactName: name,
    phoneNumber: number,
    phoneNumberList: [number],
    contactAvatar: avatar,
  })
  void emitWidgetEvent('CONTACT_PICKER_WIDGET', 'onContactPickerSelected', widgetId, name, number)
}
