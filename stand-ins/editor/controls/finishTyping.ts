import { BLOCKS_LAYER, Tamber } from '#editor/editor.ts'

export const isBesideBlocks = (element: Element | undefined): boolean =>
  !element?.closest(`.${BLOCKS_LAYER}`)

/**
 * What stands in the field with the cursor reaches the work, as if one had left it. A press leaves it before
 * anybody else hears of the press, which may take the field away. After a key one goes on typing there.
 */
export function finishTyping(pressed?: Element): void {
  const field = document.activeElement as HTMLElement | null
  if (field?.matches(':read-write') && isLeft(field, pressed)) {
    field.blur()
    if (!pressed) field.focus({ preventScroll: true })
  }
  if (isBesideBlocks(pressed)) Tamber.utils.hide_chaff(true)
}

/** Editors at blocks close by themselves. Notes stay open, and know which presses take the cursor away. */
const isLeft = (field: Element, pressed?: Element) =>
  isBesideBlocks(field)
    ? !field.contains(pressed ?? null)
    : !pressed && field.matches('.tamberCommentTextarea')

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
