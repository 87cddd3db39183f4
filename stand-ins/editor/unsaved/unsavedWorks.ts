// Where the browser keeps works that aren't saved.
import { generateId } from '#base/ids.ts'
import type { readProjectJson } from '#editor/editor.ts'
import { IndexedDbStore } from '#services/gridStore.ts'

export type Project = ReturnType<typeof readProjectJson>

export interface KeptWork {
  /** None for a work that was never saved. */
  projectId: string | undefined
  /** The saved file from which people have gone on. */
  kzbUrl: string
  /** A `Project` as JSON, without the blocks. */
  project: string
  /** Each has a part with its blocks. */
  screenIds: readonly string[]
}

/** A picture, sound or icon that isn't uploaded yet. */
export interface KeptFile {
  type: string
  data: ArrayBuffer
}

export interface UnsavedWork extends KeptWork {
  /** The page that keeps it: the same work may be open in several. */
  pageId: string
  keptAt: number
  /** The blocks by their screens, and files by their addresses on that page. */
  parts: ReadonlyMap<string, unknown>
}

/** What hasn't changed isn't written again: so a work lies here in parts. */
interface StoredPart {
  id: string
  pageId: string
  name: string
  content: unknown
  keptAt: number
}

/** The name of the part that tells of all others. */
export const WORK = 'work'

export const ownPageId = generateId('PAGE')

const store = new IndexedDbStore<StoredPart>('unsavedWorks')

const idOf = (pageId: string, name: string) => `${pageId} ${name}`

export function keepPart(name: string, content: unknown): Promise<unknown> {
  const pageId = ownPageId
  return store.put({ id: idOf(pageId, name), pageId, name, content, keptAt: Date.now() })
}

export const removeParts = (names: readonly string[]): Promise<unknown> =>
  Promise.all(names.map((name) => store.delete(idOf(ownPageId, name))))

/** All parts at once, since the page may be about to end. */
export const removeWork = ({ pageId }: Pick<UnsavedWork, 'pageId'>): Promise<unknown> =>
  store.delete(IDBKeyRange.bound(idOf(pageId, ''), idOf(pageId, '\uffff')))

/** So many at most: a work that nobody opens again would take its room for ever. Tablets often have a wrong date. */
const MOST_WORKS = 20

/** Those of open pages, too. Latest first. */
export async function listUnsavedWorks(): Promise<UnsavedWork[]> {
  const stored = (await store.getAll()).sort((one, other) => other.keptAt - one.keptAt)
  const pageIds = [...new Set(stored.map(({ pageId }) => pageId))]
  const works = pageIds.map((pageId) => {
    const own = stored.filter((part) => part.pageId === pageId)
    const parts = new Map(own.map(({ name, content }) => [name, content]))
    return { ...(parts.get(WORK) as KeptWork), pageId, keptAt: own[0]!.keptAt, parts }
  })
  await Promise.all(works.splice(MOST_WORKS).map(removeWork))
  return works.filter(isWhole)
}

/** The browser may have ended, or had no more room, before all of a work was written. */
const isWhole = ({ parts, screenIds }: UnsavedWork) =>
  parts.has(WORK) && screenIds.every((id) => parts.has(id))
