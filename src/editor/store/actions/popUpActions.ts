/*
 * Describes the requests that open and close dropdowns, sliders, palettes and dialogs. A request
 * to show one brings the starting value and position along with callbacks, through which the
 * result goes back to the asker. Payloads with callbacks hold functions, so they can't be turned
 * into JSON and back.
 */
import type { DropdownType } from '../enumerations.ts'

type Fields = Readonly<Record<string, unknown>>

export interface BlockDropdownRequest {
  type: DropdownType
  value: string
  setValue: (value: string) => void
  showCurrentScreenIndex?: boolean
  position: { left: number; top: number }
  options: readonly unknown[]
  blockInfo: {
    scale: number
    fieldWidth: number
    blockHeight: number
    sourceBlockId: string
    fieldName: string
    emptyImageVisible?: boolean
  }
  onHide: () => void
}
/**
 * `value` and what `setValue` receives are text, while the bounds are numbers: a slider from 0 to
 * 100 may start at '50'.
 */
export interface BlockSliderRequest {
  value: string
  left: number
  top: number
  min: number
  max: number
  minText: string
  maxText: string
  setValue: (value: string) => void
}
export interface BlockPaletteRequest {
  value: string
  top: number
  left: number
  /** While the user still chooses. */
  selectValue: (value: string) => void
  setValue: (value: string) => void
}
/**
 * `validator` returns `undefined` for text that passes. Both callbacks are optional, so check for
 * them before calling.
 */
export interface CommonInputDialogRequest {
  /** Message ids. */
  title: string
  placeholder?: string
  defaultValue?: string
  maxLength?: number
  /** The message id of what is wrong with the text. */
  validator?: (text: string) => string | undefined
  confirmCallback?: (text: string) => void
  cancelCallback?: () => void
}

/** What blocks ask of the page around them, by action type. */
export interface PopUpActions {
  SHOW_BLOCKS_DROPDOWN: BlockDropdownRequest
  HIDE_BLOCKS_DROPDOWN: undefined
  SHOW_BLOCKS_SLIDER: BlockSliderRequest
  HIDE_BLOCKS_SLIDER: undefined
  /**
   * Carries the value alone; bounds and callbacks come only with `SHOW_BLOCKS_SLIDER`.
   */
  UPDATE_BLOCKS_SLIDER_VALUE: { value: string }
  SHOW_BLOCK_PALETTE: BlockPaletteRequest
  HIDE_BLOCK_PALETTE: undefined
  SHOW_COMMON_INPUT_DIALOG: CommonInputDialogRequest
  HIDE_COMMON_INPUT_DIALOG: undefined
  SHOW_CREATE_DYNAMIC_DATA_DIALOG: Fields
  HIDE_CREATE_DYNAMIC_DATA_DIALOG: undefined
  SHOW_DOCUMENT_DIALOG: Fields
  HIDE_DOCUMENT_DIALOG: undefined
  SHOW_EDIT_ARRAY_DIALOG: Fields
  HIDE_EDIT_ARRAY_DIALOG: undefined
  SHOW_EDIT_OBJECT_DIALOG: Fields
  HIDE_EDIT_OBJECT_DIALOG: undefined
  SET_FLYOUT_VISIBLE: boolean
  SET_IS_BLOCK_DRAG_DELETE_AREA: boolean
}
