// People save, open and build at random moments, in two windows, and the services are slow, refuse, or lose
// their answers.
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { httpClient } from '#base/httpClient.ts'
import { delay } from '#base/timing.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { isSavedProjectId } from '#editor/project/isSavedProjectId.ts'
import type { ProjectJson } from '#editor/project/savedProject.ts'
import { startEditor } from '#editor/startEditor.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { dispatchAndWait, dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { saveForTask } from '#editor/tasks/project/saveProject.ts'
import { getWidgetById, replaceWidgetAttribute } from '#work/editorWidgetMap.ts'

import { type Dice, makeDice, seeds } from '../../../dice.ts'

const network = vi.hoisted(() => ({ upload: async (_text: string): Promise<string> => '' }))
vi.mock('#editor/tasks/uploads/uploadFile.ts', () => ({
  uploadProjectJson: (text: string) => network.upload(text),
}))
vi.mock('#editor/tasks/uploads/screenSnapshot.ts', () => ({
  uploadScreenSnapshot: async () => {},
}))

/** Each project has a name of its own, and counts its changes in three places. */
const newProject = (owner: string, count = 0) => {
  const screen = { ...createScreenRecord('一'), id: `SCREEN_${owner}`, widgetIds: ['W'] }
  const widget = { id: 'W', type: 'CANVAS_WIDGET', attributes: { count } }
  return {
    title: owner,
    version: 3,
    screens: { [screen.id]: { ...screen, widgets: { W: widget } } },
    screenIds: [screen.id],
    tamber: { [screen.id]: { workspaceOffset: { x: count, y: 0 } } },
    globalVariableList: [{ id: 'COUNT', name: owner, defaultValue: count, value: count }],
  }
}

const readFile = (text: string) => {
  const { globalVariableList, screens, screenIds, tamber } = JSON.parse(text) as ProjectJson
  const [counter] = globalVariableList
  const id = `SCREEN_${counter!.name}`
  expect(screenIds).toEqual([id])
  expect(screens[id]!.widgets.W!.attributes.count).toBe(counter!.defaultValue)
  expect(tamber[id]!.workspaceOffset.x).toBe(counter!.defaultValue)
  return { owner: counter!.name, count: counter!.defaultValue as number }
}

const getState = () => editorStore.getState()
const getOpen = () => {
  const { project, common } = getState()
  const [counter] = project.globalVariableList
  return {
    id: project.id,
    owner: counter?.name,
    count: counter?.defaultValue as number,
    canBuild: common.isProjectFinishedOpen,
    isModified: common.isProjectModified,
  }
}

function build(): void {
  const { owner, count, canBuild } = getOpen()
  if (!canBuild) return
  const variable = { variableType: 'GLOBAL', id: 'COUNT', defaultValue: count + 1 } as const
  dispatchEditorAction({ type: 'SET_PRIMITIVE_VARIABLE_DEFAULT_VALUE', payload: variable })
  replaceWidgetAttribute('W', 'count', count + 1)
  const workspaceOffset = { x: count + 1, y: 0 }
  workspaceManager.setWorkspaceDataByScreenId(`SCREEN_${owner}`, { workspaceOffset })
  dispatchEditorAction({ type: 'SET_PROJECT_MODIFIED', payload: true })
}

interface SavedBody {
  kzb_url: string
  replaced_kzb_url?: string
}

interface StoredWork {
  file: string
  kzb_url: string
  isUncertain?: boolean
  /** Another window has saved it, and this one doesn't know that version. */
  isOther?: boolean
}

/** No address is given twice: the editor knows those that it has seen. */
const files: string[] = []

/** What the services keep, and what may go wrong on the way to them. */
function startServices(roll: Dice) {
  const works = new Map<string, StoredWork>()
  const owners = new Map<string, string>()
  /** The version of each work that was looked at before a save. */
  const compared = new Map<string, string>()
  const faults: unknown[] = []
  /** Not every service looks at what a save replaces. */
  const sparesVersions = roll(2) > 0

  const ask = async <Answer>(serve: () => Answer, onLost?: (answer: Answer) => void) => {
    const fate = roll(12)
    await delay(roll(4000))
    if (fate === 0) throw new Error('refused')
    const answer = serve()
    if (fate === 1) {
      onLost?.(answer)
      await delay(20_000)
      throw new Error('timeout')
    }
    await delay(roll(4000))
    return answer
  }
  const register = (id: string, body: SavedBody) => {
    try {
      return put(id, body)
    } catch (fault) {
      // The editor would take it for a failed request.
      faults.push(fault)
      throw fault
    }
  }
  const put = (id: string, { kzb_url }: SavedBody) => {
    const file = files[Number(kzb_url.replace('http://files/', ''))]!
    const { owner, count } = readFile(file)
    const before = works.get(id)
    if (before) {
      expect(owner, `work ${id} is overwritten`).toBe(owners.get(id))
      const isTooLate = !sparesVersions && (compared.get(id) ?? before.kzb_url) !== before.kzb_url
      expect(!before.isOther || isTooLate, `work ${id} loses what another window saved`).toBe(true)
      if (!before.isUncertain && !before.isOther) {
        expect(count, `work ${id} gets an older file`).toBeGreaterThanOrEqual(
          readFile(before.file).count,
        )
      }
    }
    owners.set(id, owner)
    works.set(id, { file, kzb_url })
    compared.delete(id)
    return { data: { code: 200, data: { work_id: id } } }
  }
  const lost = { creations: 0 }
  const doubt = ({ data }: { data: { data: { work_id: string } | null } }) => {
    if (data.data) works.get(data.data.work_id)!.isUncertain = true
  }
  network.upload = (text) =>
    ask(() => {
      // An upload takes its time: whoever looked before it has to look again.
      compared.clear()
      return `http://files/${files.push(text) - 1}`
    })
  vi.spyOn(httpClient, 'post').mockImplementation((_, body) => {
    const id = String(100 + works.size)
    return ask(
      () => register(id, body as SavedBody),
      (answer) => {
        lost.creations++
        doubt(answer)
      },
    ) as never
  })
  vi.spyOn(httpClient, 'put').mockImplementation((_, body) => {
    const { id, replaced_kzb_url } = body as SavedBody & { id: string }
    return ask(() => {
      const stored = works.get(id)
      if (!stored) throw new Error('unknown work')
      const isReplaced = replaced_kzb_url && replaced_kzb_url !== stored.kzb_url
      if (sparesVersions && isReplaced) return { data: { code: 40900100, data: null } }
      return register(id, body as SavedBody)
    }, doubt) as never
  })
  vi.spyOn(httpClient, 'get').mockImplementation((address) => {
    const id = /work\/(\d+)\/load$/.exec(address)?.[1]
    // Nobody has data in the cloud.
    if (!id) return Promise.reject(new Error('refused'))
    return ask(() => {
      const { kzb_url } = works.get(id)!
      compared.set(id, kzb_url)
      return { data: { code: 200, data: { kzb_url } } }
    }) as never
  })
  vi.spyOn(httpClient, 'request').mockRejectedValue(new Error('refused'))
  vi.stubGlobal('fetch', (address: string) =>
    ask(() => Response.json({ code: 200, data: `token${address.split('=')[1]}` })),
  )
  const saveElsewhere = (id: string, work: StoredWork) => {
    const { owner, count } = readFile(work.file)
    const file = JSON.stringify(newProject(owner, count + 1000))
    works.set(id, { file, kzb_url: `http://files/${files.push(file) - 1}`, isOther: true })
  }
  return { works, lost, faults, saveElsewhere }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue(undefined)
  const page = { href: 'http://page/editor/' }
  vi.stubGlobal('location', page)
  vi.stubGlobal('history', {
    replaceState: (_: unknown, __: string, path: string) => {
      page.href = 'http://page' + path
    },
  })
  startEditor()
  dispatchEditorAction({ type: 'SET_USER_INFO', payload: { id: 1, nickname: '小满' } })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test('nothing is lost or mixed up, whatever comes in between', async () => {
  for (const seed of seeds(60)) {
    const working = workAtRandom(seed).catch((cause: unknown) => {
      throw new Error(`seed ${seed}`, { cause })
    })
    await expect(working).resolves.toBeUndefined()
  }
})

async function workAtRandom(seed: number): Promise<void> {
  const roll = makeDice(seed)
  const { works, lost, faults, saveElsewhere } = startServices(roll)
  let projectCount = 0
  let copyCount = 0
  const running = new Set<Promise<unknown>>()
  const start = (work: Promise<unknown>) => {
    const end = () => void running.delete(work)
    running.add(work)
    work.then(end, end)
  }
  const open = (payload: object, onOpen = () => {}) =>
    start(dispatchAndWait({ type: 'ASYNC_CREATE_PROJECT', payload }).then(onOpen))
  const save = (more: object = {}) => {
    const isUpdate = isSavedProjectId(getOpen().id)
    const payload = { isUpdate, sparesOtherVersion: true, ...more }
    const saving = dispatchAndWait({ type: 'ASYNC_SAVE_PROJECT', payload })
    start(saving.catch(() => void dispatchEditorAction({ type: 'ASYNC_CANCEL_SAVE_PROJECT' })))
  }
  const pickWork = () => [...works][roll(works.size || 1)] ?? []
  const steps = [
    build,
    build,
    build,
    save,
    save,
    () => start(saveForTask(isSavedProjectId(getOpen().id))),
    () => start(dispatchAndWait({ type: 'ASYNC_UPDATE_PROJECT_API_TOKEN' })),
    () => {
      copyCount++
      save({ isUpdate: false, isSaveAs: true })
    },
    () => open({ json: newProject(`P${++projectCount}`) }),
    () => open({ json: { name: 'no project' } }),
    () => {
      const [id, work] = pickWork()
      if (!work) return
      const { file, kzb_url } = work
      const payload = { json: JSON.parse(file), projectId: id, kzbUrl: kzb_url }
      open({ ...payload, jsonFrom: 'MY_WORK' }, () => {
        if (getOpen().count === readFile(file).count) work.isOther = false
      })
    },
    () => {
      const [id, work] = pickWork()
      if (work) saveElsewhere(id!, work)
    },
  ]

  const check = () => {
    if (faults.length) throw faults[0]
    const { id, owner, count, canBuild, isModified } = getOpen()
    if (!canBuild) return
    expect(getWidgetById('W')!.attributes.count).toBe(count)
    const work = works.get(id)
    expect(isSavedProjectId(id)).toBe(Boolean(work))
    if (!work || work.isUncertain || work.isOther) return
    const saved = readFile(work.file)
    expect(saved.owner).toBe(owner)
    expect(isModified || saved.count === count, `unsaved changes of ${id} count as saved`).toBe(
      true,
    )
    expect(location.href).toContain(`workId=${id}`)
    expect([null, `token${id}`]).toContain(getState().project.apiToken)
  }

  open({ json: newProject('P0') })
  await vi.advanceTimersByTimeAsync(0)
  for (let step = 0; step < 40; step++) {
    steps[roll(steps.length)]!()
    await vi.advanceTimersByTimeAsync(roll(2) * roll(9000))
    check()
  }
  while (running.size) await vi.advanceTimersByTimeAsync(10_000)
  check()
  expect(getState().common.saving).toBe(false)
  expect(getOpen().canBuild).toBe(true)
  const owners = new Set(Array.from(works.values(), ({ file }) => readFile(file).owner))
  const spares = works.size - owners.size - copyCount - lost.creations
  expect(spares, 'works that nobody asked for').toBeLessThanOrEqual(0)
}
