// What the phone can do besides showing a screen. Loaded for works that have such widgets.
import { ContactPickerWidget } from './device/widgets/contactPicker/contactPickerWidget.ts'
import { DialogWidget } from './device/widgets/dialog/dialogWidget.ts'
import { PedometerWidget } from './device/widgets/pedometer/pedometerWidget.ts'
import { PhoneDialerWidget } from './device/widgets/phoneDialer/phoneDialerWidget.ts'
import { QrCodeWidget } from './device/widgets/qrCode/qrCodeWidget.ts'
import { QrScannerWidget } from './device/widgets/qrScanner/qrScannerWidget.ts'
import { SmsServiceWidget } from './device/widgets/smsService/smsServiceWidget.ts'
import { devicePackages } from './devicePackages.ts'
import type { PackagedWidget } from './packagedWidgets.ts'
import type { WidgetInstanceClass } from './runtime/widgetInstances.ts'

/**
 * The key type comes from `devicePackages`, so a package added there without a class here fails to
 * compile.
 */
const classes: Record<keyof typeof devicePackages, WidgetInstanceClass> = {
  phoneDialer: PhoneDialerWidget,
  contactPicker: ContactPickerWidget,
  smsService: SmsServiceWidget,
  dialog: DialogWidget,
  qrCode: QrCodeWidget,
  pedometer: PedometerWidget,
  qrScanner: QrScannerWidget,
}

/**
 * Joins package and class by their common name: `qrCode` pairs `qrCodePackage` with
 * `QrCodeWidget`, which `findPackagedClass` later finds by the type 'QRCODE_WIDGET'. That type
 * must also be listed in `lazyParts`, or a work with only this widget would not load the pairs.
 * The cast is needed because `Object.entries` types its keys as plain strings.
 */
export const deviceWidgets = Object.entries(devicePackages).map(
  ([name, widgetPackage]): PackagedWidget => [widgetPackage, classes[name as keyof typeof classes]],
)
