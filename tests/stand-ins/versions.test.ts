// Several people build one work, save it and go back to earlier versions, whenever they like, also through breaks.
import type { Doc } from 'ot-json1'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'

import { delay } from '#base/timing.ts'
import type { ProjectDocument } from '#editor/project/savedProject.ts'

import { SharedWork } from '../../stand-ins/services/sharedWork.ts'
import { makeDice, seeds } from '../dice.ts'
import { followThings } from '../editor/coedit/madeThings.ts'
import { MemoryConnection, restartService } from '../editor/coedit/memoryConnection.ts'
import type * as savingEditor from './savingEditor.ts'

type Editor = typeof savingEditor

/** The same ids for the same seed. */
const ids = vi.hoisted(() => ({ count: 0 }))
vi.mock('nanoid', () => ({ customAlphabet: () => () => String(++ids.count) }))

/** What the services keep of the work. Their answers take a while. */
const service = vi.hoisted(() => ({
  files: [] as string[],
  versions: [] as string[],
  savedFile: '',
  answer: async () => {},
  upload: (text: string) => `http://files/${service.files.push(text) - 1}`,
  read: (address: string) =>
    JSON.parse(service.files[Number(address.split('/').at(-1))]!) as ProjectDocument,
}))
vi.mock('#editor/tasks/uploads/uploadFile.ts', () => ({
  async uploadProjectJson(text: string) {
    await service.answer()
    return service.upload(text)
  },
  async uploadMedia({ name }: File) {
    await service.answer()
    return `http://media/${name}`
  },
}))
vi.mock('#editor/tasks/uploads/screenSnapshot.ts', () => ({ uploadScreenSnapshot: async () => {} }))
vi.mock('#editor/tasks/backend/works.ts', async (load) => ({
  ...(await load<object>()),
  async updateProject({ kzbUrl }: { kzbUrl: string }) {
    await service.answer()
    service.savedFile = kzbUrl
    service.versions.push(kzbUrl)
    await service.answer()
  },
  async loadWork() {
    await service.answer()
    return { code: 200, data: { kzb_url: service.savedFile, is_shared: true } }
  },
  async getWorkArchive(index: string) {
    await service.answer()
    return { content: service.read(service.versions[Number(index)]!) }
  },
}))
vi.mock('#services/gridStore.ts', () => ({ gridDataStore: { delete: async () => {} } }))

const openEditor = async (): Promise<Editor> => {
  vi.resetModules()
  return import('./savingEditor.ts')
}

let everybody: Editor[]
beforeAll(async () => {
  everybody = [await openEditor(), await openEditor(), await openEditor()]
  vi.useFakeTimers()
  vi.stubGlobal('confirm', () => false)
  for (const method of ['debug', 'warn', 'error'] as const) {
    vi.spyOn(console, method).mockReturnValue()
  }
}, 120_000)
afterAll(() => {
  vi.useRealTimers()
})

/** What one sees of a work, but no thumbnails, nor what a program has done to variables. */
const look = ({ title, screenIds, screens }: ProjectDocument): unknown =>
  JSON.parse(
    JSON.stringify({ title, screenIds, screens }, (key, value: unknown) =>
      ['snapshot', 'value'].includes(key) ? undefined : value,
    ),
  )

test.each(seeds(6))(
  'what people have made is in the work or in a version, and they know when it is saved, seed %d',
  async (seed) => {
    ids.count = 0
    service.versions = []
    const roll = makeDice(seed)
    service.answer = () => delay(roll(2) * roll(600))
    const work = new SharedWork(undefined, {
      keep() {},
      keepVersion: (doc) => void service.versions.push(service.upload(JSON.stringify(doc))),
      revertCount: 0,
    })
    for (const editor of everybody) {
      editor.coEditSession.disconnect()
      editor.openProject()
    }
    const people = everybody.slice(0, 2 + (seed % 2))
    const connections: MemoryConnection[] = []
    for (const [index, editor] of people.entries()) {
      editor.openSharedProject(index + 1)
      editor.share(() => (connections[index] = new MemoryConnection(work, roll)))
      await vi.advanceTimersByTimeAsync(1000)
    }

    const [hasBreaks, hasRestarts] = [seed % 3 > 0, seed % 3 > 1]
    const breakLine = () => {
      if (hasRestarts && roll(2)) restartService(work, connections)
      else connections[roll(people.length)]!.break()
    }

    const running = new Set<Promise<unknown>>()
    const start = (task: Promise<unknown>) => {
      running.add(task)
      void task.finally(() => running.delete(task))
    }
    const pass = async (ms: number) => {
      await vi.advanceTimersByTimeAsync(ms)
      for (const { act, getPageState, saveWork } of people) {
        if (!getPageState().collAutoSave) continue
        act('SET_COLL_AUTO_SAVE', false)
        start(saveWork({ isAutoSave: true }))
      }
    }
    const things = followThings()
    const createEdits = (editor: Editor, name: string) => {
      const doTask = editor.createRandomTasks(roll, name)
      return () => {
        const before = editor.listThings()
        doTask()
        things.note(before, editor.listThings())
      }
    }
    // An editor called A would change data in the cloud, too.
    const edits = people.map((editor, index) => createEdits(editor, 'BCD'[index]!))
    /** People who go back see a dialog meanwhile, and can do nothing else. */
    const returning = new Set<Editor>()
    const goBack = async (editor: Editor) => {
      returning.add(editor)
      await editor.restoreVersion(String(roll(service.versions.length)))
      returning.delete(editor)
    }

    await Promise.all([people[0]!.saveWork(), pass(5000)])
    for (let step = 0; step < 100; step++) {
      const user = roll(people.length)
      const editor = people[user]!
      if (!returning.has(editor) && editor.getPageState().isProjectFinishedOpen) {
        const action = roll(15)
        // Often in the middle of a return or a save.
        if (hasBreaks && action < 2 && roll(2)) setTimeout(breakLine, roll(2000))
        if (action === 0) start(goBack(editor))
        else if (action === 1) start(editor.saveWork())
        else edits[user]!()
      }
      if (hasBreaks && roll(25) === 0) breakLine()
      await pass(roll(4) * 50)
    }
    for (let second = 0; second < 20 || running.size; second++) await pass(1000)

    for (const { coEditSession } of people) expect(coEditSession.getDoc()).toEqual(work.doc)
    const shared = work.doc as Doc & ProjectDocument
    const kept = [shared, ...service.versions.map(service.read)].map((one) => JSON.stringify(one))
    const isKept = (id: string) => kept.some((text) => text.includes(`"id":"${id}"`))
    expect(things.listMissing(isKept)).toEqual([])
    const isSaved = people.some(({ getPageState }) => !getPageState().isProjectModified)
    const promised = isSaved ? service.read(service.savedFile) : shared
    expect(look(promised)).toEqual(look(shared))
  },
)
