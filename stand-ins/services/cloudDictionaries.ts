import { accept, refuse, type Service, type ServiceRequest } from './server.ts'
import { bodyText, signed } from './signatures.ts'

/** Dictionaries and documents of apps. Each is there as soon as somebody asks for it. */
export const cloudDictionaries: Service = () => {
  const dictionaries = new Map<string, Map<string, { type: string; value: unknown }>>()
  const dictionaryOf = ({ names, headers }: ServiceRequest) => {
    // Apps that are tried in the editor have data of their own.
    const name = `${headers.get('env')} ${names.id}`
    const dictionary = dictionaries.get(name) ?? new Map()
    dictionaries.set(name, dictionary)
    return dictionary
  }
  const changed = { ...accept(null), success: true }
  const idText = ({ names }: ServiceRequest) => `dictId=${names.id}`

  return {
    'GET /velamin/webdb/try/dict/:id/keys': signed(idText, (request) =>
      accept([...dictionaryOf(request).keys()]),
    ),
    'DELETE /velamin/webdb/try/dict/clear/:id': signed(idText, (request) => {
      dictionaryOf(request).clear()
      return changed
    }),
    'GET /velamin/webdb/try/dict/:id/getvalue': signed(
      (request) => `${idText(request)}&key=${request.query.get('key')}`,
      (request) => {
        const key = request.query.get('key') ?? ''
        const entry = dictionaryOf(request).get(key)
        return entry ? accept([key, entry.type, entry.value]) : refuse(40400912, '键不存在')
      },
    ),
    'POST /velamin/webdb/try/dict/:id/set': signed(bodyText, (request) => {
      const { key, type, value } = request.json() as { key: unknown; type: string; value: unknown }
      dictionaryOf(request).set(String(key), { type, value })
      return changed
    }),
    'DELETE /velamin/webdb/try/dict/:id/remove': signed(
      (request) =>
        `${idText(request)}&id=${request.query.get('id')}&key=${request.query.get('key')}`,
      (request) => {
        const isThere = dictionaryOf(request).delete(request.query.get('key') ?? '')
        return isThere ? changed : refuse(40400912, '键不存在')
      },
    ),
  }
}
