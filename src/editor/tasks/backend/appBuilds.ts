// The service makes phone apps of works. Each build has a label, by which it is asked for.
import type { PackageInfo } from '#editor/store/actions/projectActions.ts'
import type { PackagedWork } from '#work/records.ts'

import { fetchReply, refusal, timeLimit, WHOLE_WORK_LIMIT_MS } from './requests.ts'

const JSON_HEADERS = { 'Content-Type': 'application/json' }

export async function startAppBuild(
  { apkName, apkIcon, apkSplash }: PackageInfo,
  work: PackagedWork,
): Promise<{ pack_label: string }> {
  const body = { name: apkName, data: work, icon: apkIcon, appSplash: apkSplash, workId: work.id }
  // The body holds the entire work, hence 120 seconds in place of the usual 20.
  const reply = await fetchReply<{ pack_label?: string } | null>(
    '/web/build',
    { method: 'POST', headers: JSON_HEADERS, body: JSON.stringify(body) },
    WHOLE_WORK_LIMIT_MS,
  )
  const label = reply.data?.pack_label
  // fetchReply doesn't throw for a refusal, so a reply without a label is turned into an error
  // here, with the service's message if it has one.
  if (!label) throw refusal(reply)
  return { ...reply.data, pack_label: label }
}

/** 0 to 100, -1 when it has failed, -2 when it was stopped. */
export async function getAppBuildProgress(packLabel: string): Promise<{ progress: number }> {
  const path = `/web/build/progress?pack_label=${packLabel}`
  const reply = await fetchReply<{ progress?: unknown } | null>(path, { cache: 'no-cache' })
  const progress = reply.data?.progress
  // Tests the type, not the truth of the value: 0 is a valid progress of a build that has just
  // begun. The negative values pass as well and are left to the caller.
  if (typeof progress !== 'number') throw refusal(reply)
  return { progress }
}

interface ApkInfo {
  pack_label: string
  apk_name: string
  apk_icon: string
  app_splash: string
}

/** Nothing for works that were never built. */
export async function getLatestApkInfo(workId: string): Promise<ApkInfo | undefined> {
  const path = `/web/apk/info/latest?work_id=${encodeURIComponent(workId)}`
  // A refusal that carries no data also ends as undefined; only a request that fails or an
  // unreadable reply rejects.
  return (await fetchReply<ApkInfo | null>(path, { cache: 'no-cache' })).data ?? undefined
}

export async function stopAppBuild(packLabel: string): Promise<boolean> {
  const path = `/web/apk/pack/stop?pack_label=${packLabel}`
  // A refusal gives false instead of an error, while a dead network still rejects.
  return Boolean((await fetchReply(path, { method: 'PUT', cache: 'no-cache' })).success)
}

export async function getApkInfo(packLabel: string): Promise<{ url: string; version: string }> {
  const path = `/web/apk/info?pack_label=${encodeURIComponent(packLabel)}`
  const reply = await fetchReply<{ apk_url: string; version: string } | null>(path, {
    cache: 'no-cache',
  })
  // Unlike getLatestApkInfo, this throws when there is no data.
  if (!reply.data) throw refusal(reply)
  return { url: reply.data.apk_url, version: reply.data.version }
}

/** Hands the work to the preview's own server. Gives the status of its answer. */
export async function compilePreview(workId: string, work: PackagedWork): Promise<number> {
  // A relative path without serviceAddress goes to the page's own origin. The answer's body isn't
  // read, so it needn't be JSON.
  const { status } = await fetch('/editor/service/compile', {
    method: 'POST',
    mode: 'same-origin',
    headers: JSON_HEADERS,
    body: JSON.stringify({ id: workId, data: work }),
    signal: timeLimit(WHOLE_WORK_LIMIT_MS),
  })
  // An error status such as 500 is returned, not thrown; callers must check it. No answer within
  // 120 seconds rejects.
  return status
}
