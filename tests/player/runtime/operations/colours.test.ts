import { expect, test, vi } from 'vitest'

import { runProgram } from '../../openWork.ts'

test('a colour can be taken apart, and what is none gives an empty list', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  expect(runProgram('return Tovi.hexToHsva(Tovi.getColorHsva(120, 100, 100, 100))')).toEqual([
    120, 100, 100, 100,
  ])
  expect(runProgram("return Tovi.hexToHsva('no colour')")).toEqual([])
  expect(error).toHaveBeenCalledOnce()
})
