import { createReferences } from './cloudReferences.ts'
import { accept, done, refuse, type Service, type ServiceRequest } from './server.ts'
import { bodyText, signed } from './signatures.ts'

interface Dictionary {
  name: string
  /** Behind a cloud storage widget; all others are in somebody's cloud space. */
  isStorage?: boolean
  isOfOthers?: boolean
}

interface Item {
  id: number
  key: string
  type: string
  value: unknown
}
type NewItem = Omit<Item, 'id'>
type Id = number | string

/** Dictionaries that are there from the start. Users make others in the editor. */
const DICTIONARIES: Record<string, Dictionary> = {
  5: { name: '水果价格' },
  6: { name: '问候语', isOfOthers: true },
}
const ITEMS: Record<string, Item[]> = {
  '1 5': [textItem(1, '苹果', '3'), textItem(2, '梨', '2')],
  '1 6': [textItem(3, '早上', '早上好'), textItem(4, '晚上', '晚安')],
}

const MAX_COUNT = 20
const UNKNOWN_KEY = refuse(40400912, '键不存在')

/** Dictionaries and documents of apps. Programs find each as soon as they ask for it. */
export const cloudDictionaries: Service = ({ storage }) => {
  const dictionaries = storage.records('dictionaries', DICTIONARIES)
  const references = createReferences(storage, 'dict_ids')
  const newId = () => storage.newId('dictionaries', 100)

  // By data set and dictionary: authors change 2, the preview uses 0 and published apps 1.
  const contents = storage.records('dictionary items', ITEMS)
  const itemsOf = (env: Id, id: Id): Item[] => contents.get(`${env} ${id}`) ?? []
  const change = (env: Id, id: Id, items: Item[]) => contents.set(`${env} ${id}`, items)
  const withItem = (items: Item[], { key, type, value }: NewItem) =>
    items.some((item) => item.key === key)
      ? items.map((item) => (item.key === key ? { ...item, type, value } : item))
      : [...items, { id: newId(), key, type, value }]

  const onItems =
    (answer: (items: Item[], request: ServiceRequest, store: (items: Item[]) => void) => unknown) =>
    (request: ServiceRequest) => {
      const place = [request.headers.get('env') ?? '', request.names.id ?? ''] as const
      return answer(itemsOf(...place), request, (items) => change(...place, items))
    }

  const listItems = onItems((items, { query }) => {
    const [offset, limit] = ['offset', 'limit'].map((name) => Number(query.get(name)))
    // Pages count from 1; 0 is the first one, too.
    const start = Math.max(offset! - 1, 0) * limit!
    return done({ items: items.slice(start, start + limit!), total: items.length })
  })

  return {
    'GET /velamin/webdb/try/dict/:id/keys': signed(
      idText,
      onItems((items) => accept(items.map(({ key }) => key))),
    ),
    'DELETE /velamin/webdb/try/dict/clear/:id': signed(
      idText,
      onItems((_, __, store) => {
        store([])
        return done()
      }),
    ),
    'GET /velamin/webdb/try/dict/:id/getvalue': signed(
      (request) => `${idText(request)}&key=${request.query.get('key')}`,
      onItems((items, { query }) => {
        const item = items.find(({ key }) => key === query.get('key'))
        return item ? accept([item.key, item.type, item.value]) : UNKNOWN_KEY
      }),
    ),
    'POST /velamin/webdb/try/dict/:id/set': signed(
      bodyText,
      onItems((items, { json }, store) => {
        const item = json() as NewItem
        store(withItem(items, { ...item, key: String(item.key) }))
        return done()
      }),
    ),
    'DELETE /velamin/webdb/try/dict/:id/remove': signed(
      ({ names, query }) => `dictId=${names.id}&id=${query.get('id')}&key=${query.get('key')}`,
      onItems((items, { query }, store) => {
        const others = items.filter(({ key }) => key !== query.get('key'))
        store(others)
        return others.length < items.length ? done() : UNKNOWN_KEY
      }),
    ),

    'GET /velamin/webdb/admin/dict': ({ query }) => {
      const workId = query.get('work_id')
      const isListed = ([id, dictionary]: [string, Dictionary]) => {
        if (query.get('type') !== '1') return dictionary.isStorage
        return workId ? references.ofWork(workId).includes(Number(id)) : isOwnInSpace(dictionary)
      }
      const listed = dictionaries.entries().filter(isListed)
      return done(listed.map(([id, { name }]) => ({ id: Number(id), name })))
    },
    'POST /velamin/webdb/admin/dict': ({ json }) => {
      const { name } = json() as Dictionary
      const id = newId()
      dictionaries.set(String(id), { name, isStorage: true })
      return done({ id })
    },
    'PUT /velamin/webdb/admin/dict/migrate': ({ json }) => {
      const { db_id, from_env, to_env } = json() as Record<'db_id' | 'from_env' | 'to_env', Id>
      change(to_env, db_id, itemsOf(from_env, db_id))
      return done()
    },
    'PUT /velamin/webdb/admin/dict/:id': ({ names, json }) => {
      const { name } = json() as Dictionary
      const id = names.id ?? ''
      const dictionary = dictionaries.get(id)
      if (dictionary) dictionaries.set(id, { ...dictionary, name })
      return done()
    },
    'DELETE /velamin/webdb/admin/dict/:id': ({ names }) => {
      dictionaries.delete(names.id ?? '')
      return done()
    },
    'GET /velamin/webdb/admin/dict/:id': listItems,
    'GET /velamin/webdb/v2/admin/:id/keys': listItems,
    'POST /velamin/webdb/admin/dict/:id/storevalues': onItems((items, { json }, store) => {
      const changes = json() as { addItems: NewItem[]; editItems: Item[]; deleteItems: unknown[] }
      const isDeleted = ({ id }: Item) => changes.deleteItems.map(String).includes(String(id))
      const edited = items.map((item) => ({
        ...item,
        ...changes.editItems.find(({ id }) => String(id) === String(item.id)),
        id: item.id,
      }))
      const kept = edited.filter((item) => !isDeleted(item))
      const all = changes.addItems.reduce(withItem, kept)
      store(all)
      return done({
        addItems: all.slice(kept.length).map(({ id, key }) => ({ id, key })),
        deleteItems: items.filter(isDeleted).map(({ id }) => id),
      })
    }),

    'POST /velamin/webdb/v2/admin/dict/copyBatch': ({ json }) => {
      const { dict_ids } = json() as { dict_ids: number[] }
      const owned = dictionaries.entries().filter(([, one]) => isOwnInSpace(one))
      if (owned.length + dict_ids.length > MAX_COUNT) {
        return refuse(40400903, '超过最大字典数量')
      }
      const copies = dict_ids.map((originalId) => {
        const original = dictionaries.get(String(originalId))
        if (!original) return [originalId, 'DB_NOT_EXIST']
        const id = newId()
        dictionaries.set(String(id), { name: original.name })
        change(1, id, itemsOf(1, originalId))
        return [originalId, id]
      })
      return done(Object.fromEntries(copies))
    },
    'POST /velamin/webdb/v2/admin/reference': references.add,
    'DELETE /velamin/webdb/v2/admin/reference/batch': references.remove,
  }
}

function textItem(id: number, key: string, value: string): Item {
  return { id, key, type: 'string', value }
}

const idText = ({ names }: ServiceRequest) => `dictId=${names.id}`
const isOwnInSpace = ({ isStorage, isOfOthers }: Dictionary) => !isStorage && !isOfOthers
