import type { ScreenRecord, WidgetRecord } from '#work/records.ts'

import type { EmulatorPhoneInfo } from './store.ts'

export const setNavigator = (navigator: string) => action('SET_NAVIGATOR', { navigator })

export const setSwitchScreenParam = (param: unknown) => action('SET_SWITCH_SCREEN_PARAM', { param })

/** The changes are the fields that were set, also those that had that value already. */
export const setWidget = (id: string, widget: WidgetRecord, changes: Partial<WidgetRecord>) =>
  action('SET_WIDGET', { id, widget, changes })

const unsetWidget = (id: string) => action('UNSET_WIDGET', { id })

export const updateScreen = (id: string, key: keyof ScreenRecord, value: unknown) =>
  action('UPDATE_SCREEN', { id, key, value })

/** 1 is the front camera, 0 the back one. */
export const setCameraDirection = (cameraDirection: number) =>
  action('SET_CAMERA_DIRECTION', { cameraDirection })

export const setEmulatorPhoneInfo = (fields: Partial<EmulatorPhoneInfo>) =>
  action('SET_EMULATOR_PHONE_INFO', fields)

export const setCloudDocFieldValue = (
  documentId: string,
  key: string,
  value: unknown,
  fieldType: string,
) => action('ASYNC_SET_CLOUD_DOC_FIELD_VALUE', { documentId, key, value, fieldType })

export const deleteCloudDocFieldValue = (documentId: string, key: string, id: string) =>
  action('ASYNC_DELETE_CLOUD_DOC_FIELD_VALUE', { documentId, key, id })

export const clearCloudDocAllFieldValue = (documentId: string) =>
  action('ASYNC_CLEAR_CLOUD_DOC_ALL_FIELD_VALUE', { documentId })

export const getCloudDocFieldValue = (documentId: string, key: string, isConsole: boolean) =>
  action('ASYNC_GET_CLOUD_DOC_FIELD_VALUE', { documentId, key, isConsole })

export const getCloudDocAllFieldValue = (documentId: string) =>
  action('ASYNC_GET_CLOUD_DOC_ALL_FIELD_VALUE', { documentId })

export type PlayerAction = ReturnType<
  | typeof setNavigator
  | typeof setSwitchScreenParam
  | typeof setWidget
  | typeof unsetWidget
  | typeof updateScreen
  | typeof setCameraDirection
  | typeof setEmulatorPhoneInfo
  | typeof setCloudDocFieldValue
  | typeof deleteCloudDocFieldValue
  | typeof clearCloudDocAllFieldValue
  | typeof getCloudDocFieldValue
  | typeof getCloudDocAllFieldValue
>

function action<Type extends string, Payload>(type: Type, payload: Payload) {
  return { type, payload }
}
