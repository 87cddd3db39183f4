import { isNativeShell } from '#base/platform.ts'
import { shellPlugin } from '#player/core/shellPlugins.ts'

import { showPermissionNotice } from '../../plugins/permissionNotice.ts'

type CallListener = (state: string) => void

const callListeners: CallListener[] = []

/** The phone itself: the shell's telephone, or what the browser makes of a "tel:" link. */
export const phoneDialerPlugin = {
  callNumber(phoneNumber: string, failed: () => void): void {
    if (!isNativeShell()) return openPhoneLink(phoneNumber)
    const tellFailure = () => {
      failed()
      showPermissionNotice('CALL_PHONE', '应用需要开启电话权限')
    }
    shellPlugin('cordova.plugins.phonedialer').call(
      phoneNumber,
      () => {},
      tellFailure,
      false,
      false,
    )
  },

  dialNumber(phoneNumber: string): void {
    if (!isNativeShell()) return openPhoneLink(phoneNumber)
    const failed = (failure: unknown) => console.error(failure)
    shellPlugin('cordova.plugins.phonedialer').dial(phoneNumber, () => {}, failed, false)
  },

  onCall(listener: CallListener): void {
    if (!isNativeShell()) return
    if (callListeners.push(listener) > 1) return
    try {
      // The plugin knows one listener only.
      shellPlugin('PhoneCallTrap').onCall(({ state }) => {
        for (const one of callListeners) one(state)
      })
    } catch (failure) {
      // The work starts all the same, and hears of no calls.
      console.error('onCall error', failure)
    }
  },
}

const openPhoneLink = (phoneNumber: string) => void (location.href = `tel:${phoneNumber}`)
