import { en } from './en.ts'
import { Msg } from './msg.ts'
import { zh_hans } from './zhHans.ts'
import { zh_hant } from './zhHant.ts'

const tables = new Map([
  ['en', en],
  ['zh', zh_hans],
  ['tw', zh_hant],
])

/** Blocks and menus on the page keep their texts; an unknown code changes nothing. */
export function set_language(code = 'zh'): void {
  Object.assign(Msg, tables.get(code))
}
