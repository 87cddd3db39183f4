import { BLOCKS_LAYER, Tamber } from '#editor/editor.ts'

export const isBesideBlocks = (element: Element | undefined): boolean =>
  !element?.closest(`.${BLOCKS_LAYER}`)

/**
 * What stands in the field with the cursor reaches the work, as if one had left it. A press leaves it before
 * anybody else hears of the press, which may take the field away. After a key one goes on typing there.
 */
export function finishTyping(pressed?: Element): void {
  const field = document.activeElement as HTMLElement | null
  // Those of blocks know themselves what belongs to them.
  if (field?.matches(':read-write') && isBesideBlocks(field) && !field.contains(pressed ?? null)) {
    field.blur()
    if (!pressed) field.focus({ preventScroll: true })
  }
  if (isBesideBlocks(pressed)) Tamber.utils.hide_chaff(true)
}
