// Our own widget types that describe themselves by a package, as extension widgets do. Programs
// reach their properties and methods through the same general operations.
import type { ComponentRecord } from '#work/componentRecords.ts'
import { registerWidgetPackage, type WidgetPackage } from '#work/widgetPackages.ts'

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
import type { WidgetInstanceClass } from './runtime/widgetInstances.ts'
import { CanvasWidget, canvasPackage } from './widgets/canvas/canvasPackage.ts'
import { ImageWidget, imagePackage } from './widgets/image/imagePackage.ts'
import { InputWidget, inputPackage } from './widgets/input/inputPackage.ts'
import { NewButtonWidget, newButtonPackage } from './widgets/newButton/newButtonPackage.ts'

/** In the order in which they are registered. */
const deviceWidgets: [WidgetPackage, WidgetInstanceClass][] = [
  [phoneDialerPackage, PhoneDialerWidget],
  [contactPickerPackage, ContactPickerWidget],
  [smsServicePackage, SmsServiceWidget],
  [dialogPackage, DialogWidget],
  [qrCodePackage, QrCodeWidget],
  [pedometerPackage, PedometerWidget],
  [qrScannerPackage, QrScannerWidget],
  [newButtonPackage, NewButtonWidget],
  [imagePackage, ImageWidget],
  [inputPackage, InputWidget],
  [canvasPackage, CanvasWidget],
]

export const deviceWidgetPackages = deviceWidgets.map(([widgetPackage]) => widgetPackage)

export const deviceWidgetClassTable = new Map(
  deviceWidgets.map(([{ types }, Class]) => [types.type, Class]),
)

let components: ComponentRecord[] | undefined

/** Before a work arrives. The editor offers what it gives. */
export const registerDeviceWidgetPackages = (): ComponentRecord[] =>
  (components ??= deviceWidgetPackages.map((each) => registerWidgetPackage(each)))
