/*
 * Checks how key presses are named, which binding takes them and when they are left alone. `press`
 * tests one binding on an emitter of its own, while the later tests use scopes that hear the real
 * keyboard. A binding takes a key unless its callback returns false.
 */
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'

import type { HotkeySpec } from '#kit/hotkeys/hotkeyRegistry.ts'
import { HotkeyBinding, HotkeyScope } from '#kit/hotkeys/HotkeyScope.tsx'

import { show } from './show.ts'

/** Sends the key to a scope with one binding, and tells whether the binding took it. */
function press(keys: HotkeySpec, event: KeyboardEventInit): boolean {
  const callback = vi.fn<() => void>()
  // Scopes stay until the test ends, and `press` runs several times in one test. An emitter for
  // each call keeps the earlier ones from hearing the key.
  const emitter = new EventTarget()
  show(
    <HotkeyScope emitter={emitter}>
      <HotkeyBinding keys={keys} callback={callback} />
    </HotkeyScope>,
  )
  // `dispatchEvent` returns false when a listener has called `preventDefault`, which works only on
  // an event that is `cancelable`.
  const isUntouched = emitter.dispatchEvent(
    new KeyboardEvent('keydown', { ...event, cancelable: true }),
  )
  // The default is prevented exactly when the callback ran.
  expect(isUntouched).toBe(callback.mock.calls.length === 0)
  return !isUntouched
}

// Modifiers come first, in alphabetical order, then the key in lower case. Shift is left out, so
// Shift and Enter is `enter`. Control pressed alone counts both as modifier and as key, hence
// `control+control`.
test.each<[string, KeyboardEventInit]>([
  ['control+s', { ctrlKey: true, key: 's' }],
  ['enter', { shiftKey: true, key: 'Enter' }],
  ['alt+control+delete', { ctrlKey: true, altKey: true, key: 'Delete' }],
  ['alt+command+z', { metaKey: true, altKey: true, key: 'Z' }],
  ['control+control', { ctrlKey: true, key: 'Control' }],
])('%s is what %j is called', (keys, event) => {
  expect(press(keys, event)).toBe(true)
  // In a list one match is enough.
  expect(press([keys, 'x'], event)).toBe(true)
  expect(press('x', event)).toBe(false)
})

test.each([
  ['MacIntel', 'm'],
  ['Linux x86_64', 'l'],
  ['Win32', 'w'],
  ['FreeBSD', 'w'],
])('on %s the key is %s', (platform, key) => {
  // `FreeBSD` is in none of the known groups and falls to the Windows keys.
  vi.spyOn(navigator, 'platform', 'get').mockReturnValue(platform)
  const keys = { osx: 'm', linux: ['l'], windows: 'w' }
  // Tries all three keys, and only the one for this platform may be taken.
  expect(['m', 'l', 'w'].filter((name) => press(keys, { key: name }))).toEqual([key])
  // A spec that names no key for the platform takes nothing there.
  expect(press({ osx: 'm' }, { key: 'm' })).toBe(platform === 'MacIntel')
  // Without this the made-up platform would last into the tests that follow.
  vi.restoreAllMocks()
})

test('the first binding that does not decline takes the key, and later scopes hear nothing', async () => {
  const calls: string[] = []
  // Without a `result` the callback returns undefined, which counts as taking the key.
  const note = (name: string, result?: boolean) => () => {
    calls.push(name)
    return result
  }
  function Scopes() {
    const [isOff, setOff] = useState(false)
    return (
      <>
        <HotkeyScope>
          <HotkeyBinding keys="enter" callback={note('declines', false)} />
          <HotkeyBinding keys="enter" callback={note('takes')} disabled={isOff} />
          <HotkeyBinding keys="enter" callback={note('next')} />
        </HotkeyScope>
        <HotkeyScope>
          <HotkeyBinding keys="enter" callback={note('other scope')} />
        </HotkeyScope>
        <p onClick={() => setOff(true)}>off</p>
      </>
    )
  }
  const place = show(<Scopes />)
  await userEvent.keyboard('{Enter}')
  // `splice(0)` empties the list as it hands it over, so the second round is counted alone.
  expect(calls.splice(0)).toEqual(['declines', 'takes'])
  await userEvent.click(place.querySelector('p')!)
  await userEvent.keyboard('{Enter}')
  // With `takes` disabled the key goes on to the next binding, and the other scope still hears
  // nothing.
  expect(calls).toEqual(['declines', 'next'])
})

test.each([
  '<input>',
  '<textarea></textarea>',
  '<p contenteditable="true"></p>',
  '<p contenteditable="false" tabindex="0"></p>',
])('what is typed into %s is no hot key', async (markup) => {
  const callback = vi.fn<() => void>()
  const place = show(
    <HotkeyScope>
      <HotkeyBinding keys="a" callback={callback} />
    </HotkeyScope>,
  )
  place.insertAdjacentHTML('beforeend', markup)
  // The markup was put in at the end, after anything the scope drew, so it is the last element.
  const field = place.lastElementChild as HTMLElement
  field.focus()
  await userEvent.keyboard('a')
  expect(callback).not.toHaveBeenCalled()
  // The same key counts once the field has lost the focus, which shows that the binding itself
  // works.
  field.blur()
  await userEvent.keyboard('a')
  expect(callback).toHaveBeenCalledTimes(1)
})
