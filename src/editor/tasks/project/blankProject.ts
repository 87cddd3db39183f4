/*
 * Builds the JSON of a fresh project in the given language, in the form that loading a saved
 * project expects.
 */
import { getMessage } from '#base/messages.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { PROJECT_VERSION } from '#work/migrateWidgets.ts'

/** A saved project with one empty screen. */
export function createNewProjectJson(language: string): object {
  // Its id has to agree in `screens`, `screenIds` and `tamber`, so the record is made once and
  // reused.
  const screen = createScreenRecord(getMessage(language, 'defaultScreenTitle') ?? '')
  return {
    title: getMessage(language, 'newProjectTitle'),
    version: PROJECT_VERSION,
    screens: { [screen.id]: { ...screen, widgets: {} } },
    screenIds: [screen.id],
    tamber: {
      [screen.id]: {
        screenId: screen.id,
        workspaceJson: { blocks: {}, connections: {}, comments: {} },
        workspaceOffset: { x: 0, y: 0 },
      },
    },
    imageFileList: [],
    globalVariableList: [],
    globalArrayList: [],
    globalObjectList: [],
  }
}
