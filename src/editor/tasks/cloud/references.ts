// The service knows what each work uses in the cloud: those who build it with its author may use that, too.
import {
  appendInitialRefDictIds,
  appendInitialRefTableIds,
  removeInitialRefDictIds,
  removeInitialRefTableIds,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction } from '#editor/store/editorStore.ts'
import {
  findMissingCloudDictIds,
  findMissingCloudTableIds,
  findUnusedCloudDictIds,
  findUnusedCloudTableIds,
} from '#editor/store/widgets/cloudReferences.ts'
import { addCloudDbReference } from '#services/cloudDbAdministration.ts'
import {
  addCloudDictReferences,
  addCloudTableReferences,
  removeCloudDictReferences,
  removeCloudTableReferences,
} from '#services/cloudSpaceClient.ts'
import { getCloudDbWidgets } from '#work/editorWidgetMap.ts'

type Id = number | string

/** Tells the service what has changed. What fails is told with the next save. */
export async function syncCloudReferences(workId: string): Promise<void> {
  // Goes out in full with each call: this entry has no note, so the store isn't told which
  // databases the service already knows.
  const databaseIds = getCloudDbWidgets().map(({ attributes }) => attributes.cloudDbId as Id)
  // The loop calls each tell with the work's id first, but addCloudDbReference wants the ids
  // first.
  const addDatabases = (_: string, ids: Id[]) => addCloudDbReference(ids, workId)
  const changes = [
    { ids: databaseIds, tell: addDatabases },
    {
      ids: findMissingCloudDictIds(),
      tell: addCloudDictReferences,
      note: appendInitialRefDictIds,
    },
    {
      ids: findUnusedCloudDictIds(),
      tell: removeCloudDictReferences,
      note: removeInitialRefDictIds,
    },
    {
      ids: findMissingCloudTableIds(),
      tell: addCloudTableReferences,
      note: appendInitialRefTableIds,
    },
    {
      ids: findUnusedCloudTableIds(),
      tell: removeCloudTableReferences,
      note: removeInitialRefTableIds,
    },
  ]
  // One request after another, each with its own catch, so a refusal of the tables doesn't undo or
  // hold up the dictionaries. An empty list costs no request.
  for (const { ids, tell, note } of changes) {
    if (!ids.length) continue
    try {
      await tell(workId, ids)
      // Only after the service has agreed: noted earlier, a failed change would count as told in
      // the store's lists of initial references.
      if (note) dispatchEditorAction(note(ids))
    } catch (error) {
      // The error ends here, so a caller that awaits the sync isn't stopped by it.
      console.error(error)
    }
  }
}
