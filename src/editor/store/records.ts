// What the editor's state is made of: plain read-only records.
import type { CloudColumn, CloudTableRow } from '#services/cloudDbClient.ts'
import type { CloudDictKey } from '#services/cloudSpaceClient.ts'
import type { ScreenRecord } from '#work/records.ts'

import type { EditPermission, ProjectSourceTag } from './enumerations.ts'

export type { CloudColumn, CloudDictKey, CloudTableRow }

/** A variable, a list or a dictionary. */
export interface VariableRecord {
  readonly id: string
  readonly name: string
  readonly defaultValue: unknown
  readonly value: unknown
}

/** A screen of a project that can be edited. Stored ones may have keys that we don't know. */
export interface ProjectScreen extends ScreenRecord {
  blocksXML: string
  /** A picture of the screen: a data address until it is uploaded. */
  snapshot: string
  primitiveVariables: readonly VariableRecord[]
  arrayVariables: readonly VariableRecord[]
  objectVariables: readonly VariableRecord[]
  broadcasts: readonly string[]
}

export interface UserInfo {
  readonly id: number | string
  readonly nickname: string
  readonly avatar_url?: string
}

/** A video lesson, with the project that it begins with. */
export interface CourseListItem {
  readonly id: number | string
  readonly gif: string
  readonly preview: string
  readonly title: string
  readonly kzbUrl: string
  readonly videoUrl: string
  readonly courseIntro: string
}

/** A finished work to build on. */
export interface TemplateListItem {
  readonly id: string
  readonly name: string
  readonly gif: string
  readonly image: string
  readonly kzbUrl: string
}

/** An extension widget that the user has in the catalogue. */
export interface UserWidget {
  readonly id: number
  readonly type: string
  readonly widgetName: string
  readonly icon: string
  readonly cdnUrl: string
  readonly isInvisibleWidget: boolean
}

export interface ConsoleMessage {
  readonly type: 'lintError' | 'warning' | 'error' | 'customError'
  readonly screenId?: string
  readonly blockId?: string
  readonly message: string
}

export interface ProjectSource {
  readonly tag: ProjectSourceTag
  readonly id: string
}

export interface CloudTable {
  readonly id: number | string
  readonly name?: string
  readonly columns: readonly CloudColumn[]
}

export interface CooperationUser {
  readonly id: number | string
  readonly is_author?: boolean
  readonly nickname?: string
  readonly avatar_url?: string
  readonly edit_permission?: EditPermission
}

/** What a co-editor works on. */
export interface UserFocusInfo {
  /** -1 when nobody is signed in there. */
  readonly userId: number | string
  readonly path: { readonly id: string; readonly screenId: string; readonly type: string }
}

/** Something that one may follow while the work plays. */
export interface DataWatchEntry {
  /** "PRIMITIVE", "LIST", "DICT", or the type of a widget that holds data. */
  readonly type: string
  readonly isFold: boolean
  /** "GLOBAL" for what belongs to the whole work. */
  readonly screenId: string
  readonly isWatching: boolean
  readonly selected: boolean
  readonly id: string
  readonly name: string
  readonly defaultValue: unknown
  readonly value: unknown
}
