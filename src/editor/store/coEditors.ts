/*
 * Keeps the state of working on a project together with others: the invitation links, who takes
 * part and who is online, their colours and focus, and how far this editor and the co-editing
 * service are apart. Each case replaces one field, except for the reset, which puts the whole
 * slice back. Lists that arrive as plain data are turned into immutable ones on the way in.
 */
import { List } from 'immutable'

import type { CoEditorActions } from './actions/otherSliceActions.ts'
import type { CooperationUser, UserFocusInfo } from './records.ts'
import { setField } from './setField.ts'
import { createSliceReducer } from './sliceReducer.ts'

const initialState = {
  editorInviteUrl: '',
  readOnlyInviteUrl: '',
  cooperationUserList: List<CooperationUser>(),
  onlineCooperationUserList: List<CooperationUser>(),
  userFocusOTInfoList: List<UserFocusInfo>(),
  onlineCooperationUserColorRecord: {} as Readonly<Record<string, string>>,
  isAuthor: true,
  collWorkId: null as string | null,
  /** What one has done and the co-editing service doesn't know yet. */
  hasUnsentChanges: false,
  /** Others may have changed the work since the service was last heard. */
  isBehind: false,
}
type CoEditorsState = Readonly<typeof initialState>

export const coEditorsReducer = createSliceReducer<CoEditorsState, CoEditorActions>(
  () => initialState,
  {
    // Resets everything at once, so isAuthor is true again until SET_IS_AUTHOR says otherwise, and
    // the links and the work id are gone.
    INITIAL_OT_STATE: () => initialState,
    // The sort is stable: the author moves to the front and the others keep the order they came
    // in. Users b, a (author), c become a, b, c.
    UPDATE_COOPERATION_USER_LIST: (state, { list }) =>
      setField(
        state,
        'cooperationUserList',
        List(list).sortBy((user) => (user.is_author ? 0 : 1)),
      ),
    UPDATE_ONLINE_COOPERATION_USER_LIST: (state, { list }) =>
      setField(state, 'onlineCooperationUserList', List(list)),
    SET_EDIT_COOPERATION_INVITATION_URL: (state, { url }) =>
      setField(state, 'editorInviteUrl', url),
    SET_READONLY_COOPERATION_INVITATION_URL: (state, { url }) =>
      setField(state, 'readOnlyInviteUrl', url),
    SET_IS_AUTHOR: (state, { isAuthor }) => setField(state, 'isAuthor', isAuthor),
    SET_COLL_WORK_ID: (state, { id }) => setField(state, 'collWorkId', id),
    SET_HAS_UNSENT_CHANGES: (state, hasUnsentChanges) =>
      setField(state, 'hasUnsentChanges', hasUnsentChanges),
    SET_IS_BEHIND: (state, isBehind) => setField(state, 'isBehind', isBehind),
    UPDATE_USER_FOCUS_OT_INFO_LIST: (state, { list }) =>
      setField(state, 'userFocusOTInfoList', list),
    // Stores a copy, so a caller that later adds a colour to its own object doesn't change the
    // state unnoticed.
    UPDATE_ONLINE_COOPERATION_USER_COLOR_RECORD: (state, { colors }) =>
      setField(state, 'onlineCooperationUserColorRecord', { ...colors }),
  },
)
