import { useState } from 'react'

/** A state of its own that takes each new value of the property. */
export function useFollowedState<Value>(given: Value, initial = given) {
  const [state, setState] = useState(initial)
  const [followed, setFollowed] = useState(given)
  // NaN differs from itself: that would never end.
  if (!Object.is(given, followed)) {
    setFollowed(given)
    if (given !== undefined) setState(given)
  }
  return [state, setState] as const
}
