// Stands in for the phone's shell: a script that runs before those of the page. Each plugin of the
// shell is a file beside this one. It installs its object where the player looks for it, and exports
// what the phone's user or the phone itself does: a test or the console calls toviShell.pause().
import { settings } from '#base/settings.ts'

import * as battery from './battery.ts'
import * as brightness from './brightness.ts'
import * as camera from './camera.ts'
import * as contacts from './contacts.ts'
import './files.ts'
import * as lifecycle from './lifecycle.ts'
import * as messages from './messages.ts'
import * as motion from './motion.ts'
import * as permissions from './permissions.ts'
import './requests.ts'
import * as scanner from './scanner.ts'
import * as steps from './steps.ts'
import * as telephone from './telephone.ts'
import * as toast from './toast.ts'
import * as vibration from './vibration.ts'

export const shell = {
  ...battery,
  ...brightness,
  ...camera,
  ...contacts,
  ...lifecycle,
  ...messages,
  ...motion,
  ...permissions,
  ...scanner,
  ...steps,
  ...telephone,
  ...toast,
  ...vibration,
}

declare global {
  interface Window {
    toviShell: typeof shell
  }
}

window.toviShell = shell

// By this the player knows that it runs in the app.
Object.defineProperty(navigator, 'userAgent', {
  value: `Mozilla/5.0 (Linux; Android 13; Phone) ${settings.shellMarker}`,
})

lifecycle.reportReady()
