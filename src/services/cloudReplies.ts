import { isPlainObject } from '#base/values.ts'

/** The body of every reply of the cloud services. */
export interface CloudResponse<Data = unknown> {
  /** 200 when the service did as asked. */
  code: number
  msg: string
  data?: Data
  /** Dictionaries tell a change by it. */
  success?: boolean
}

export const cloudAddress = ({ serverHost }: { serverHost: string }, path: string): string =>
  `${serverHost}/velamin${path}`

/** What is no reply of ours, such as the page of a hotel's network, is one without code and text. */
export const readReply = <Data>({ data }: { data: unknown }) =>
  (isPlainObject(data) ? data : {}) as unknown as CloudResponse<Data>

/** Stands for the text of a failure that the service doesn't explain. */
export const UNEXPLAINED = '服务器错误'

interface CloudFailure {
  msg?: string
  /** The service's number, or a text of our own. */
  code?: number | string
}

/** Carries the service's text and code as JSON in its message. */
export const codedError = ({ msg, code }: CloudFailure): Error =>
  new Error(JSON.stringify({ msg, code }))

/** The data of a reply that did as asked; else a coded error with the service's own text. */
export function dataOf<Data>(reply: CloudResponse<Data>): Data | undefined {
  if (reply.code !== 200) throw codedError(reply)
  return reply.data
}

/** Text and code of a refusal; undefined when no service had a say in the failure. */
export function readCloudFailure(failure: unknown): CloudFailure | undefined {
  const { response, message } = failure as {
    response?: { status: number; data: unknown }
    message?: string
  }
  if (response?.status === 403 && isPlainObject(response.data)) return response.data
  if (response) return { msg: UNEXPLAINED, code: 'E0' }
  try {
    const told: unknown = JSON.parse(message ?? '')
    return isPlainObject(told) ? told : undefined
  } catch {
    return undefined
  }
}
