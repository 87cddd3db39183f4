import { createHash } from 'node:crypto'

import { settings } from '../../src/base/settings.ts'
import type { Handler, ServiceRequest } from './server.ts'

/** Answers only when the request's signature covers the text that the service itself makes of it. */
export const signed =
  (textOf: (request: ServiceRequest) => string, handle: Handler): Handler =>
  (request) => {
    const { headers } = request
    const text = settings.signingKey + headers.get('timestamp') + textOf(request)
    const sign = createHash('sha256').update(text).digest('hex').toUpperCase()
    if (headers.get('sign') === sign) return handle(request)
    return Response.json({ msg: '签名错误', code: 40400100 }, { status: 403 })
  }

/** Bodies are signed as they were sent, with their keys sorted, and with keys and values of apps as texts. */
export const bodyText = ({ body }: ServiceRequest): string =>
  canonicalText(JSON.parse(body.toString()))

function canonicalText(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(canonicalText).join()}]`
  if (typeof value !== 'object' || value === null) return JSON.stringify(value)
  const members = Object.entries(value).sort(([a], [b]) => (a < b ? -1 : 1))
  return `{${members
    .map(([key, member]) => {
      const isText = key === 'value' || key === 'key'
      return `"${key}":${canonicalText(isText ? String(member) : member)}`
    })
    .join()}}`
}
