// For whom the running work asks the cloud services, and from which device.

export interface CloudHeaderContext {
  /** The work's access token; empty when it has none. */
  authorization: string
  device?: {
    groupId?: string
    platform?: string
    origin?: string
  }
}

let context: CloudHeaderContext | undefined

export function setCloudAuthContext(next: CloudHeaderContext): void {
  context = next
}

/** Headers of every request to the cloud services; the room socket carries them in its address. */
export function cloudAuthHeaders(): Record<string, string> {
  const { authorization, device } = context ?? {}
  return {
    ...(authorization && { 'x-velamin-authorization': authorization }),
    ...(device && {
      'X-Zentari-Mobile-Requested': JSON.stringify({
        group_id: device.groupId,
        platform: device.platform,
        origin: device.origin,
      }),
    }),
  }
}
