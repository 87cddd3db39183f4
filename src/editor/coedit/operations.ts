// What an operation on the shared document consists of, and where it reaches.
import {
  type Doc,
  type JSONOp,
  type JSONOpComponent,
  type JSONOpList,
  type Path,
  type,
} from 'ot-json1'

import { hasOwn } from '#base/values.ts'

/** Of the operation's component it has one key alone. */
export interface ComponentAtPath {
  path: Path
  op: JSONOpComponent
}

interface DecomposedOtOp {
  picks: ComponentAtPath[]
  drops: ComponentAtPath[]
  edits: ComponentAtPath[]
}

export const isInsertComponent = (op: JSONOpComponent): boolean => 'i' in op
const isPickComponent = (op: JSONOpComponent): boolean => 'p' in op
export const isDropComponent = (op: JSONOpComponent): boolean => 'd' in op
const isRemoveComponent = (op: JSONOpComponent): boolean => 'r' in op

/** Whether the operation forks at its root. */
const isOpList = (op: unknown): op is JSONOpList[] =>
  Array.isArray(op) && op.length > 1 && Array.isArray(op[0])

/** One operation for each top-level key, and for each screen's blocks: nothing moves between these. */
export function splitOperation(op: JSONOp): JSONOpList[] {
  const parts = isOpList(op) ? op : op ? [op] : []
  const split = parts.flatMap((part) => {
    const [key, ...rest] = part
    return key === 'tamber' && isOpList(rest) ? rest.map((fork) => [key, ...fork]) : [part]
  })
  // Moves are numbered throughout an operation.
  return split.length > 1 ? split.map((part) => type.normalize(part)!) : split
}

/** Those of the root before those of its forks. */
export function listComponents(op: JSONOp): ComponentAtPath[] {
  const found: ComponentAtPath[] = []
  let level = op ? [{ path: [] as Path, op }] : []
  while (level.length) {
    const next: typeof level = []
    for (const { path, op } of level) {
      let at = path
      for (const element of op) {
        if (Array.isArray(element)) next.push({ path: at, op: element })
        else if (typeof element !== 'object') at = [...at, element]
        else for (const key in element) found.push({ path: at, op: pickKey(element, key) })
      }
    }
    level = next
  }
  return found
}

const pickKey = (component: JSONOpComponent, key: string): JSONOpComponent => ({
  [key]: component[key as keyof JSONOpComponent] as unknown,
})

export function decomposeOtOp(op: JSONOp): DecomposedOtOp {
  const decomposed: DecomposedOtOp = { picks: [], drops: [], edits: [] }
  for (const component of listComponents(op)) {
    if (isPickComponent(component.op) || isRemoveComponent(component.op)) {
      decomposed.picks.push(component)
    } else if (isInsertComponent(component.op) || isDropComponent(component.op)) {
      decomposed.drops.push(component)
    } else if ('es' in component.op || 'ena' in component.op) decomposed.edits.push(component)
    else throw new Error('new operation. pls add it ')
  }
  return decomposed
}

/** Undefined only where the document has no such key: null, false, 0 and "" are values. */
export function lookUp(doc: Doc | undefined, path: Path): Doc | undefined {
  let value = doc
  for (const key of path) {
    if (typeof value !== 'object' || value === null || !hasOwn(value, key)) return undefined
    value = (value as Record<string | number, Doc>)[key]
  }
  return value
}
