import type { Reducer } from 'redux'

import { hasOwn } from '#base/values.ts'

/** One case for each action type of the slice: the compiler finds a missing one. */
type SliceCases<State, Actions> = {
  [Type in keyof Actions]: (state: State, payload: Actions[Type]) => State
}

/** The initial state is made when the store is. */
export const createSliceReducer =
  <State, Actions>(getInitial: () => State, cases: SliceCases<State, Actions>): Reducer<State> =>
  (state = getInitial(), action) =>
    hasOwn(cases, action.type)
      ? cases[action.type as keyof Actions](
          state,
          (action as { payload?: unknown }).payload as Actions[keyof Actions],
        )
      : state
