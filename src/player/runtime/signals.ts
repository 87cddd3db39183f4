// Programs leave a loop, or end, by a failure with a name of its own: it travels through the contexts
// and calls that it leaves.

const MESSAGES = {
  BREAK: 'Repetition broken!',
  CONTINUE: 'Repetition continued!',
  TERMINATE: 'Scheduler terminated!',
}

type SignalName = keyof typeof MESSAGES

export const signal = (name: SignalName) => Object.assign(new Error(MESSAGES[name]), { name })

/** Code that catches the failures of a program's callbacks passes signals on: they are no failures. */
export const isSignal = (
  failure: unknown,
  ...names: SignalName[]
): failure is Error & { name: SignalName } => {
  const name = (failure as { name?: unknown } | null | undefined)?.name
  return (names.length ? names : Object.keys(MESSAGES)).some((one) => one === name)
}
