import { afterEach, expect, test, vi } from 'vitest'

import { normalize_angle } from '#stage/geometry.ts'
import { StageEvents } from '#stage/stageEvents.ts'
import { StageError, StageResult } from '#stage/stageResult.ts'

afterEach(() => StageError.set_log_enabled(false))

test('an event that a listener fires reaches all its listeners before the outer one goes on', () => {
  const events = new StageEvents()
  const calls: string[] = []
  events.add_listener('a', () => {
    events.fire('b')
    calls.push('a1')
  })
  events.add_listener('a', () => calls.push('a2'))
  events.add_listener('b', () => calls.push('b1'))
  events.add_listener('b', () => calls.push('b2'))
  events.fire('a')
  expect(calls).toEqual(['b1', 'b2', 'a1', 'a2'])
})

test('a disabled bus loses what is fired, but still ends drags', () => {
  const events = new StageEvents()
  const fired = vi.fn<() => void>()
  const broken = vi.fn<(id?: string) => void>()
  events.add_listener('a', fired)
  events.add_listener('break', broken)
  events.disable()
  events.fire('a')
  events.emit_break_event('ACTOR')
  events.enable()
  expect(fired).not.toHaveBeenCalled()
  expect(broken).toHaveBeenCalledWith('ACTOR')
  expect(events.enable()?.error.message).toBe('Do not use enable more than once')
  events.fire('a')
  expect(fired).toHaveBeenCalledTimes(1)
})

test('errors are told by their type, and logged only when asked for', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const result = StageResult.error('x')
  expect(log).not.toHaveBeenCalled()
  expect(result.value).toMatchObject({ error: { message: 'x' } })
  for (const value of [undefined, null, 0, 'error_msg', {}]) {
    expect(result.is_error(value)).toBe(false)
  }
  expect(result.is_error({ type: 'error_msg' })).toBe(true)
  StageError.set_log_enabled(true)
  new StageError('y')
  expect(log.mock.calls).toEqual([['y']])
  log.mockRestore()
})

test.each([
  [180, 180],
  [-180, 180],
  [540, 180],
  [181, -179],
  [-721, -1],
])('%d degrees is the direction %d', (degrees, direction) => {
  expect((normalize_angle((degrees * Math.PI) / 180) * 180) / Math.PI).toBeCloseTo(direction)
})

test('six turns of 30 degrees point where one of 180 does', () => {
  let direction = 0
  for (let turn = 0; turn < 6; turn++) direction = normalize_angle(direction - Math.PI / 6)
  expect(direction).toBe(Math.PI)
})
