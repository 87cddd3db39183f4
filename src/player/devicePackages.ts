// What the editor offers of the phone's features. How they work stays with the player: deviceWidgets.ts.
import type { ComponentRecord } from '#work/componentRecords.ts'
import { registerWidgetPackage } from '#work/widgetPackages.ts'

import { contactPickerPackage } from './device/widgets/contactPicker/contactPickerPackage.ts'
import { dialogPackage } from './device/widgets/dialog/dialogPackage.ts'
import { pedometerPackage } from './device/widgets/pedometer/pedometerPackage.ts'
import { phoneDialerPackage } from './device/widgets/phoneDialer/phoneDialerPackage.ts'
import { qrCodePackage } from './device/widgets/qrCode/qrCodePackage.ts'
import { qrScannerPackage } from './device/widgets/qrScanner/qrScannerPackage.ts'
import { smsServicePackage } from './device/widgets/smsService/smsServicePackage.ts'
import { screenWidgets } from './packagedWidgets.ts'

export const devicePackages = {
  phoneDialer: phoneDialerPackage,
  contactPicker: contactPickerPackage,
  smsService: smsServicePackage,
  dialog: dialogPackage,
  qrCode: qrCodePackage,
  pedometer: pedometerPackage,
  qrScanner: qrScannerPackage,
}

let components: ComponentRecord[] | undefined

/** For the editor, which offers them all. */
export const registerDeviceWidgetPackages = (): ComponentRecord[] =>
  (components ??= [...Object.values(devicePackages), ...screenWidgets.map(([each]) => each)].map(
    (each) => registerWidgetPackage(each),
  ))
