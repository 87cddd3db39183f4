// Asks and changes the blocks of the screen on show. Without such a block nothing happens.
import { type BlockSvg, type Field, inGroup, Tamber, withoutUndo } from '#blocks/tamber.ts'

import { getShownBlocks } from '../references/shownBlocks.ts'
import { getEditorWorkspace } from './editorWorkspace.ts'
import { finishScreen } from './restOfBlocks.ts'

export function getBlockById(blockId: string): BlockSvg | undefined {
  finishScreen()
  return getEditorWorkspace()?.get_block_by_id(blockId)
}

let debuggingBlock: BlockSvg | undefined
/** Kept for the page around the editor. */
export const getDebuggingBlock = (): BlockSvg | undefined => debuggingBlock
export function setDebuggingBlock(block: BlockSvg | undefined): void {
  debuggingBlock = block
}

export const getField = (blockId: string, fieldName: string): Field | undefined =>
  getBlockById(blockId)?.get_field(fieldName)

export const getFieldValue = (field: Field): string => field.get_value()

export const checkFieldValueIsSelected = (fieldName: string, value: string): boolean =>
  getShownBlocks().some((block) => block.get_field_value(fieldName) === value)

export const checkSomeFieldValueIsSelected = (
  fieldName: string,
  values: readonly string[],
): boolean =>
  getShownBlocks().some((block) => {
    const value = block.get_field_value(fieldName)
    return Boolean(value) && values.includes(value as string)
  })

const getFields = (blockType: string, fieldName: string): Field[] =>
  getShownBlocks()
    .filter(({ type }) => type === blockType)
    .flatMap((block) => block.get_field(fieldName) ?? [])

export const replaceFieldValue = (
  blockType: string,
  fieldName: string,
  oldValue: string,
  newValue: string,
): void => replaceFieldValues(blockType, fieldName, new Map([[oldValue, newValue]]))

/** Can't be undone: nothing has the old values any more. */
export function replaceFieldValues(
  blockType: string,
  fieldName: string,
  newValues: ReadonlyMap<string, string>,
): void {
  const replace = () => {
    for (const field of getFields(blockType, fieldName)) {
      const newValue = newValues.get(field.get_value())
      if (newValue !== undefined) field.set_value(newValue)
    }
  }
  // Co-editors hear of each group by itself.
  withoutUndo(() => inGroup(true, replace))
}

/** Changes what the fields show, and leaves their values. */
export function replaceTextValue(
  blockType: string,
  fieldName: string,
  oldText: string,
  newText: string,
): void {
  for (const field of getFields(blockType, fieldName)) {
    if (field.get_text() === oldText) field.set_text(newText)
  }
}

export const getTamberClientRectById = (blockId: string): DOMRect | undefined =>
  getBlockById(blockId)?.svg_group.getClientRects()[0]

export const addTamberSvgRootClassName = (blockId: string, name: string): void =>
  getBlockById(blockId)?.svg_group.classList.add(name)

export const removeTamberSvgRootClassName = (blockId: string, name: string): void =>
  getBlockById(blockId)?.svg_group.classList.remove(name)

export const disabledShortcut = (): void => getEditorWorkspace()?.set_hotkey_enable(false)
export const ableShortcut = (): void => getEditorWorkspace()?.set_hotkey_enable(true)

export function resizeWorkspace(): void {
  const workspace = getEditorWorkspace()
  if (workspace) Tamber.utils.svg_resize(workspace)
}

export const unselectCurrentBlock = (): void => Tamber.runtime_data.selected?.unselect()

/** The flyout that stays open shows the calls of functions as they were. */
export function refreshProcedureToolbox(): void {
  const toolbox = getEditorWorkspace()?.get_toolbox()
  if (!toolbox || toolbox.get_flyout().is_auto_close()) return
  if (toolbox.get_selected()?.get_name() === 'toolbox-function') toolbox.refresh_selection()
}
