// What the phone can do besides showing a screen. Loaded for works that have such widgets.
import { contactPickerPackage } from './device/widgets/contactPicker/contactPickerPackage.ts'
import { ContactPickerWidget } from './device/widgets/contactPicker/contactPickerWidget.ts'
import { dialogPackage } from './device/widgets/dialog/dialogPackage.ts'
import { DialogWidget } from './device/widgets/dialog/dialogWidget.ts'
import { pedometerPackage } from './device/widgets/pedometer/pedometerPackage.ts'
import { PedometerWidget } from './device/widgets/pedometer/pedometerWidget.ts'
import { phoneDialerPackage } from './device/widgets/phoneDialer/phoneDialerPackage.ts'
import { PhoneDialerWidget } from './device/widgets/phoneDialer/phoneDialerWidget.ts'
import { qrCodePackage } from './device/widgets/qrCode/qrCodePackage.ts'
import { QrCodeWidget } from './device/widgets/qrCode/qrCodeWidget.ts'
import { qrScannerPackage } from './device/widgets/qrScanner/qrScannerPackage.ts'
import { QrScannerWidget } from './device/widgets/qrScanner/qrScannerWidget.ts'
import { smsServicePackage } from './device/widgets/smsService/smsServicePackage.ts'
import { SmsServiceWidget } from './device/widgets/smsService/smsServiceWidget.ts'
import type { PackagedWidget } from './packagedWidgets.ts'

export const deviceWidgets: PackagedWidget[] = [
  [phoneDialerPackage, PhoneDialerWidget],
  [contactPickerPackage, ContactPickerWidget],
  [smsServicePackage, SmsServiceWidget],
  [dialogPackage, DialogWidget],
  [qrCodePackage, QrCodeWidget],
  [pedometerPackage, PedometerWidget],
  [qrScannerPackage, QrScannerWidget],
]
