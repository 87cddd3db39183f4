import { settings } from '#base/settings.ts'
import { dispatchAndWait, dispatchEditorAction, loadWork } from '#editor/editor.ts'

import { blockSamples } from '../../samples/list.ts'
import { showFailure } from './tellUser.ts'
import { readUser } from './user.ts'

const OPENED = 200

/**
 * A saved work, one of the samples, the file that the server was started with, or a new work. The address
 * names nothing else: widgets run their code in this page. A file that somebody has chosen on the page
 * before comes first.
 */
export async function openWorkOfAddress(): Promise<void> {
  const query = new URLSearchParams(location.search)
  const workId = query.get('workId')
  const projectFile = sessionStorage.getItem('projectFile')
  sessionStorage.removeItem('projectFile')
  const sample = blockSamples.find(({ file }) => file === `${query.get('sample')}.json`)
  if (projectFile) await openProject(projectFile)
  else if (workId) await orTell(() => openSavedWork(workId))
  else if (sample) await orTell(() => openSample(sample.file))
  else if (query.has('file')) await openProject(await (await fetch('/own-project')).text())
  else await dispatchAndWait({ type: 'ASYNC_CREATE_PROJECT', payload: {} })
}

/** The text of a file from the disk. */
export const openProject = (text: string): Promise<void> =>
  orTell(() => {
    const json = JSON.parse(text.replaceAll(settings.lastingFileBase, settings.staticFileBase))
    return dispatchAndWait({
      type: 'ASYNC_CREATE_PROJECT',
      payload: { json, jsonFrom: 'LOCAL_FILE', sourceTag: 4 },
    })
  })

export async function openSavedWork(projectId: string): Promise<void> {
  const { code, data } = await loadWork(projectId)
  if (code !== OPENED || !data) throw new OpeningError(code)
  await dispatchAndWait({
    type: 'ASYNC_CREATE_PROJECT',
    payload: {
      json: await readJson(data.kzb_url),
      jsonFrom: 'MY_WORK',
      projectId,
      kzbUrl: data.kzb_url,
      isCollWork: Boolean(data.is_shared),
      isAuthor: readUser().id === 1,
    },
  })
}

const openSample = async (file: string): Promise<unknown> =>
  dispatchAndWait({
    type: 'ASYNC_CREATE_PROJECT',
    payload: { json: await readJson(`/samples/projects/${file}`), sourceTag: 2 },
  })

async function readJson(address: string): Promise<unknown> {
  const response = await fetch(address)
  if (!response.ok) throw new Error(`${response.status} from ${address}`)
  return response.json()
}

class OpeningError extends Error {
  readonly code: number
  constructor(code: number) {
    super(`the service refuses the work: ${code}`)
    this.code = code
  }
}

/** A new work takes the place of what can't be opened, and the user hears why. */
export async function orTell(open: () => Promise<unknown>): Promise<void> {
  try {
    await open()
  } catch (error) {
    console.error(error)
    const code = error instanceof OpeningError ? error.code : ''
    dispatchEditorAction({ type: 'ASYNC_GET_PROJECT_ERROR', payload: { code } })
    showFailure('这个作品打不开，先为你准备了一个新的')
  }
}
