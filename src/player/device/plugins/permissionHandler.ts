import { shellPlugin } from '#player/core/shellPlugins.ts'

declare global {
  interface Window {
    /** Only the shell has one: browsers ask by themselves. */
    permissionHandler?: PermissionHandler
  }
}

/** Asks the user for what the program wants to use. */
export class PermissionHandler {
  readonly #constants: Map<string, string>

  constructor() {
    const { RECORD_AUDIO, CAMERA } = shellPlugin('cordova.plugins.permissions')
    this.#constants = new Map(Object.entries({ RECORD_AUDIO, CAMERA }))
  }

  async handleRequest(name: string): Promise<boolean> {
    const permission = this.#constants.get(name)
    if (!permission) throw new Error(`Unknown permission: ${name}`)
    return new Promise((resolve) => {
      shellPlugin('cordova.plugins.permissions').requestPermission(
        permission,
        // The plugin reports a refusal as a success.
        (answer) => resolve(answer?.hasPermission !== false),
        () => resolve(false),
      )
    })
  }
}
