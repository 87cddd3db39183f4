import { expect, test, vi } from 'vitest'

import { answerOf, runProgram, watchLog } from '../../openWork.ts'

test.each([
  ["'ADD', 0.1, 0.2", 0.3],
  ["'MINUS', 100.3, 100", 0.3],
  ["'MULTIPLY', 1.1, 3", 3.3],
  ["'DIVIDE', 0.3, 0.1", 3],
  ["'DIVIDE', 1, 3", 1 / 3],
  ["'POWER', 1.1, 2", 1.21],
  ["'POWER', 2, 0.5", Math.SQRT2],
  // Twenty digits would not be enough.
  ["'ADD', 9007199254740992, 1.0000000000000002", 9007199254740994],
  ["'MULTIPLY', 0, -5", -0],
  ["'DIVIDE', 1, -0", -Infinity],
  ["'DIVIDE', 'x', 0", NaN],
  ["'ADD', 1, '2'", '12'],
  ["'ADD', '2', '3'", '23'],
  ["'MODULO', 1, 2", undefined],
])('mathOperation(%s) gives %j', (args, result) => {
  const log = watchLog()
  expect(answerOf(`mathOperation(${args})`)).toBe(result)
  expect(log).toEqual([])
})

test.each([
  ["'ADD', true, 1", 'additionArgumentTypeError'],
  ["'MINUS', '5', 1", 'operationArgumentTypeError'],
  // Only the number 0 divides without a word.
  ["'DIVIDE', 5, '0'", 'operationArgumentTypeError'],
])('mathOperation(%s) tells the author %s', (args, messageId) => {
  const log = watchLog()
  expect(answerOf(`mathOperation(${args})`)).toBeUndefined()
  expect(log).toMatchObject([{ type: 'error', message: `%{TOVI_player/${messageId}}` }])
})

test('random numbers include both bounds, whichever comes first', () => {
  const random = vi.spyOn(Math, 'random').mockReturnValue(0.999)
  expect(answerOf('getRandomInteger(5, 0)')).toBe(5)
  expect(answerOf('getRandomInteger(1.4, 1.6)')).toBe(2)
  random.mockReturnValue(0.05)
  expect(answerOf('getRandomInteger(0, 5)')).toBe(0)
})

test.each([
  ["determineNumberType('EVEN', -4)", true],
  ["determineNumberType('ODD', -3)", true],
  ["determineNumberType('ODD', 3.5)", false],
  ["determineNumberType('WHOLE', '3')", false],
  ["determineNumberType('PRIME', 2)", true],
  ["determineNumberType('PRIME', 97)", true],
  ["determineNumberType('PRIME', 49)", false],
  ["determineNumberType('PRIME', 1)", false],
  ['remainderOperation(-7, 3)', -1],
  ['checkDivisibility(9, 0)', false],
  ["logicOperation('AND', 0, 'x')", 0],
  ["logicOperation('OR', '', 5)", 5],
  ["complexMathOperation('LOG10', 1000)", 2.9999999999999996],
  ["complexMathOperation('ROOT', -Infinity)", Infinity],
  ["mathTrig('SIN', 30)", 0.5],
  ["mathTrig('ACOS', 0.5)", 60],
  ["mathRound('ROUND', -2.5)", -2],
  ["calculateMathExpression('1+2')", 3],
  ["calculateMathExpression('100.1*3-(0.1+0.2)')", 300],
  ["calculateMathExpression('3--2')", 5],
  ["calculateMathExpression('23!!')", Infinity],
  ["calculateMathExpression('99999999999P99999999998')", Infinity],
  ["calculateMathExpression('99999999999C9999999999')", Infinity],
  ["calculateMathExpression('99999999999999999P2')", 1e34],
  ["calculateMathExpression('5P200')", 0],
  ["calculateMathExpression('49C6')", 13983816],
  ["calculateMathExpression('Sigma(1,100000,n)')", 5000050000],
  ["calculateMathExpression('Sigma(1,99999999999,n)')", NaN],
  ['calculateMathExpression(Tovi.concatStrings(0.0000001, "+1"))', 1.0000001],
  ['calculateMathExpression(Tovi.concatStrings("2*", 1.5e21, "/", 1e21))', 3],
  ["calculateMathExpression('2e+1')", 2 * Math.E + 1],
  ["calculateMathExpression('alert(1)')", NaN],
])('%s gives %j', (call, result) => {
  expect(answerOf(call)).toBe(result)
})

test.each([
  ['EQ', '1, "1"', false],
  ['EQ', 'NaN, NaN', true],
  ['EQ', String.raw`'\u095C', '\u0921\u093C'`, true],
  ['NEQ', String.raw`'\u095C', '\u0921\u093C'`, false],
  ['EQ', '0, -0', true],
  ['EQ', 'null, undefined', false],
  ['EQ', '[1, { a: [2], b: 3 }], [1, { b: 3, a: [2] }]', true],
  ['EQ', '{ a: undefined }, { b: undefined }', false],
  ['EQ', '[], {}', false],
  ['NEQ', '[1, 2], [1]', true],
  ['LT', '"10", "9"', true],
  ['LT', '"10", 9', false],
  ['LT', 'true, 0', false],
  ['GTE', '"abc", 1', false],
  ['LT', '[1, 2], "1,3"', true],
  ['LIKE', '1, 1', undefined],
])('%s of %s is %j', (operator, values, result) => {
  expect(answerOf(`compareNumbers('${operator}', ${values})`)).toBe(result)
})

test('lists that hold themselves can be compared', () => {
  expect(
    runProgram(`
      const [a, b, c] = [[1], [1], [2]]
      for (const list of [a, b, c]) list.push(list)
      return [Tovi.compareNumbers('EQ', a, b), Tovi.compareNumbers('EQ', a, c)]`),
  ).toEqual([true, false])
})
