// Who else edits the work: their rights, and their colours.
import {
  asyncUpdateOnlineCooperationUserList,
  setCollAutoSave,
  setProjectEditPermission,
  showCommonToastInfo,
  updateCooperationUserList,
  updateOnlineCooperationUserColorRecord,
  updateOnlineCooperationUserList,
  updateUserFocusOtInfoList,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { EditPermission } from '#editor/store/enumerations.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import type { CooperationUser, UserFocusInfo } from '#editor/store/records.ts'

type Id = number | string
type ColorRecord = Readonly<Record<string, string>>

export type CoEditCustomEvent =
  | { type: 'USER_FOCUS'; data: UserFocusInfo }
  | { type: 'USER_COLORS'; data: ColorRecord }
  | { type: 'CLOUD_DATABASE'; data: CloudDatabaseEvent }
  | { type: 'WORK_SAVED'; data: { revision: number } }
  | { type: 'WORK_SAVED_IN_PART'; data: object }

interface CloudDatabaseEvent {
  type: 'CHANGE_NAME' | 'ADD_DOC' | 'INITIAL' | 'REPLACE_DATA'
  id?: Id
  name?: string
  fields?: unknown
}

/** What co-editors tell each other beside the document. */
export interface CustomEventArea {
  emit: {
    /** Without an id nothing is focused. */
    focusItem(type: string, id?: string): void
    userColors(colors: ColorRecord): void
    cloudDb(type: CloudDatabaseEvent['type'], id: Id, name: string, fields: unknown): void
  }
  accept(event: CoEditCustomEvent): void
}

export interface OnlineUser {
  id: number
}

const coEditUserColors = [
  '#FF6A3A',
  '#5B81FD',
  '#FFEC3D',
  '#73D13D',
  '#F759AB',
  '#FFA332',
  '#3BA7FF',
  '#F9CC37',
  '#5AB45B',
  '#FF85C0',
  '#BAE637',
  '#FF4D4F',
  '#36CFC9',
  '#82778C',
]
const COLOR_OF_ALL_OTHERS = '#9C90A8'

export function handleServerUserStatusChanged(
  users: readonly OnlineUser[],
  customEvent: CustomEventArea | undefined,
): void {
  const colors = Object.fromEntries(
    users.map(({ id }, index) => [id, coEditUserColors[index] ?? COLOR_OF_ALL_OTHERS]),
  )
  customEvent?.emit.userColors(colors)
  dispatchEditorAction(updateOnlineCooperationUserColorRecord(colors))

  const isOnline = ({ userId }: UserFocusInfo) => users.some(({ id }) => id === userId)
  const list = editorStore.getState().oTState.userFocusOTInfoList.filter(isOnline)
  dispatchEditorAction(updateUserFocusOtInfoList(list))
  dispatchEditorAction(asyncUpdateOnlineCooperationUserList(users))
  customEvent?.emit.focusItem('widget')
}

/** During a break nobody knows who else is there. */
export function forgetOthers(): void {
  const { common, oTState } = editorStore.getState()
  const oneself = oTState.onlineCooperationUserList.filter(({ id }) => id === common.userInfo?.id)
  dispatchEditorAction(updateOnlineCooperationUserList(oneself.toArray()))
  dispatchEditorAction(updateUserFocusOtInfoList(oTState.userFocusOTInfoList.clear()))
}

export function handleUserCountChange(
  users: readonly (Omit<CooperationUser, 'id'> & { coll_user_id: Id })[],
): void {
  const list = users.map(({ coll_user_id, nickname, avatar_url, is_author, edit_permission }) => ({
    id: coll_user_id,
    nickname,
    avatar_url,
    is_author,
    edit_permission,
  }))
  dispatchEditorAction(updateCooperationUserList(list))
}

export interface PermissionChange {
  edit_permission: EditPermission
  coll_user_id: Id
}

export function handleUserPermissionChange({
  edit_permission,
  coll_user_id,
}: PermissionChange): void {
  const { common, oTState } = editorStore.getState()
  if (coll_user_id === common.userInfo?.id) {
    const isReadOnly = edit_permission === EditPermission.ReadOnly
    const key = isReadOnly ? 'OT.permissionChangeToReadOnly' : 'OT.permissionChangeToEdit'
    dispatchEditorAction(showCommonToastInfo({ message: getEditorMessage(key), duration: 2000 }))
    const permission = isReadOnly ? EditPermission.ReadOnly : EditPermission.Edit
    dispatchEditorAction(setProjectEditPermission(permission))
  }
  const list = Array.from(oTState.cooperationUserList, (user) =>
    user.id === coll_user_id ? { ...user, edit_permission } : user,
  )
  dispatchEditorAction(updateCooperationUserList(list))
}

export function handleSetCollAutoSave(): void {
  dispatchEditorAction(setCollAutoSave(true))
}
