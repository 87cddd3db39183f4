import { shellPlugin } from '#player/core/shellPlugins.ts'

import { showPermissionNotice } from '../../plugins/permissionNotice.ts'

/** The phone's own list of contacts. */
export const contactsPlugin = {
  pickContact(
    picked: (name: string, phoneNumber: string, phoneNumbers: string[], picture: string) => void,
  ): void {
    shellPlugin('navigator.contacts').pickContact(
      ({ displayName, phoneNumbers, photos }) => {
        const numbers = (phoneNumbers ?? []).map(({ value }) => value)
        picked(displayName ?? '', numbers[0] ?? '', numbers, photos?.[0]?.value ?? '')
      },
      () => showPermissionNotice('READ_CONTACTS', '应用需要开启通讯录权限'),
    )
  },
}
