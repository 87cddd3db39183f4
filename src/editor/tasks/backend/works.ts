// The works that the service keeps. Their files lie elsewhere: it knows the addresses.
import { describeRequestFailure, httpClient } from '#base/httpClient.ts'
import type { ProjectSourceTag } from '#editor/store/enumerations.ts'
import { type CloudResponse, readReply } from '#services/cloudReplies.ts'
import { SaveKind } from '#work/widgetTypes.ts'

import { downloadFile, fetchReply, refusal, serviceAddress } from './requests.ts'

/** The messages of the errors with which saving fails. */
export const ProjectSaveError = {
  USER_NOT_LOGIN: 'USER_NOT_LOGIN',
  SAVE_PROJECT_ERROR: 'SAVE_PROJECT_ERROR',
  UPDATE_PROJECT_ERROR: 'UPDATE_PROJECT_ERROR',
  CLOUD_SPACE_DATA_ERROR: 'CLOUD_SPACE_DATA_ERROR',
  OTHER_VERSION: 'OTHER_VERSION',
  SHARED_WORK: 'SHARED_WORK',
} as const

export interface SavedWork {
  name: string
  /** Where the saved project is. */
  kzbUrl: string
  coverUrl: string
  saveType?: SaveKind
}

/** Gives the id of the new work. */
export async function saveProject(
  work: SavedWork & { sourceTag: ProjectSourceTag },
): Promise<string> {
  try {
    const body = { ...describeWork(work), work_source_label: work.sourceTag }
    const reply = await httpClient.post(serviceAddress('/web/work'), body)
    const { data } = readReply<{ work_id: number | string } | null>(reply)
    if (!data?.work_id) throw new Error(ProjectSaveError.SAVE_PROJECT_ERROR)
    return String(data.work_id)
  } catch (failure) {
    console.error('saveProject error', describeRequestFailure(failure))
    throw toSaveFailure(failure)
  }
}

const OTHER_VERSION_STORED = 40900100

interface WorkUpdate extends SavedWork {
  id: string
  /** A service that knows this field saves nothing when it has another file by now. */
  replacedUrl?: string | undefined
}

export async function updateProject({ id, replacedUrl, ...work }: WorkUpdate): Promise<void> {
  try {
    const body = { id, ...describeWork(work), replaced_kzb_url: replacedUrl }
    const { code, data } = readReply(await httpClient.put(serviceAddress('/web/work'), body))
    if (code === OTHER_VERSION_STORED) throw new Error(ProjectSaveError.OTHER_VERSION)
    if (!data) throw new Error(ProjectSaveError.UPDATE_PROJECT_ERROR)
  } catch (failure) {
    throw toSaveFailure(failure)
  }
}

const describeWork = ({ name, kzbUrl, coverUrl, saveType = SaveKind.ByUser }: SavedWork) => ({
  name,
  preview_url: coverUrl,
  kzb_url: kzbUrl,
  archive_version: '0.1.0',
  save_type: saveType,
})

export const toSaveFailure = (failure: unknown): unknown =>
  (failure as { response?: { status: number } }).response?.status === 401
    ? new Error(ProjectSaveError.USER_NOT_LOGIN)
    : failure

/** With this token the running work reaches its data in the cloud. */
export async function getWorkToken(workId: string): Promise<string | null> {
  const path = `/web/token?work_id=${encodeURIComponent(workId)}`
  return (await fetchReply<string | null>(path)).data ?? null
}

interface LoadedWork {
  name: string
  /** The saved project. */
  kzb_url: string
  /** The packaged work as it was published last. */
  kzbc_url: string
  /** Whether several people edit it. */
  is_shared?: boolean
}

/** The code of the reply tells why a work can't be opened. */
export async function loadWork(
  workId: string,
  channel = 1,
): Promise<CloudResponse<LoadedWork | null>> {
  const address = serviceAddress(`/web/work/${encodeURIComponent(workId)}/load`)
  return readReply(await httpClient.get(address, { params: { channel } }))
}

/** An earlier version of a work, as it was saved. */
export async function getWorkArchive(
  archiveId: string,
): Promise<{ content: unknown; kzbUrl: string }> {
  const address = serviceAddress(`/web/work/archive/${encodeURIComponent(archiveId)}`)
  const reply = readReply<{ kzb_url: string } | null>(await httpClient.get(address))
  if (!reply.data) throw refusal(reply)
  const kzbUrl = reply.data.kzb_url
  return { content: await loadProjectFile(kzbUrl), kzbUrl }
}

/** The saved project that lies there. */
export const loadProjectFile = (address: string): Promise<unknown> => downloadFile(address, 'json')
