import type { PermissionName, PermissionsPlugin } from '#player/core/shellPlugins.ts'

import { install, later } from './install.ts'

const refused = new Set<string>()

const answer: PermissionsPlugin['requestPermission'] = (permission, answered) =>
  later(answered, { hasPermission: !refused.has(permission) })

install('cordova.plugins.permissions', {
  CALL_PHONE: 'android.permission.CALL_PHONE',
  CAMERA: 'android.permission.CAMERA',
  READ_CONTACTS: 'android.permission.READ_CONTACTS',
  RECORD_AUDIO: 'android.permission.RECORD_AUDIO',
  SEND_SMS: 'android.permission.SEND_SMS',
  requestPermission: answer,
  checkPermission: answer,
})

/** The user grants everything until told otherwise. */
export const refuse = (permission: PermissionName) =>
  refused.add(`android.permission.${permission}`)
export const grant = (permission: PermissionName) =>
  refused.delete(`android.permission.${permission}`)

export const isRefused = (permission: PermissionName) =>
  refused.has(`android.permission.${permission}`)
