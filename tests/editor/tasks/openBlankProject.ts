import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { editorRootTask } from '#editor/editorRootTask.ts'
import { registerBlockLanguage } from '#editor/registerBlockLanguage.ts'
import type { EditorAction } from '#editor/store/actions/editorActions.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import type { ProjectScreen } from '#editor/store/records.ts'
import { getComponent, registerComponents, WidgetCategory } from '#work/componentRegistry.ts'
import { loadEditorWidgetMap } from '#work/editorWidgetMap.ts'

registerBlockLanguage()
editorRootTask()

export const getProject = () => editorStore.getState().project

/** A project with these screens, the first of them on show. */
export function openBlankProject(...titles: string[]): ProjectScreen[] {
  const screens = titles.map(createScreenRecord)
  const lists = { globalVariableList: [], globalArrayList: [], globalObjectList: [] }
  loadEditorWidgetMap({})
  const project = { title: '', screens, ...lists, globalWidgetIds: [] }
  dispatchEditorAction({ type: 'REPLACE_PROJECT', payload: { project } })
  dispatchEditorAction({ type: 'CLEAR_DATA_WATCH_VALUE', payload: true })
  workspaceManager.replaceWorkspaces(
    Object.fromEntries(screens.map(({ id }) => [id, { screenId: id } as never])),
  )
  act('ASYNC_SET_PROJECT_CURRENT_SCREEN_INDEX', { index: 0 })
  return screens
}

export const act = <Type extends EditorAction['type']>(
  type: Type,
  payload: Extract<EditorAction, { type: Type }>['payload'],
) => dispatchEditorAction({ type, payload } as EditorAction)

/** Lets the editor offer a type that it can only open else. */
export function offerWidgetType(
  type: string,
  { isInvisibleWidget = false, isGlobalWidget = false, attributes = {} } = {},
): void {
  registerComponents(WidgetCategory.UI, [
    {
      ...getComponent('CANVAS_WIDGET')!,
      type,
      isInvisibleWidget,
      widget: { isGlobalWidget, attributes },
    },
  ])
}

/** What co-editors are told from now on: the operation, then what it is about. */
export function listenAsCoEditor(): unknown[][] {
  const told: unknown[][] = []
  const operations = new Proxy(
    {},
    {
      get:
        (_, name) =>
        (...values: unknown[]) =>
          void told.push([name, ...values]),
    },
  )
  const area = { clientOp: operations, emit: operations }
  const names = [
    'projectOt',
    'tamber',
    'widget',
    'globalWidget',
    'screen',
    'extensionWidget',
    'primitiveVariables',
    'arrayVariables',
    'objectVariables',
    'broadcasts',
    'imageFileList',
    'soundFileList',
    'iconFileList',
  ]
  Object.assign(oTHelper, Object.fromEntries(names.map((name) => [name, area])))
  return told
}
