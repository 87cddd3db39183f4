import type { PickedContact } from '#player/core/shellPlugins.ts'

import { install, later } from './install.ts'
import { isRefused } from './permissions.ts'

let picked: PickedContact = {
  displayName: '小雨',
  phoneNumbers: [{ value: '10086' }, { value: '10010' }],
  photos: null,
}

install('navigator.contacts', {
  pickContact(answer, failed) {
    if (isRefused('READ_CONTACTS')) later(failed, 20)
    else later(answer, picked)
  },
})

/** Whom the user picks from now on. */
export const willPick = (contact: PickedContact) => {
  picked = contact
}
