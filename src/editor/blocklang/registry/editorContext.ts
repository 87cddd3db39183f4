import type { DropdownOption } from '#blocks/tamber.ts'
import type { dispatchEditorAction } from '#editor/store/editorStore.ts'

/** A screen to choose, with a picture of it. */
export interface ScreenOption {
  type: 'basic'
  text: string
  value: string
  /** The picture's address, or "". */
  snapshot: string
}

/** How the fields of blocks reach the editor. They ask for their options again and again. */
export interface EditorContext {
  getWidgetListByType(type: string): DropdownOption[]
  getPrimitiveVariableList(): DropdownOption[]
  getArrayVariableList(): DropdownOption[]
  getObjectVariableList(): DropdownOption[]
  getBroadcastList(): DropdownOption[]
  getImageFiles(): DropdownOption[]
  getIconFiles(): DropdownOption[]
  getScreenList(): ScreenOption[]
  getSliderVisible(): boolean
  dispatchAction: (...action: Parameters<typeof dispatchEditorAction>) => void
}

const none = () => []

/** Knows nothing and does nothing. */
const editorContextStub: EditorContext = {
  getWidgetListByType: none,
  getPrimitiveVariableList: none,
  getArrayVariableList: none,
  getObjectVariableList: none,
  getBroadcastList: none,
  getImageFiles: none,
  getIconFiles: none,
  getScreenList: none,
  getSliderVisible: () => false,
  dispatchAction: () => {},
}

let current = editorContextStub
export const getEditorContext = (): EditorContext => current
export function setEditorContext(context: EditorContext): void {
  current = context
}
