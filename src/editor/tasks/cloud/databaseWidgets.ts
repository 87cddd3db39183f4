// A cloud database widget names a database in the account of the work's author, who may have changed it since.
import { renameWidgetReferences } from '#editor/blocklang/references/refreshers.ts'
import { projectLoads } from '#editor/project/projectTurns.ts'
import {
  asyncUpdateCloudDbData,
  asyncUpdateProjectWidgetCommonAttribute,
  openConfirmDialog,
  openSignInDialog,
  showCommonToastInfo,
  updateEditArea,
  updateUiConfig,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { UiVisibility } from '#editor/store/enumerations.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import { selectIsAuthor, selectUserInfo, selectUserInfoFetchDone } from '#editor/store/selectors.ts'
import {
  type CloudDbDetail,
  getCloudDbListDetail,
  getCloudDbNames,
} from '#services/cloudDbAdministration.ts'
import { getCloudDbWidgets } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'

import { dropCloudWidget, takeCloudName } from './cloudWidgets.ts'

/** Blocks name these widgets as that kind. */
const FIELD_KIND = 'CLOUD_DB'

/**
 * Brings the database widgets in line with the author's databases once the user's details have
 * been fetched. The manager button is refreshed first, for others than the author too. Without a
 * signed-in user, all database widgets are dropped and the sign-in dialog opens; otherwise each
 * widget is compared with the fetched list.
 */
export async function reconcileDatabaseWidgets(): Promise<void> {
  // Until the fetch is done, a missing user can't be told from one who is signed out, and the
  // branch below would drop the widgets for no reason.
  if (!selectUserInfoFetchDone(editorStore.getState())) return
  const isProjectGone = projectLoads.follow()
  await refreshCloudDbManagerButton()
  // The databases are the author's: what others have says nothing.
  const isOver = () => isProjectGone() || !selectIsAuthor(editorStore.getState())
  // Asked again after each await, since the project or the user's role in it can change while a
  // request runs.
  if (isOver() || !getCloudDbWidgets().length) return
  if (!selectUserInfo(editorStore.getState())) {
    for (const widget of getCloudDbWidgets()) dropCloudWidget(widget, FIELD_KIND)
    const message = getEditorMessage('cloudDb.noLoginError')
    dispatchEditorAction(showCommonToastInfo({ message, type: 'info' }))
    dispatchEditorAction(openSignInDialog())
    return
  }
  const databases = await getCloudDbListDetail('dev')
  // Without an answer nothing may be compared, or every widget would look as if its database were
  // gone. An empty list does count as an answer and drops them all.
  if (!databases || isOver()) return
  compareDatabases(databases)
  dispatchEditorAction(updateEditArea())
}

/** Only who has databases sees where to manage them. */
async function refreshCloudDbManagerButton(): Promise<void> {
  const show = (cloudDBManager: UiVisibility) =>
    dispatchEditorAction(updateUiConfig({ header: { cloudDBManager } }))
  // Hidden before the request, so the button stays away while the names are on their way and when
  // none come.
  show(UiVisibility.Hide)
  if ((await getCloudDbNames())?.length) show(UiVisibility.Show)
}

function compareDatabases(databases: readonly CloudDbDetail[]): void {
  // Pairs each widget with its database by id; the database is undefined when the list no longer
  // has it.
  const widgets = getCloudDbWidgets().map((widget) => ({
    widget,
    database: databases.find(({ id }) => id === widget.attributes.cloudDbId),
  }))
  const gone = widgets.filter(({ database }) => !database)
  // This filter also does the work: followDatabase updates each widget that still has a database.
  // Replacing it with some would stop at the first changed widget and leave the rest outdated.
  const changed = widgets.filter(
    ({ widget, database }) => database && followDatabase(widget, database),
  )
  for (const { widget } of gone) dropCloudWidget(widget, FIELD_KIND)
  // One notice at most is shown, and lost databases go first. With one widget gone and two
  // changed, only the dialog opens, though both changes have been made.
  if (gone.length) {
    dispatchEditorAction(
      openConfirmDialog({
        title: getEditorMessage('cloudDb.dataRemoveTitle'),
        content: getEditorMessage('cloudDb.dataRemoveContent'),
        allowText: getEditorMessage('cloudDb.know'),
        cancelBtnVisible: false,
      }),
    )
  } else if (changed.length) {
    const message = getEditorMessage('cloudDb.dataChangeNotice')
    dispatchEditorAction(showCommonToastInfo({ message, type: 'error' }))
  }
}

/** Tells whether the widget was not as its database is. */
function followDatabase(widget: WidgetRecord, database: CloudDbDetail): boolean {
  const { id, title, attributes } = widget
  const isRenamed = title !== database.name
  if (isRenamed) {
    // takeCloudName changes the widget alone, so the blocks that show its name need the call after
    // it.
    takeCloudName(widget, database.name)
    renameWidgetReferences(id, database.name, FIELD_KIND)
  }
  const hasOtherKey = attributes.primaryKey !== database.primary_column
  if (hasOtherKey) {
    const key = database.primary_column
    dispatchEditorAction(asyncUpdateProjectWidgetCommonAttribute(id, 'primaryKey', key, false))
  }
  const { columns } = database
  // Compares the contents as text, since the two arrays are different objects. The order counts:
  // the same columns in another order are taken as a change.
  const hasOtherColumns = JSON.stringify(attributes.columns) !== JSON.stringify(columns)
  // The update names the database and not the widget, unlike the two above.
  if (hasOtherColumns) dispatchEditorAction(asyncUpdateCloudDbData(database.id, columns))
  return isRenamed || hasOtherKey || hasOtherColumns
}
