/*
 * Times 100,000 awaited statements, once with the player's operations and once with a
 * `withContextAsync` that just calls the body.
 */
import * as Tovi from '#player/operations.ts'
import { AsyncScheduler, generateAsyncScheduler } from '#player/runtime/scheduler.ts'

import { timed, type Comparison } from '../comparison.ts'

const STATEMENTS = 100_000

const context = '{"blockId":"b1","blockType":"text_set_content","screenId":"SCREEN_1"}'
const statement = `await Tovi.withContextAsync(async ()=> {  count++;\n }, ${context}); \n`
/**
 * Ten copies of the statement in 10,000 passes make the 100,000.
 */
const program = `return async function() { let count = 0; for (let i = 0; i < ${STATEMENTS / 10}; i++) {\n${statement.repeat(10)}} return count; }`

function run(operations: object) {
  // oxlint-disable-next-line typescript/no-implied-eval -- programs are text
  const start = new Function('Tovi', 'ToviExtension', 'asyncScheduler', 'AsyncScheduler', program)
  // The outer call only hands in the names and gives back the async function inside, so `timed`
  // measures that one and not the making of the outer function.
  return timed(start(operations, {}, generateAsyncScheduler(), AsyncScheduler))
}

export const statements: Comparison = {
  what: `${STATEMENTS.toLocaleString('en')} statements of a program`,
  against: 'the same text, the context left out',
  wanted: 2.5,
  ours: () => run(Tovi),
  bare: () => run({ withContextAsync: (body: () => Promise<unknown>) => body() }),
}
