// What the flyout shows for the rows of screens and widgets.
import { trackEvent } from '#base/analytics.ts'
import { editorStore } from '#editor/store/editorStore.ts'
import { selectCurrentScreen, selectOtCollWorkId } from '#editor/store/selectors.ts'
import { getWidgetDisplayTitle } from '#work/widgetDisplayTitle.ts'

import { getBlockCategoryMap, getBlockTemplate } from '../blockConfigs.ts'
import { getEditorWorkspace } from '../workspaces/editorWorkspace.ts'
import { getToolboxCategoryText } from './categories.ts'
import { parseElements } from './toolboxManager.ts'

/** The row that was picked last: widgets of one type share a callback. */
let selectedCategoryName = ''

export const registerWidgetCategoryCallbacks = (): void =>
  Object.keys(getBlockCategoryMap()).forEach(registerWidgetCategoryCallback)

/** For one type of widget; before there is a workspace nothing happens. */
export function registerWidgetCategoryCallback(kind: string): void {
  const workspace = getEditorWorkspace()
  workspace?.register_toolbox_category_callback(kind, () =>
    selectedCategoryName ? buildCategoryElements(kind, selectedCategoryName, false) : [],
  )
  workspace?.register_toolbox_category_callback(`ANY_${kind}`, () =>
    buildCategoryElements(kind, '', true),
  )
}

const buildCategoryElements = (kind: string, selected: string, isAny: boolean): Element[] =>
  parseElements(getBlockTemplate(kind, selected, isAny))

/** Called before the flyout opens for the row. */
export function selectBlockCategory(name: string): void {
  selectedCategoryName = name
  const state = editorStore.getState()
  const screen = selectCurrentScreen(state)
  trackEvent('BlockCategoryClick', {
    isCooperation: Boolean(selectOtCollWorkId(state)),
    screenId: screen?.id ?? '',
    screenName: screen?.title ?? '',
    blockCategory: getWidgetDisplayTitle(name) || getToolboxCategoryText(name),
  })
}
