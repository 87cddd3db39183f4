// Widgets for the phone's features, as the editor offers them. The code that runs them is in deviceWidgets.ts.
import { contactPickerPackage } from './device/widgets/contactPicker/contactPickerPackage.ts'
import { dialogPackage } from './device/widgets/dialog/dialogPackage.ts'
import { pedometerPackage } from './device/widgets/pedometer/pedometerPackage.ts'
import { phoneDialerPackage } from './device/widgets/phoneDialer/phoneDialerPackage.ts'
import { qrCodePackage } from './device/widgets/qrCode/qrCodePackage.ts'
import { qrScannerPackage } from './device/widgets/qrScanner/qrScannerPackage.ts'
import { smsServicePackage } from './device/widgets/smsService/smsServicePackage.ts'

export const devicePackages = {
  phoneDialer: phoneDialerPackage,
  contactPicker: contactPickerPackage,
  smsService: smsServicePackage,
  dialog: dialogPackage,
  qrCode: qrCodePackage,
  pedometer: pedometerPackage,
  qrScanner: qrScannerPackage,
}
