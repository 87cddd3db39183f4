/*
 * Builds the record of a new, empty screen with an id of its own; every call makes fresh lists, so
 * two screens never share one by accident.
 */
import { generateId } from '#base/ids.ts'

import type { ProjectScreen } from './records.ts'

export const createScreenRecord = (title: string): ProjectScreen => ({
  id: generateId('SCREEN'),
  title,
  type: 'SCREEN',
  position: { x: 0, y: 0 },
  backgroundColor: '#ffffffff',
  backgroundImage: '',
  backgroundImageResizeMode: 'cover',
  size: { width: 360, height: 640 },
  widgetIds: [],
  invisibleWidgetIds: [],
  blocksXML: '',
  snapshot: '',
  primitiveVariables: [],
  arrayVariables: [],
  objectVariables: [],
  broadcasts: ['Hi'],
})
