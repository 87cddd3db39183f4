/*
 * Keeps the editor's lists of images, icons, sounds and fonts, and the state of the library
 * dialog. Sounds and icons can be replaced, added, removed, renamed and given a new address;
 * images are only added and removed, and the fonts stay as the catalogue gives them. The changes
 * go through a few helpers that return a new List and leave the old one as it was. The records
 * hold only facts about the files, found by id.
 */
import { List } from 'immutable'

import { fontCatalogue } from '#base/fontCatalogue.ts'
import type {
  FontFileRecord,
  IconFileRecord,
  ImageFileRecord,
  SoundFileRecord,
} from '#work/records.ts'

import type { ResourceActions } from './actions/otherSliceActions.ts'
import { ResourceLibraryMode } from './enumerations.ts'
import { changeById, setField } from './setField.ts'
import { createSliceReducer } from './sliceReducer.ts'

/**
 * Shared by the initial state and the hide action, so closing clears the mode, the tab and
 * whatever else the last request brought along.
 */
const closedDialog = {
  visible: false,
  multiple: false,
  mode: ResourceLibraryMode.ResourceLibrary,
  sidebarType: undefined,
  setTab: undefined,
} as Readonly<Record<string, unknown>> & { visible: boolean }

/**
 * The dialog has two separate flags: visible inside resourceLibraryDialogInfo, and
 * resourceLibraryDialogVisible. Neither action for the one touches the other.
 */
const getInitialState = () => ({
  resourceLibraryDialogInfo: closedDialog,
  resourceLibraryDialogVisible: false,
  resourceLibraryUpdateAt: 0,
  imageFileList: List<ImageFileRecord>(),
  iconFileList: List<IconFileRecord>(),
  soundFileList: List<SoundFileRecord>(),
  fontFileList: List<FontFileRecord>(fontCatalogue),
})
type ResourcesState = Readonly<ReturnType<typeof getInitialState>>

const without = <T extends { id: string }>(list: List<T>, id: string) => {
  // Removes the first item with this id. For an unknown id the same list comes back; without the
  // check, delete(-1) would take the last item away.
  const index = list.findIndex((item) => item.id === id)
  return index < 0 ? list : list.delete(index)
}
/** With a place only the first one is taken. */
const withAdded = <T>(list: List<T>, files: readonly T[], index?: number) =>
  index === undefined ? list.push(...files) : list.insert(index, files[0]!)

export const resourcesReducer = createSliceReducer<ResourcesState, ResourceActions>(
  getInitialState,
  {
    // Starts from the request alone and not from closedDialog, so a field that the request leaves
    // out is missing, not false.
    SHOW_RESOURCE_LIBRARY_DIALOG: (state, info) =>
      setField(state, 'resourceLibraryDialogInfo', { visible: true, ...info }),
    HIDE_RESOURCE_LIBRARY_DIALOG: (state) =>
      setField(state, 'resourceLibraryDialogInfo', closedDialog),
    TOGGLE_RESOURCE_LIBRARY_DIALOG_VISIBLE: (state, { visible }) =>
      setField(state, 'resourceLibraryDialogVisible', visible),
    // Stores nothing but the time, which gives observers of this field a changed value to react
    // to.
    UPDATE_RESOURCE_LIBRARY_AREA: (state) => setField(state, 'resourceLibraryUpdateAt', Date.now()),

    // New images go to the front, while sounds and icons without an index go to the end.
    ADD_IMAGE_RESOURCE_LIBRARY: (state, { imageFile }) =>
      setField(state, 'imageFileList', state.imageFileList.unshift(imageFile)),
    DELETE_IMAGE_RESOURCE_LIBRARY: (state, { id }) =>
      setField(state, 'imageFileList', without(state.imageFileList, id)),

    REPLACE_SOUND_RESOURCE: (state, { soundFileList }) =>
      setField(state, 'soundFileList', List(soundFileList)),
    // Two sounds without an index are both appended. With index 0 only the first goes in, at the
    // front, and the second is dropped; so with an index, send one file at a time and never an
    // empty list.
    ADD_SOUND_STATE: (state, { soundFiles, index }) =>
      setField(state, 'soundFileList', withAdded(state.soundFileList, soundFiles, index)),
    REMOVE_SOUND_STATE: (state, { id }) =>
      setField(state, 'soundFileList', without(state.soundFileList, id)),
    CHANGE_SOUND_URL: (state, { id, cdnUrl }) => changeSound(state, id, { cdnUrl }),
    RENAME_SOUND_STATE: (state, { id, name }) => changeSound(state, id, { name }),

    REPLACE_ICON_RESOURCE: (state, { iconFileList }) =>
      setField(state, 'iconFileList', List(iconFileList)),
    ADD_ICON_STATE: (state, { iconFiles, index }) =>
      setField(state, 'iconFileList', withAdded(state.iconFileList, iconFiles, index)),
    REMOVE_ICON_STATE: (state, { id }) =>
      setField(state, 'iconFileList', without(state.iconFileList, id)),
    CHANGE_ICON_URL: (state, { id, cdnUrl }) => changeIcon(state, id, { cdnUrl }),
    RENAME_ICON_STATE: (state, { id, name }) => changeIcon(state, id, { name }),
  },
)

/**
 * Overwrites the given fields and keeps the others, so a new address leaves the name alone and a
 * new name leaves the address. The id must stay out of fields, since later changes find the sound
 * by it.
 */
const changeSound = (state: ResourcesState, id: string, fields: Partial<SoundFileRecord>) =>
  setField(
    state,
    'soundFileList',
    changeById(state.soundFileList, id, (sound) => ({ ...sound, ...fields })),
  )
const changeIcon = (state: ResourcesState, id: string, fields: Partial<IconFileRecord>) =>
  setField(
    state,
    'iconFileList',
    changeById(state.iconFileList, id, (icon) => ({ ...icon, ...fields })),
  )
