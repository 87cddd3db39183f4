import { generateUuid } from '#base/ids.ts'
import { settings } from '#base/settings.ts'

import { getUploadEnvironment } from './uploadEnvironment.ts'
import { xhrRequest } from './xhrRequest.ts'

interface UploadRecord {
  cdn: 'qiniu' | 'aliyun'
  bucket: string
  file_path: string
  region: string
  /** The public address, "" for a file that wasn't stored. */
  source: string
  /** 1 for a stored file, else 0. */
  status: 0 | 1
}

/** Tells the maker where files went. Nobody waits for it, and its failures don't matter. */
export function sendUploadReport(records: UploadRecord[], timeout = 20_000): void {
  const event = {
    e: 'cdn_upload',
    i: generateUuid(),
    t: Math.floor(Date.now() / 1000),
    d: { data: records },
  }
  const data = JSON.stringify({ data: { m: { d: 1, p: 'sysinfo' }, b: [event] }, type: 0 })
  const address = `${settings.usageReportAddress}/report/${getUploadEnvironment().pid}`
  xhrRequest(address, { method: 'post', data, timeout }).catch(() => {})
}
