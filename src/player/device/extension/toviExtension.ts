import { onWidgetEvent } from '#player/core/eventBus.ts'
import { callMethod, getProperty, setProperty } from '#player/runtime/widgetProperties.ts'

import { findModule } from './extensionModules.ts'
import {
  clearExternalModules,
  findExternalModule,
  getExternalModules,
  isExternalModule,
  modules,
  requireExternalModule,
} from './externalModules.ts'

/** What programs and the code of extension widgets call for widgets that authors wrote. */
export const ToviExtension = {
  callMethod,
  getProperty,
  setProperty,
  onWidgetEvent,
  require: (name: string): unknown =>
    isExternalModule(name) ? findExternalModule(name) : (findModule(name) ?? {}),
  requireExternalModule,
  getExternalModules,
  clearExternalModules,
  modules,
}
