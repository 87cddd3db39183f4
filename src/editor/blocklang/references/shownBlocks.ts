import { type BlockSvg, type Field, Tamber } from '#blocks/tamber.ts'
import { DROPDOWN_PLACEHOLDER_OPTION_VALUE } from '#work/widgetTypes.ts'

/** The blocks of the screen on show. */
export const getShownBlocks = (): BlockSvg[] => Tamber.mainWorkspace?.get_all_blocks() ?? []

let isRefreshing = false

/** The open category may offer blocks that show the old names. Once is enough for many changes in a row. */
export function refreshToolbox(): void {
  if (isRefreshing) return
  isRefreshing = true
  queueMicrotask(() => {
    isRefreshing = false
    Tamber.mainWorkspace?.get_toolbox()?.refresh_selection()
  })
}

/** It shows "?" from now on. */
export const clearField = (field: Field | undefined): void =>
  field?.set_value(DROPDOWN_PLACEHOLDER_OPTION_VALUE)
