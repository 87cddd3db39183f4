// Our own widget types that describe themselves by a package, as extension widgets do. Programs
// reach their properties and methods through the same general operations.
import { registerWidgetType, type WidgetPackage } from '#work/widgetPackages.ts'
import { hasWidgetTypeEntry } from '#work/widgetTypeRegistry.ts'

import type { WidgetInstanceClass } from './runtime/widgetInstances.ts'
import { CanvasWidget, canvasPackage } from './widgets/canvas/canvasPackage.ts'
import { ImageWidget, imagePackage } from './widgets/image/imagePackage.ts'
import { InputWidget, inputPackage } from './widgets/input/inputPackage.ts'
import { NewButtonWidget, newButtonPackage } from './widgets/newButton/newButtonPackage.ts'

export type PackagedWidget = [WidgetPackage, WidgetInstanceClass]

export const screenWidgets: PackagedWidget[] = [
  [newButtonPackage, NewButtonWidget],
  [imagePackage, ImageWidget],
  [inputPackage, InputWidget],
  [canvasPackage, CanvasWidget],
]

const knownWidgets = [...screenWidgets]

/** For those that are loaded only when the work has such widgets. */
export function addPackagedWidgets(widgets: PackagedWidget[]): void {
  knownWidgets.push(...widgets)
}

/** The type's first widget makes it known to the program's operations. */
export function findPackagedClass(type: string): WidgetInstanceClass | undefined {
  const [widgetPackage, Class] = knownWidgets.find(([{ types }]) => types.type === type) ?? []
  if (widgetPackage && !hasWidgetTypeEntry(type)) registerWidgetType(widgetPackage)
  return Class
}
