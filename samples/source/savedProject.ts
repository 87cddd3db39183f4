/*
 * Rebuilds the editor's project format from a packaged work and hands it to readProjectJson, whose
 * result goes back to the caller. Lists become records keyed by id, and missing blocks, variables,
 * pictures or extension widgets become empty ones. Pictures pass through notUploaded on the way.
 */
import type { WorkspacesRecord } from '#editor/blocklang/workspaces/workspaceData.ts'
import { readProjectJson, type ReadProject } from '#editor/project/readProjectJson.ts'
import type { ImageFileRecord, PackagedWork } from '#work/records.ts'

/** A work made of blocks, as its author has it: the editor opens it. */
export function savedProject(title: string, work: PackagedWork): ReadProject {
  const { screenList, widgetMap, blockJsonMap = {}, variableMap = {}, version } = work
  // An id that widgetMap lacks stays as a key with an undefined value; it isn't dropped here.
  const pickWidgets = (ids: string[]) => Object.fromEntries(ids.map((id) => [id, widgetMap[id]]))
  return readProjectJson({
    title,
    version,
    screenIds: screenList.map(({ id }) => id),
    screens: Object.fromEntries(
      screenList.map((screen) => [
        screen.id,
        { ...screen, widgets: pickWidgets([...screen.widgetIds, ...screen.invisibleWidgetIds]) },
      ]),
    ),
    tamber: Object.fromEntries(
      Object.entries(blockJsonMap).map(([screenId, workspaceJson]) => [
        screenId,
        { screenId, workspaceJson, workspaceOffset: { x: 40, y: 20 } },
      ]),
    ) as WorkspacesRecord,
    imageFileList: Object.values(work.imageFileMap ?? {}).map(notUploaded),
    globalVariableList: Object.entries(variableMap).map(([id, value]) => ({
      id,
      name: id.replace('VARIABLE_', ''),
      defaultValue: value,
      value,
    })),
    unsafeExtensionWidgetList: work.unsafeExtensionWidgetList ?? [],
  })
}

/** Such a picture travels in the project, written as the editor writes it. */
function notUploaded(image: ImageFileRecord): ImageFileRecord {
  // Cuts everything up to the first comma and undoes the percent-encoding, so the address must
  // hold its SVG as percent-encoded text; a broken escape throws. Buffer then encodes that text as
  // UTF-8.
  const svg = decodeURIComponent(image.cdnUrl.replace(/^[^,]*,/, ''))
  const source = `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`
  return { ...image, cdnUrl: '', source }
}
