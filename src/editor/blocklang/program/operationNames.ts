import type * as Tovi from '#player/operations.ts'

type Grouped<Group extends 'brightness' | 'device'> = `${Group}.${keyof (typeof Tovi)[Group] &
  string}`

/** What programs call of `Tovi`: a misspelt name is a type error. */
export type OperationName = keyof typeof Tovi | Grouped<'brightness'> | Grouped<'device'>

export type SchedulerCall = `asyncScheduler.${keyof Tovi.AsyncScheduler}`
