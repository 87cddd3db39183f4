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
