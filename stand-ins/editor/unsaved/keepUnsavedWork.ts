// A page may end without a word: a tablet drops it, or its battery is empty. So the browser always has what isn't
// saved yet. Where it can't, people go without, and hear nothing of it.
import { fetchBlob } from '#base/files.ts'
import { mapValues } from '#base/records.ts'
import { delay } from '#base/timing.ts'
import { isBlobUrl } from '#base/urls.ts'
import {
  countProjectChanges,
  describeProject,
  editorStore,
  type I,
  isSavedProjectId,
  readTypedNote,
  workspaceManager,
} from '#editor/editor.ts'

import { keepTypedText } from '../controls/finishTyping.ts'
import { hasUnsavedChanges } from '../work/unsavedChanges.ts'
import {
  type KeptFile,
  keepPart,
  type KeptWork,
  ownPageId,
  removeParts,
  removeWork,
  WORK,
} from './unsavedWorks.ts'

const LOOK_MS = 1000
/** A large work takes a moment, which nobody shall feel while he drags or types. */
const REST_MS = 500
const LONGEST_WAIT_MS = 10_000
const HANDS = ['pointerdown', 'pointermove', 'keydown', 'wheel'] as const

let handsMovedAt = 0
/** When the browser last had all. */
let completeAt = 0
let isEnding = false
const isGoing = () => isEnding || document.hidden

/** What `describeState` gave for the work that is kept. */
let keptState = ''
/** Each part as it was written: one that is still the same isn't written again. */
const keptParts = new Map<string, unknown>()
let turn = 0

export function keepUnsavedWork(): void {
  const noteHands = () => (handsMovedAt = performance.now())
  for (const name of HANDS) addEventListener(name, noteHands, { capture: true, passive: true })
  setInterval(look, LOOK_MS)
  // At once: the page may close right after a save.
  editorStore.subscribe(() => {
    if (keptParts.size && !hasUnsavedChanges()) look()
  })
  document.addEventListener('visibilitychange', () => {
    // While this page slept, another one may have offered its work, and removed it.
    if (document.hidden) keepTypedText()
    else doubtAll()
    look()
  })
  addEventListener('pagehide', () => {
    isEnding = true
    keepTypedText()
    look()
  })
  addEventListener('pageshow', () => (isEnding = false))
}

function look(): void {
  if (!editorStore.getState().common.isProjectFinishedOpen) return
  const now = performance.now()
  const { title, note } = readTyped()
  if (!hasUnsavedChanges() && !title && !note) forget()
  else if (describeState() !== keptState) {
    const isResting = now - handsMovedAt > REST_MS || now - completeAt > LONGEST_WAIT_MS
    if (isResting || isGoing()) void keep()
    return
  }
  completeAt = now
}

const describeState = () => JSON.stringify([countProjectChanges(), readTyped()])

/** What isn't in the work yet: that takes it when one leaves the field, and counts it as one step. */
function readTyped() {
  const title = document.querySelector<HTMLInputElement>('.title :focus')?.value.trim()
  const isNew = title && title !== editorStore.getState().project.title
  return { title: isNew ? title : undefined, note: readTypedNote() }
}

/** In pieces, so that the page gets its turn in between, unless it's about to end. */
export async function keep(): Promise<void> {
  keptState = describeState()
  const ownTurn = ++turn
  const parts = readParts()
  const writing: Promise<void>[] = []
  for (const [name, content] of parts) {
    if (keptParts.get(name) === content) continue
    if (!isGoing()) await delay(0)
    if (turn !== ownTurn) return
    keptParts.set(name, content)
    writing.push(write(name, content))
  }
  // Files that have been uploaded since, for instance.
  const needless = [...keptParts.keys()].filter((name) => !parts.has(name))
  for (const name of needless) keptParts.delete(name)
  removeParts(needless).catch(() => {})
  await Promise.all(writing)
}

function readParts(): Map<string, unknown> {
  const screens = workspaceManager.getWorkspacesRecord()
  const project = describeProject()
  const { title = project.title, note } = readTyped()
  const { imageFileList, soundFileList, iconFileList } = project
  const files = [...imageFileList, ...soundFileList, ...iconFileList].flatMap(
    ({ cdnUrl, source = '' }) => (!cdnUrl && isBlobUrl(source) ? source : []),
  )
  const views = mapValues(screens, ({ screenId, workspaceOffset }) => ({
    screenId,
    workspaceOffset,
  }))
  const { id, kzbUrl, projectSource } = editorStore.getState().project
  const source = { sourceTag: projectSource.tag, sourceId: projectSource.id }
  const work: KeptWork = {
    projectId: isSavedProjectId(id) ? id : undefined,
    kzbUrl,
    project: JSON.stringify({ ...project, title, tamber: views, ...source }),
    screenIds: Object.keys(screens),
  }
  return new Map<string, unknown>([
    ...Object.entries(screens).map(
      ([screenId, { workspaceJson }]) => [screenId, withNote(workspaceJson, note)] as const,
    ),
    [WORK, work],
    ...files.map((address) => [address, address] as const),
  ])
}

function withNote(blocks: I.WorkspaceJson, note: ReturnType<typeof readTypedNote>) {
  const stored = note && blocks.comments[note.id]
  if (!stored) return blocks
  return { ...blocks, comments: { ...blocks.comments, [note.id]: { ...stored, ...note } } }
}

async function write(name: string, content: unknown): Promise<void> {
  try {
    const isFile = name === content
    const data = isFile ? await readFile(name) : content
    if (keptParts.get(name) === content) await keepPart(name, data)
  } catch {
    // No room, perhaps. The next change tries again.
    if (keptParts.has(name)) keptParts.set(name, undefined)
  }
}

/** As plain data, since Safari's private windows store no Blob. */
async function readFile(address: string): Promise<KeptFile> {
  const file = await fetchBlob(address)
  return { type: file.type, data: await file.arrayBuffer() }
}

function doubtAll(): void {
  keptState = ''
  for (const name of keptParts.keys()) keptParts.set(name, undefined)
}

function forget(): void {
  if (!keptParts.size) return
  turn++
  keptState = ''
  keptParts.clear()
  removeWork({ pageId: ownPageId }).catch(() => {})
}
