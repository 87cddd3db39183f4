import { expect, test } from 'vitest'

import { deepCopy } from '#base/deepValues.ts'

test('a deep copy shares nothing with the original and keeps every key', () => {
  const date = new Date()
  const original = { list: [{ a: 1 }], date, ...(JSON.parse('{"__proto__": {"b": 2}}') as object) }
  const copied = deepCopy(original)
  original.list[0]!.a = 9
  expect(copied.list).toEqual([{ a: 1 }])
  expect(copied.date).toBe(date)
  expect(JSON.stringify(deepCopy(JSON.parse('{"__proto__": {"b": 2}}')))).toBe(
    '{"__proto__":{"b":2}}',
  )
  const selfHeld: Record<string, unknown> = { name: 'a' }
  selfHeld.self = selfHeld
  const copiedCycle = deepCopy(selfHeld)
  expect(copiedCycle.self).toBe(copiedCycle)
  expect(copiedCycle).not.toBe(selfHeld)
})
