import { type BlockSvg, type Field, Tamber } from '#blocks/tamber.ts'
import { DROPDOWN_PLACEHOLDER_OPTION_VALUE } from '#work/widgetTypes.ts'

/** The blocks of the screen on show. */
export const getShownBlocks = (): BlockSvg[] => Tamber.mainWorkspace?.get_all_blocks() ?? []

/** The open category may offer blocks that show the old names. */
export const refreshToolbox = (): void => Tamber.mainWorkspace?.get_toolbox()?.refresh_selection()

/** It shows "?" from now on. */
export const clearField = (field: Field | undefined): void =>
  field?.set_value(DROPDOWN_PLACEHOLDER_OPTION_VALUE)
