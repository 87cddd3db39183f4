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

/** A press beside the field does it, for fields of blocks and all others. */
export function finishTypingByPress(): void {
  const listen = ({ type, target, pointerType }: PointerEvent) => {
    if (!(target instanceof Element)) return
    // A finger may only want to scroll, and keep the keyboard. Blocks and widgets act before it is lifted.
    const waits = pointerType === 'touch' && isBesideBlocks(target) && !target.closest('.frames')
    if (waits === (type === 'pointerup')) finishTyping(target)
  }
  window.addEventListener('pointerdown', listen, { capture: true })
  window.addEventListener('pointerup', listen, { capture: true })
}
