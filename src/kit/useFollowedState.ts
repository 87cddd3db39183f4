import { useState } from 'react'

/** A state of its own that takes each new value of the property. */
export function useFollowedState<Value>(given: Value, initial = given) {
  const [state, setState] = useState(initial)
  const [followed, setFollowed] = useState(given)
  // By `===` NaN differs from itself: the page would be drawn anew for ever.
  if (!Object.is(given, followed)) {
    setFollowed(given)
    if (given !== undefined) setState(given)
  }
  return [state, setState] as const
}
