// A whole editor without a page, for one of several people who edit a work. Each needs modules of its own.
import type { Doc } from 'ot-json1'

import { copyAsJson } from '#base/deepValues.ts'
import { mapValues } from '#base/records.ts'
import { tamberOTAdapter } from '#editor/coedit/blocks/binding.ts'
import { mendBlocks, visibleBlocks, withMendedBlocks } from '#editor/coedit/blocks/screenBlocks.ts'
import { changes } from '#editor/coedit/changes.ts'
import type { Connection } from '#editor/coedit/coeditSocket.ts'
import { listComponents } from '#editor/coedit/operations.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { coEditSession } from '#editor/coedit/session.ts'
import { type ProjectDocument, serializeCoEditDocument } from '#editor/project/savedProject.ts'
import { serializeScreen } from '#editor/project/savedScreens.ts'
import { dispatchAndWait, editorStore, editorTasks } from '#editor/store/editorStore.ts'
import { cloneScreenWidget } from '#editor/store/widgets/cloneScreenWidget.ts'
import {
  findFreeImageId,
  loadImageFileList,
  setImageFileUrl,
} from '#editor/store/widgets/imageFiles.ts'
import { storeWidgetRecord } from '#editor/tasks/widgets/storeWidgetRecord.ts'
import { editorImageFileList, editorWidgetMap } from '#work/editorWidgetMap.ts'
import { isListViewer } from '#work/listViewerTemplates.ts'
import type { ImageFileRecord, WidgetRecord } from '#work/records.ts'
import { getUniqueFileName, getUniqueName } from '#work/uniqueNames.ts'
import { ListViewerTemplate } from '#work/widgetTypes.ts'

import type { Dice } from '../../dice.ts'
import { act, getProject, offerWidgetType, openBlankProject } from '../tasks/openBlankProject.ts'

/**
 * The types that the random insert task puts straight on a screen. Actors and brushes are missing
 * here because a task of their own puts them into a canvas.
 */
const TYPES = [
  'AUDIO_WIDGET',
  'NEW_BUTTON_WIDGET',
  'CANVAS_WIDGET',
  'NEW_LIST_VIEWER_WIDGET',
  'TIMER_WIDGET',
  'TABLE_DATA_WIDGET',
]
const templates = Object.values(ListViewerTemplate)
for (const type of ['ACTOR_WIDGET', 'BRUSH_WIDGET', 'TEXT_WIDGET', 'AUDIO_WIDGET']) {
  offerWidgetType(type)
}
// An offered list viewer starts with the fourth template and no data source. Random tasks later
// choose among all templates and set the source to the id of a table.
offerWidgetType('NEW_LIST_VIEWER_WIDGET', {
  attributes: { templateType: templates[3], dataSource: '' },
})
offerWidgetType('TIMER_WIDGET', { isInvisibleWidget: true })
offerWidgetType('NEW_LOCAL_STORAGE_WIDGET', { isInvisibleWidget: true, isGlobalWidget: true })
offerWidgetType('CLOUD_DB_WIDGET', { isInvisibleWidget: true, isGlobalWidget: true })
offerWidgetType('CLOUD_STORAGE_WIDGET', { isGlobalWidget: true })
offerWidgetType('TABLE_DATA_WIDGET', { isInvisibleWidget: true, isGlobalWidget: true })

// These tasks ask the cloud.
for (const type of [
  'ASYNC_CHECK_WIDGET_DATA_SOURCES_VALID',
  'ASYNC_INITIAL_CLOUD_DB_DATA',
  'ASYNC_INITIAL_CLOUD_DB_WIDGET',
]) {
  editorTasks.set(type, () => {})
}

/** Widgets whose values in the cloud somebody else has changed. */
export const fetchedWidgetIds: string[] = []
// Notes the widget's id instead of asking the cloud, so that a test can read which widgets would
// have fetched. The void keeps the new length of the array from becoming the task's result.
editorTasks.set(
  'ASYNC_FETCH_CLOUD_DATABASE_FIELDS',
  ({ payload }: { payload: { widgetId: string } }) => void fetchedWidgetIds.push(payload.widgetId),
)

export { act, coEditSession, getProject }

export const findWidgets = (type: string): WidgetRecord[] =>
  [...editorWidgetMap.values()].filter((widget) => widget.type === type)

/** A copy of the widget that stands nowhere yet. */
export const cloneWidget = (id: string): WidgetRecord =>
  cloneScreenWidget(id, [...getProject().screens.first()!.widgetIds])!

/**
 * Besides opening a blank project, empties the lists of pictures, sounds, icons and cloud data one
 * by one, so that entries of a work opened earlier in the same modules don't carry over.
 */
export function openProject(): void {
  act('CLEAR_PROJECT', undefined)
  openBlankProject('首页')
  loadImageFileList([])
  act('REPLACE_SOUND_RESOURCE', { soundFileList: [] })
  act('REPLACE_ICON_RESOURCE', { iconFileList: [] })
  act('UPDATE_CLOUD_SPACE_DICT_LIST', [])
  act('UPDATE_CLOUD_SPACE_TABLE_LIST', [])
}

/**
 * Puts the widget into the work here, then hands it to the co-editing helper. While the helper has
 * no globalWidget part, the change stays local.
 */
export function addGlobalWidget(widget: WidgetRecord): void {
  storeWidgetRecord(widget)
  oTHelper.globalWidget?.clientOp.add(widget)
}

/** As at the end of an upload. */
export function setAddress(image: ImageFileRecord, cdnUrl: string): void {
  image.cdnUrl = cdnUrl
  // A picture in a group has its address in two places, its own record and the group's. The check
  // looks at groupId alone because index 0 is a valid place in a group.
  if (image.groupId) setImageFileUrl(image.groupId, image.groupImageIndex!, cdnUrl)
  oTHelper.imageFileList?.clientOp.replaceImageFileCdnUrl(image.id, cdnUrl)
}

/**
 * Hands the session its helpers and the way to connect before init runs. Every editor passes the
 * same work id, so editors on one service meet in one work. The promise of init isn't awaited:
 * callers have to wait for the session by other means.
 */
export function share(connect: () => Connection, options?: { isOpen: boolean }): void {
  coEditSession.handIn({ oTHelper, tamberOTAdapter, connect })
  void coEditSession.init('1', options)
}

/** To an earlier version of the open work. */
export async function goBack(version: Doc): Promise<void> {
  // The import has to finish before forceSetDoc runs. This needs a session that already has a
  // client: the exclamation mark only quiets the type checker, and without a client the call would
  // throw after the import has already changed the work here.
  const json = withMendedBlocks(version)
  await dispatchAndWait({ type: 'IMPORT_PROJECT_FROM_TO_DOC', payload: { json } })
  await coEditSession.client!.forceSetDoc()
}

export const getPageState = () => editorStore.getState().common
export const hasUnsentChanges = () => editorStore.getState().oTState.hasUnsentChanges
/**
 * Pictures first, then sounds, in a new array. Icons are not among them.
 */
export const getFiles = () => [
  ...editorImageFileList,
  ...editorStore.getState().resource.soundFileList,
]

/**
 * The work as the editor's own state gives it. It passes through the same filter as getShared, so
 * a test can compare the two directly.
 */
export const getShown = async (): Promise<unknown> =>
  withoutDifferences(await serializeCoEditDocument())
/**
 * The work as the co-editing session holds it, read at once and without waiting.
 */
export const getShared = (): unknown =>
  withoutDifferences(coEditSession.getDoc() as unknown as ProjectDocument)

/** Leaves out what each editor has for itself, and blocks that come after their screen has gone. */
const withoutDifferences = ({ tamber, ...project }: ProjectDocument): unknown => {
  // With blocks for S1 and S2 but only S1 among the screens, the blocks of S2 are dropped.
  const blocks = Object.entries(tamber).filter(([id]) => id in project.screens)
  const shared = { ...project, tamber: Object.fromEntries(blocks) }
  // The replacer is asked about each key at every depth, so an own key vanishes wherever it
  // stands: a file with id A1 and a source keeps its id and loses the source. The round trip also
  // drops undefined values, which makes a key without a value equal to a missing one.
  return JSON.parse(
    JSON.stringify(shared, (key, value: unknown) => (OWN_KEYS.includes(key) ? undefined : value)),
  )
}
/**
 * Names are matched at any depth, so a key added here disappears from screens, widgets and files
 * alike, and comparisons no longer notice differences in it.
 */
const OWN_KEYS = ['authorId', 'source', 'snapshot', 'fileAddresses']

/** Paths where the work here isn't as the others have it: the task that has changed it there hasn't told them. */
export async function listUntold(): Promise<string[]> {
  // Goes from the shared work to the one shown here. The shared side is read before the wait for
  // the other, so the answer holds for a moment when no operations are coming in.
  const untold = changes(withVisibleBlocks(getShared()), withVisibleBlocks(await getShown()))
  // Several components can touch one path, and the set names it once. A path of screens, S and
  // title reads screens/S/title.
  return [...new Set(listComponents(untold).map(({ path }) => path.join('/')))]
}

/**
 * Reduces each screen's workspace to its mended, visible blocks. Notes and the rest of the
 * workspace fall away here, so listUntold says nothing about them.
 */
const withVisibleBlocks = (document: unknown): Doc => {
  const { tamber, ...project } = document as ProjectDocument
  const blocks = mapValues(tamber, ({ workspaceJson }) => ({
    workspaceJson: { blocks: visibleBlocks(mendBlocks(workspaceJson)) },
  }))
  return copyAsJson({ ...project, tamber: blocks }) as unknown as Doc
}

/** The ids of screens and widgets, each with what it goes with: its screen, and the widget around it. */
export function listThings(): Map<string, string[]> {
  const things = new Map<string, string[]>()
  // Global widgets go with no screen, hence the empty list. For a canvas C on screen S with an
  // actor in it, the map holds S with nothing, C with S and an empty parent, and the actor with S
  // and C.
  for (const id of getProject().globalWidgetIds) things.set(id, [])
  for (const screen of getProject().screens) {
    things.set(screen.id, [])
    for (const { id, parentId = '' } of Object.values(serializeScreen(screen).widgets)) {
      things.set(id, [screen.id, parentId])
    }
  }
  return things
}

/** Does one thing that somebody may do in an editor. The ids of what it makes begin with the name. */
export function createRandomTasks(roll: Dice, name: string): () => void {
  // One counter for everything that this editor makes: the name A gives A1, A2 and so on. Editors
  // that share a work need different names, or their ids would clash.
  let count = 0
  const newName = () => `${name}${++count}`
  /** A name that is free here. Others may choose it at the same moment. */
  const freeName = (things: Iterable<{ name?: string; title?: string }>) =>
    getUniqueName(
      choose(['分数', '时间'])!,
      Array.from(things, ({ name, title }) => name ?? title ?? ''),
    )
  // Expects roll(n) to give a whole number from 0 to n - 1. An empty list gives undefined, which
  // callers turn into an empty id or an early return.
  const choose = <Item>(items: readonly Item[]) => items[roll(items.length)]
  const listScreens = () => getProject().screens.toArray()
  const chooseScreen = () => choose(listScreens())?.id ?? ''
  const currentScreen = () => getProject().screens.get(getProject().currentScreenIndex)
  // Looks among visible and invisible widgets. A global widget is on no screen and gives
  // undefined.
  const screenOf = (id: string) =>
    listScreens().find((one) => [...one.widgetIds, ...one.invisibleWidgetIds].includes(id))
  const widgets = () => [...editorWidgetMap.values()]
  // A list viewer comes after its slots.
  const isSlot = (id: string) => {
    // A widget inside anything but a canvas counts as a slot, also when its parent isn't in the
    // map. Actors and brushes in a canvas don't count, so they can be copied and deleted on their
    // own. The id itself must be in the map.
    const { parentId = '' } = editorWidgetMap.get(id)!
    return parentId !== '' && editorWidgetMap.get(parentId)?.type !== 'CANVAS_WIDGET'
  }
  const position = () => ({ x: roll(300), y: roll(600) })
  // Picks from widgets of all types, so one may get a key that means little to it, such as opacity
  // on a timer. Without widgets nothing happens.
  const property = (key: string, value: unknown) => {
    const widgetId = choose(widgets())?.id
    if (widgetId) act('ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE', { widgetId, key, value })
  }

  // Each entry rolls its dice and reads the state when it runs, not when the list is built, so it
  // acts on the work as it is by then.
  const screenTasks = [
    () => act('ASYNC_CREATE_PROJECT_SCREEN', { index: roll(getProject().screens.size + 1) }),
    () => act('ASYNC_COPY_PROJECT_SCREEN', { screenId: chooseScreen() }),
    () => act('ASYNC_SET_PROJECT_CURRENT_SCREEN_INDEX', { index: roll(4) }),
    () => {
      // With four screens one may go, which leaves three. Editors that remove at the same moment
      // can still get below that together.
      if (getProject().screens.size < 4) return
      act('ASYNC_REMOVE_PROJECT_SCREEN', { screenId: chooseScreen() })
    },
    () => {
      // Both pairs are built before one is chosen, so the dice are rolled for a title even when
      // the colour wins. Keep this order if the same dice should give the same run.
      const [key, value] = choose([
        ['title', freeName(getProject().screens)],
        ['backgroundColor', `#${roll(9)}`],
      ])!
      act('ASYNC_UPDATE_PROJECT_SCREEN_COMMON_ATTRIBUTE', {
        screenId: chooseScreen(),
        key: key!,
        value,
      })
    },
    () => act('ASYNC_CHANGE_PROJECT_TITLE', { title: newName() }),
  ]
  const widgetTasks = [
    () =>
      act('ASYNC_INSERT_PROJECT_WIDGET', {
        widgetType: choose(TYPES)!,
        screenId: chooseScreen(),
        position: position(),
      }),
    () => {
      const ids = currentScreen()?.widgetIds ?? []
      const canvas = choose(ids.filter((id) => id.startsWith('CANVAS')))
      // A roll of 1 or 2 makes an actor and 0 a brush, so brushes come about one time in three.
      const type = roll(3) ? 'ASYNC_INSERT_ACTOR_WIDGET' : 'ASYNC_INSERT_BRUSH_WIDGET'
      if (canvas) act(type, { widgetId: canvas, position: position() })
    },
    () => {
      const screen = currentScreen()
      // Slots are left out because they belong to their list viewer.
      const source = choose((screen?.widgetIds ?? []).filter((id) => !isSlot(id)))
      const parentId = source && editorWidgetMap.get(source)?.parentId
      // Passing the parent on keeps the copy of an actor in the canvas of its source.
      const copy = source && cloneScreenWidget(source, [...screen!.widgetIds], parentId)
      if (copy)
        act('ASYNC_COPY_WIDGET_TO_SCREEN', { widgetCloneList: [copy], screenId: screen!.id })
    },
    () => {
      const widgetId = choose(widgets().filter(({ id }) => !isSlot(id)))?.id
      if (!widgetId) return
      act('ASYNC_DELETE_PROJECT_WIDGET', { widgetId, screenId: screenOf(widgetId)?.id })
    },
    () => {
      const ids = currentScreen()?.widgetIds ?? []
      const widgetId = choose(ids.filter((id) => isListViewer(editorWidgetMap.get(id)!)))
      if (!widgetId) return
      act('ASYNC_CHANGE_DATA_VIEWER_TEMPLATE', { widgetId, templateType: choose(templates)! })
    },
    () => {
      const widgetId = choose(widgets())?.id
      if (widgetId) act('ASYNC_UPDATE_PROJECT_WIDGET_TITLE', { widgetId, title: newName() })
    },
    () => property('position', position()),
    () => {
      const table = choose(widgets().filter(({ type }) => type === 'TABLE_DATA_WIDGET'))
      const viewer = choose(widgets().filter(isListViewer))
      // Without a table the empty value clears the source. Unlike the property helper, this task
      // is also sent when no viewer is found, with an empty id.
      const change = { widgetId: viewer?.id ?? '', key: 'dataSource', value: table?.id ?? '' }
      act('ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE', change)
    },
    () => property('opacity', roll(100)),
    () => property('visible', roll(2) > 0),
    () => property('text', roll(3) ? newName() : undefined),
  ]
  // Each row names a kind, the key for its scope, its list in the project, its list in a screen
  // and a first value. Three kinds with three tasks each make nine, and the broadcast task below
  // is the tenth.
  const variableTasks = (
    [
      ['PRIMITIVE', 'variableType', 'globalVariableList', 'primitiveVariables', 0],
      ['ARRAY', 'arrayType', 'globalArrayList', 'arrayVariables', [1]],
      ['OBJECT', 'scopeType', 'globalObjectList', 'objectVariables', { a: 1 }],
    ] as const
  ).flatMap(([kind, scopeKey, globalList, screenList, defaultValue]) => {
    const choosePlace = () => {
      // A screen is chosen even if the roll then picks the global scope, so at least one must
      // exist. The returned function checks that before it runs a task.
      const one = choose(listScreens())!
      return roll(2)
        ? { [scopeKey]: 'GLOBAL', variables: getProject()[globalList] }
        : { [scopeKey]: 'SCREEN', screenId: one.id, variables: one[screenList] }
    }
    return [
      () => {
        // The list of variables serves only to choose from, so it is split off and the payload
        // carries just the scope and the screen.
        const { variables, ...place } = choosePlace()
        const id = newName()
        // The end is a valid place, too: with two variables the roll gives 0, 1 or 2, and 2
        // appends.
        const index = roll(variables.length + 1)
        const variable = { ...place, id, name: freeName(variables), defaultValue, index }
        act(`ASYNC_ADD_${kind}_VARIABLE`, variable as never)
      },
      () => {
        const { variables, ...place } = choosePlace()
        const id = choose(variables)?.id
        if (id) act(`ASYNC_DELETE_${kind}_VARIABLE`, { ...place, id } as never)
      },
      () => {
        const { variables, ...place } = choosePlace()
        const id = choose(variables)?.id
        const property = choose([
          { key: 'name', value: freeName(variables) },
          { key: 'defaultValue', value: kind === 'ARRAY' ? [roll(9)] : { b: roll(9) } },
        ])
        if (!id) return
        act(`ASYNC_UPDATE_${kind}_VARIABLE_PROPERTY`, { ...place, id, ...property } as never)
      },
    ]
  })
  variableTasks.push(() => {
    const { id, broadcasts } = choose(listScreens())!
    const place = { screenId: id, index: roll(broadcasts.length + 1) }
    act('ASYNC_ADD_BROADCAST', { name: newName(), ...place })
  })

  // Address and data name the file that they belong to.
  const addressOf = ({ md5 }: { md5?: string }) => `https://example.com/${md5}`
  // About half of the files have data but no address yet, like a picture whose upload is still
  // under way. A later task finds such pictures and gives them their address.
  const newFile = () => {
    const id = newName()
    const file = { id, name: id, extension: '.png', md5: id, source: `data:,${id}` }
    return { ...file, cdnUrl: roll(2) ? addressOf(file) : '' }
  }
  const getResources = () => editorStore.getState().resource
  const freeImageId = () => findFreeImageId(choose(['cat.png', 'dog.png'])!)
  const freeSoundName = () => {
    const sounds = getResources().soundFileList.toArray()
    // A rename gives a sound a new name under the same id, so the two can differ and both count as
    // taken.
    const taken = sounds.flatMap(({ id, name }) => [id, name])
    return getUniqueFileName(choose(['rain.wav', 'bell.wav'])!, taken)
  }
  const resourceTasks = [
    () => {
      act('ASYNC_ADD_IMAGE_FROM_RESOURCE', { imageFiles: [{ ...newFile(), id: freeImageId() }] })
    },
    () => {
      const [group, member] = [newFile(), newFile()]
      // Overrides the id of the member and ties it to its group. For a group A5 the member becomes
      // A5-1.png: the id counts from 1, the index from 0.
      const place = { id: `${group.id}-1.png`, groupId: group.id, groupImageIndex: 0 }
      const imageFiles = [
        { ...group, urls: {} },
        { ...member, ...place },
      ]
      act('ASYNC_ADD_IMAGE_FROM_RESOURCE', { imageFiles })
    },
    () => {
      const isWaiting = ({ source, cdnUrl }: ImageFileRecord) => source && !cdnUrl
      const image = choose(editorImageFileList.filter(isWaiting))
      if (image) setAddress(image, addressOf(image))
    },
    () => {
      const image = choose(editorImageFileList)
      if (!image) return
      // Only a picture that is neither a group nor a member of one gets a file name such as
      // cat.png. The others get a plain new name.
      const isAlone = !image.groupId && !image.urls
      const newId = isAlone ? freeImageId() : newName()
      act('ASYNC_CHANGE_IMAGE_FILE_ID', { oldId: image.id, newId })
    },
    () => {
      const imageFileId = choose(editorImageFileList)?.id
      if (imageFileId) act('ASYNC_DELETE_IMAGE_FILE', { imageFileId })
    },
    () => property('backgroundImage', choose(editorImageFileList)?.id ?? ''),
    () => {
      const id = freeSoundName()
      act('ASYNC_ADD_SOUND_FROM_RESOURCE', { soundFiles: [{ ...newFile(), id, name: id }] })
    },
    () => {
      const sound = choose(getResources().soundFileList.toArray())
      if (!sound) return
      const { id, name: oldName } = sound
      if (roll(2)) act('ASYNC_REMOVE_SOUND', { id })
      else act('ASYNC_RENAME_SOUND', { id, oldName, newName: freeSoundName() })
    },
    () => property('fileId', choose(getResources().soundFileList.toArray())?.id ?? ''),
    () => act('ASYNC_ADD_ICON_FROM_RESOURCE', { iconFiles: [newFile(), newFile()] }),
    () => {
      const icon = choose(getResources().iconFileList.toArray())
      if (!icon) return
      const { id, name: oldName } = icon
      if (roll(2)) act('ASYNC_REMOVE_ICON', { id })
      else act('ASYNC_RENAME_ICON', { id, oldName, newName: newName() })
    },
  ]
  const cloudTasks = [
    () => {
      // The ids stay 1 and 2 while the names are new each time, so a repeat renames the tables
      // rather than adding more.
      const list = [
        { id: 1, name: newName(), columns: [] },
        { id: 2, name: newName(), columns: [] },
      ]
      act('ASYNC_UPDATE_CLOUD_TABLE_LIST', { list, isEmitOT: true })
    },
    () => {
      const columns = [{ id: 7, name: newName() }] as never
      // The roll gives an id from 1 to 3. The list above never holds 3, so details also arrive for
      // a table that isn't there.
      act('ASYNC_UPDATE_CLOUD_TABLE_COLUMNS_DETAIL', { id: 1 + roll(3), columns })
    },
    () =>
      act('ASYNC_UPDATE_CLOUD_DICT_LIST', { list: [{ id: 1, name: newName() }], isEmitOT: true }),
    () => {
      const data = [{ id: 7, key: newName() }] as never
      act('ASYNC_UPDATE_CLOUD_DICT_KEYS_DETAIL', { id: 1 + roll(3), data })
    },
  ]
  const groups = [widgetTasks, screenTasks, variableTasks, resourceTasks]
  // Lists of the cloud come from one editor alone: the author's.
  if (name === 'A') groups.push(cloudTasks)
  // Widgets and resources are in the draw twice. For A that makes seven entries, two of them
  // widgets and one the cloud; for the others it makes six.
  return () => {
    // When people delete the last screens at one moment, one of these comes back a moment later.
    if (listScreens().length) choose(choose([widgetTasks, resourceTasks, ...groups])!)!()
  }
}
