// What follows from a press, by the place of the page where it was.
// Two things happen without this, since pages that others have built around the blocks rely on them: a press
// beside the blocks closes their menus and fields (`pageEvents.ts`), and any press shows the rest of a large
// screen (`restOfBlocks.ts`).
import { BLOCKS_LAYER, Tamber, workspaceManager } from '#editor/editor.ts'

type Place = 'blocks' | 'pop-up of blocks' | 'designed screen' | 'stage' | 'bars' | 'elsewhere'

function findPlace(element: Element): Place {
  if (element.closest('#blocks')) return 'blocks'
  // Menus, lists and palettes lie over the page.
  if (element.closest(`.${BLOCKS_LAYER}`)) return 'pop-up of blocks'
  if (element.closest('.frames')) return 'designed screen'
  // The phone around the designed screen, the tray, and the card or the library.
  if (element.closest('.stage')) return 'stage'
  if (element.closest('.top-bar, .screen-row')) return 'bars'
  return 'elsewhere'
}

const isBesideBlocks = (place: Place) => place !== 'blocks' && place !== 'pop-up of blocks'

/** Gives the function that ends the listening. */
export function followPresses(closePanel: () => void): () => void {
  const follow = ({ type, target, pointerType }: PointerEvent) => {
    if (!(target instanceof Element)) return
    const place = findPlace(target)
    const isReleased = type === 'pointerup'
    // A finger may only want to scroll, and keep the keyboard. Blocks and widgets act before it is lifted.
    const waits = pointerType === 'touch' && isBesideBlocks(place) && place !== 'designed screen'
    if (waits === isReleased) endTyping(target, place)
    if (isReleased) return
    // The key Delete would take a selected block.
    if (isBesideBlocks(place)) workspaceManager.unselectCurrentBlock()
    giveKeys(place)
    if (place === 'blocks') showBlocks(closePanel)
  }
  const listening = new AbortController()
  const { signal } = listening
  // Before whatever is pressed hears of it: that may save what was typed, or take its field away.
  window.addEventListener('pointerdown', follow, { capture: true, signal })
  window.addEventListener('pointerup', follow, { capture: true, signal })
  // A press in the running app isn't told, but takes the focus there: in Firefox only after this event.
  window.addEventListener('blur', () => setTimeout(followIntoApp), { signal })
  return () => listening.abort()
}

function endTyping(pressed: Element, place: Place): void {
  const field = document.activeElement as HTMLElement
  // Notes at the blocks know by themselves which presses take the cursor away.
  const isBeside = field.matches(':read-write') && isBesideBlocks(findPlace(field))
  if (isBeside && !field.contains(pressed)) field.blur()
  // The block library leaves it to the page to close what the page has drawn.
  if (isBesideBlocks(place) && Tamber.widget_div.is_drawn_by_page) Tamber.utils.hide_chaff(true)
}

/**
 * Undo, copy, paste and delete by key are for blocks, and not for whoever works on the phone. Switching to
 * another screen, or running the work, leads nobody away from the blocks.
 */
function giveKeys(place: Place): void {
  if (place === 'blocks' || place === 'bars') workspaceManager.ableShortcut()
  if (place === 'designed screen' || place === 'stage') workspaceManager.disabledShortcut()
}

/** People who turn to the blocks want to see them. */
function showBlocks(closePanel: () => void): void {
  closePanel()
  // Menus wait for a click, and blocks keep a finger's for themselves.
  document.body.click()
}

function followIntoApp(): void {
  if (document.activeElement instanceof HTMLIFrameElement) workspaceManager.unselectCurrentBlock()
}
