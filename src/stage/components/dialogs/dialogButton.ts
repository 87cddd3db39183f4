import type { Container, FederatedPointerEvent } from 'pixi.js'

/** What lies under the node doesn't hear of presses that are meant for it. */
export function keepPresses(node: Container): void {
  for (const type of ['mousedown', 'touchstart', 'mouseup', 'touchend']) {
    node.on(type, (event: FederatedPointerEvent) => event.stopPropagation())
  }
}

/** Calls back when a press of the node is released on it, however long that takes. */
export function onButtonPress(
  node: Container,
  callback: (release: FederatedPointerEvent) => void,
): void {
  let isPressed = false
  const press = () => {
    isPressed = true
  }
  const leave = () => {
    isPressed = false
  }
  const release = (event: FederatedPointerEvent) => {
    if (!isPressed) return
    isPressed = false
    callback(event)
  }
  node.eventMode = 'static'
  node.on('mousedown', press).on('touchstart', press)
  node.on('mouseup', release).on('touchend', release)
  // Not "mouseout": a button's parts tell of that, too.
  node.on('mouseleave', leave).on('touchendoutside', leave)
}
