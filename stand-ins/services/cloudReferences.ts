import { done, type ServiceRequest } from './server.ts'

/** What works use of their author's dictionaries, or tables: the others who build them may use it, too. */
export function createReferences(idsName: 'dict_ids' | 'db_ids') {
  const references = new Map<string, Set<number>>()
  const ofWork = (workId: string) => references.get(workId) ?? new Set()
  return {
    ofWork,
    add: ({ query, json }: ServiceRequest) => {
      const workId = query.get('work_id') ?? ''
      const ids = (json() as Record<string, number[]>)[idsName]!
      references.set(workId, new Set([...ofWork(workId), ...ids]))
      return done()
    },
    remove: ({ query }: ServiceRequest) => {
      const ids = readIds(query, idsName)
      for (const id of ids) ofWork(query.get('work_id') ?? '').delete(id)
      return done()
    },
  }
}

export const readIds = (query: URLSearchParams, name: string): number[] =>
  (query.get(name) ?? '').split(',').map(Number)
