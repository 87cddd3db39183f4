import { getDeviceId } from '#base/deviceId.ts'
import { getPlatform } from '#base/platform.ts'
import type { PackagedWork } from '#work/records.ts'

import { openEmulatorSensors } from './device/emulator/emulatorSensors.ts'
import { initializeDeviceFiles } from './runtime/deviceFiles.ts'
import { initializeCloudDBWidget } from './runtime/operations/cloudDatabase.ts'
import { initializeCloudTableDataMap } from './runtime/operations/cloudTableRows.ts'
import { initializeFontFamily } from './runtime/operations/fonts.ts'
import { initializeHttpClient } from './runtime/operations/httpClient.ts'
import { initializeLocalStorage } from './runtime/operations/localDocuments.ts'
import { initializeRoom } from './runtime/operations/rooms.ts'
import { initializeGridMap } from './runtime/operations/tableData.ts'

/**
 * What has to stand before the program runs, in this order, once the store holds the work.
 * Each is awaited.
 */
export const initialisers: ((work: PackagedWork, token: string) => void | Promise<void>)[] = [
  ({ shouldOpenEmulator }) => {
    if (shouldOpenEmulator) openEmulatorSensors()
  },
  ({ id = '' }, authorization) => {
    const device = {
      // Read at the first request: a phone takes its time to open its storage.
      get groupId() {
        return getDeviceId()
      },
      platform: getPlatform(),
      origin: 'velamin',
    }
    initializeRoom({ workId: id, context: { authorization, device } })
  },
  ({ fontFileMap }) => initializeFontFamily(fontFileMap),
  ({ id = '', widgetMap }) => initializeLocalStorage(id, widgetMap),
  ({ id = '' }) => initializeDeviceFiles(id),
  ({ widgetMap }) => initializeHttpClient(widgetMap),
  ({ widgetMap }) => initializeCloudDBWidget(widgetMap),
  ({ widgetMap }) => void initializeCloudTableDataMap(widgetMap),
  ({ widgetMap }) => initializeGridMap(widgetMap),
]
