import { afterEach, expect, test, vi } from 'vitest'

import { listStoredKeys, readStoredText, removeStoredText, writeStoredText } from '#base/storage.ts'

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['a device that refuses storage', refusingWindow],
  ['a full device', fullWindow],
])('on %s a text is kept for this run, and the caller hears of it', (_, makeWindow) => {
  vi.stubGlobal('window', makeWindow())
  expect(writeStoredText('key', 'new')).toBe(false)
  expect(readStoredText('key')).toBe('new')
  expect(listStoredKeys()).toContain('key')
  removeStoredText('key')
  expect(readStoredText('key')).toBeUndefined()
})

function refusingWindow() {
  return {
    get localStorage(): Storage {
      throw new DOMException('refused', 'SecurityError')
    },
  }
}

function fullWindow() {
  const texts = new Map([['key', 'old']])
  const localStorage = {
    getItem: (key: string) => texts.get(key) ?? null,
    removeItem: (key: string) => texts.delete(key),
    setItem() {
      throw new DOMException('full', 'QuotaExceededError')
    },
  }
  return { localStorage }
}
