/*
 * Keeps the state of the pop-ups that blocks open, with one field per pop-up and two flags for the
 * flyout and the delete area. A show action replaces the pop-up's field with the request, and a
 * hide action puts back the closed form from initialState. Callbacks such as setValue travel
 * inside the request and stay in the state until the pop-up closes. The reducer itself calls just
 * one of them, onHide, while it closes the dropdown.
 */
import type {
  BlockDropdownRequest,
  BlockPaletteRequest,
  BlockSliderRequest,
  CommonInputDialogRequest,
  PopUpActions,
} from './actions/popUpActions.ts'
import { setField } from './setField.ts'
import { createSliceReducer } from './sliceReducer.ts'

type Fields = Readonly<Record<string, unknown>>
type Shown<T = Fields> = T & { visible: boolean }

const doNothing = () => {}

/**
 * These are the closed forms, and hide copies them back. The callbacks do nothing here, so a
 * caller needs no check for a missing one while the pop-up is closed.
 */
const initialState = {
  dropdown: {
    type: 'DYNAMIC_DROPDOWN',
    visible: false,
    options: [{ label: '', value: '' }],
    value: '',
    setValue: doNothing,
    position: { left: -1000, top: 0 },
    blockInfo: { fieldWidth: 0, scale: 1, blockHeight: 0, sourceBlockId: '', fieldName: '' },
    onHide: doNothing,
  } as Shown<BlockDropdownRequest>,
  slider: {
    visible: false,
    value: '100',
    left: -1000,
    top: 0,
    min: 0,
    max: 100,
    minText: '',
    maxText: '',
    setValue: doNothing,
  } as Shown<BlockSliderRequest>,
  createVariableDialog: { visible: false, title: '' } as Shown,
  commonInputDialog: { visible: false } as Shown<Partial<CommonInputDialogRequest>>,
  editArrayDialog: { visible: false } as Shown,
  editObjectDialog: { visible: false } as Shown,
  storageDialogInfo: { visible: false, data: [], title: '', widget: null, dbName: '' } as Shown,
  palette: {
    visible: false,
    value: '#000000ff',
    top: 0,
    left: 0,
    selectValue: doNothing,
    setValue: doNothing,
  } as Shown<BlockPaletteRequest> & { colorList?: undefined },
  flyoutVisible: false,
  isBlockDragDeleteArea: false,
}
type PopUpsState = Readonly<typeof initialState>

/**
 * Taken from the state's keys, so a new pop-up in initialState can be used with show and hide at
 * once. A new plain flag has to be excluded here, because it has no visible field.
 */
type Dialog = Exclude<keyof PopUpsState, 'flyoutVisible' | 'isBlockDragDeleteArea'>

/**
 * The request replaces the old field and isn't merged with it: what the request leaves out is
 * absent afterwards, neither the last value nor the default.
 */
const show =
  <Key extends Dialog>(key: Key) =>
  (state: PopUpsState, request: object) =>
    setField(state, key, { visible: true, ...request } as PopUpsState[Key])
const hide =
  <Key extends Dialog>(key: Key) =>
  (state: PopUpsState) =>
    setField(state, key, { ...initialState[key] })

/** The pop-ups that blocks ask for; the page around the editor draws them. */
export const popUpsReducer = createSliceReducer<PopUpsState, PopUpActions>(() => initialState, {
  SHOW_BLOCKS_DROPDOWN: show('dropdown'),
  HIDE_BLOCKS_DROPDOWN: (state) => {
    // onHide must run before the reset, since hide puts the empty callback in its place. For the
    // same reason a second hide in a row calls only doNothing.
    try {
      state.dropdown.onHide()
    } catch (error) {
      // The pop-up closes all the same: it would stay open for ever.
      console.error(error)
    }
    return hide('dropdown')(state)
  },
  SHOW_BLOCKS_SLIDER: show('slider'),
  HIDE_BLOCKS_SLIDER: hide('slider'),
  // Unlike a show action this keeps the other fields, so the range, the place and the callback
  // survive while the value changes.
  UPDATE_BLOCKS_SLIDER_VALUE: (state, { value }) =>
    setField(state, 'slider', { ...state.slider, value }),
  SHOW_BLOCK_PALETTE: show('palette'),
  // The key colorList stays present with the value undefined, which the initial palette lacks.
  // Spread over an older palette, this object therefore wipes the old colours.
  HIDE_BLOCK_PALETTE: (state) =>
    setField(state, 'palette', { ...initialState.palette, colorList: undefined }),
  SHOW_CREATE_DYNAMIC_DATA_DIALOG: show('createVariableDialog'),
  HIDE_CREATE_DYNAMIC_DATA_DIALOG: hide('createVariableDialog'),
  SHOW_COMMON_INPUT_DIALOG: show('commonInputDialog'),
  HIDE_COMMON_INPUT_DIALOG: hide('commonInputDialog'),
  SHOW_EDIT_ARRAY_DIALOG: show('editArrayDialog'),
  HIDE_EDIT_ARRAY_DIALOG: hide('editArrayDialog'),
  SHOW_EDIT_OBJECT_DIALOG: show('editObjectDialog'),
  HIDE_EDIT_OBJECT_DIALOG: hide('editObjectDialog'),
  SHOW_DOCUMENT_DIALOG: show('storageDialogInfo'),
  HIDE_DOCUMENT_DIALOG: hide('storageDialogInfo'),
  SET_FLYOUT_VISIBLE: (state, on) => setField(state, 'flyoutVisible', on),
  SET_IS_BLOCK_DRAG_DELETE_AREA: (state, on) => setField(state, 'isBlockDragDeleteArea', on),
})
