import { memoize } from '#base/memoize.ts'

import { Msg } from '../messages/msg.ts'

type Token = string | number

// "%%", a slot, a reference (which may lack its end), or plain text up to the next of these.
const PIECES = /%%|%(\d+)|%\{([^}]*)(\}?)|[^%]+|%/g

/** Texts and the numbers of slots, with the references to other messages resolved. */
export function tokenize_interpolation(message: string): Token[] {
  if (message && !message.includes('%')) return [message]
  // What a reference stands for changes with the language.
  return message.includes('%{') ? tokenize(message) : [...tokenize_once(message)]
}

/** A definition is read again for each block of its type. */
const tokenize_once = memoize(tokenize)

function tokenize(message: string): Token[] {
  const tokens: Token[] = []
  const add = (token: Token) => {
    const last = tokens.length - 1
    const before = tokens[last]
    if (typeof token === 'string' && typeof before === 'string') tokens[last] = before + token
    else if (token !== '') tokens.push(token)
  }
  for (const [piece, slot, reference, end] of message.matchAll(PIECES)) {
    const text = reference !== undefined && end ? find_message(reference) : undefined
    if (slot !== undefined) add(Number(slot))
    else if (text !== undefined) tokenize_interpolation(text).forEach(add)
    else add(piece === '%%' ? '%' : piece)
  }
  return tokens
}

function find_message(reference: string): string | undefined {
  const name = reference.toUpperCase()
  return name.startsWith('TMB_') ? Msg[name.slice(4)] : undefined
}

/** Resolves references, once: in a second pass "%%1" would become a slot. */
export const replace_message_references = (message: string): string =>
  tokenize_interpolation(message)
    .map((token) => (typeof token === 'number' ? `%${token}` : token))
    .join('')

/** Warns about every reference without a text; true when there is none. */
export function check_message_references(message: string): boolean {
  const missing = [...message.matchAll(/%\{TMB_([a-z]\w*)\}/gi)].filter(
    ([, key = '']) => Msg[key] === undefined || Msg[key] === null,
  )
  for (const [reference] of missing) console.warn(`WARNING: No message string for ${reference}.`)
  return missing.length === 0
}
