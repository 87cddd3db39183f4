import type { ComponentRecord } from '#work/componentRecords.ts'
import { registerWidgetPackage } from '#work/widgetPackages.ts'

import { devicePackages } from './devicePackages.ts'
import { screenWidgets } from './packagedWidgets.ts'

let components: ComponentRecord[] | undefined

/** For the editor, which offers all widgets that describe themselves by a package. */
export const registerWidgetPackages = (): ComponentRecord[] =>
  (components ??= [...Object.values(devicePackages), ...screenWidgets.map(([each]) => each)].map(
    (each) => registerWidgetPackage(each),
  ))
