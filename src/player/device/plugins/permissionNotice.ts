import { findShellPlugin, shellPlugin, type PermissionName } from '#player/core/shellPlugins.ts'

/** After a plugin has failed: tells the user when that was for want of a permission. */
export function showPermissionNotice(permission: PermissionName, text: string): void {
  console.error(text)
  const permissions = shellPlugin('cordova.plugins.permissions')
  permissions.checkPermission(
    permissions[permission],
    ({ hasPermission }) => {
      if (!hasPermission) findShellPlugin('plugins.toast')?.showLongCenter(text)
    },
    (failure) => console.error('checkPermission error', failure),
  )
}
