import { done, type ServiceRequest } from './server.ts'
import type { Storage } from './storage.ts'

/** Which of their author's dictionaries or tables works use: others who build these works may use them, too. */
export function createReferences(storage: Storage, idsName: 'dict_ids' | 'db_ids') {
  const references = storage.records<number[]>(`references ${idsName}`)
  const ofWork = (workId: string) => references.get(workId) ?? []
  return {
    ofWork,
    add: ({ query, json }: ServiceRequest) => {
      const workId = query.get('work_id') ?? ''
      const ids = (json() as Record<string, number[]>)[idsName]!
      references.set(workId, [...new Set([...ofWork(workId), ...ids])])
      return done()
    },
    remove: ({ query }: ServiceRequest) => {
      const workId = query.get('work_id') ?? ''
      const removed = readIds(query, idsName)
      references.set(
        workId,
        ofWork(workId).filter((id) => !removed.includes(id)),
      )
      return done()
    },
  }
}

export const readIds = (query: URLSearchParams, name: string): number[] =>
  (query.get(name) ?? '').split(',').map(Number)
