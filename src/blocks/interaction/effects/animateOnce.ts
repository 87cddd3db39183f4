/** Without the stylesheet no animation would ever end. */
const LIMIT_MS = 500

/** Plays the animation that comes with the class, and takes the class off again. */
export function animate_once(element: Element, name: string, at_end?: () => void): void {
  const end = () => {
    element.removeEventListener('animationend', hear)
    clearTimeout(limit)
    element.classList.remove(name)
    at_end?.()
  }
  // The ends of animations further in come by, too.
  const hear = ({ target }: Event) => {
    if (target === element) end()
  }
  const limit = setTimeout(end, LIMIT_MS)
  element.addEventListener('animationend', hear)
  element.classList.add(name)
}
