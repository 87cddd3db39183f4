import { httpClient } from '#base/httpClient.ts'
import { environmentConfig } from '#base/settings.ts'

import { cloudAuthHeaders } from './cloudHeaders.ts'
import { cloudAddress, readReply, type CloudResponse } from './cloudReplies.ts'
import { signRequest, type RequestSignature } from './requestSigning.ts'

export interface SignedRequest {
  method?: 'get' | 'post' | 'put' | 'delete'
  /** From the cloud services' address on. */
  path: string
  params?: Record<string, unknown>
  data?: unknown
  /** The text that the signature is made for, or a signature that has been made. */
  signed: string | RequestSignature
  /** Which data the service uses: 0 are those for trying an app in the editor. */
  env?: 0 | 1
}

/** Gives the reply whatever its code; fails when there is none, or one with an error status. */
export async function sendSignedRequest<Data>(
  { path, signed, env, ...request }: SignedRequest,
  { client = httpClient, config = environmentConfig as { serverHost: string } } = {},
): Promise<CloudResponse<Data>> {
  const { sign, timestamp } = typeof signed === 'string' ? await signRequest(signed) : signed
  const headers = {
    ...(env !== undefined && { env: String(env) }),
    sign,
    timestamp: String(timestamp),
    ...cloudAuthHeaders(),
  }
  return readReply(await client.request({ ...request, url: cloudAddress(config, path), headers }))
}
