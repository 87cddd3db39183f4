import { useState } from 'react'

/** A state of its own that takes each new value of the property. */
export function useFollowedState<Value>(given: Value, initial = given) {
  const [state, setState] = useState(initial)
  const [followed, setFollowed] = useState(given)
  if (given !== followed) {
    setFollowed(given)
    if (given !== undefined) setState(given)
  }
  return [state, setState] as const
}
