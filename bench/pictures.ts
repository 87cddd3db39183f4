const SVG = 'http://www.w3.org/2000/svg'

/** What an element of the picture is, so that it can be made again without our code. */
export interface Drawn {
  tag: string
  attributes: [name: string, value: string][]
  children: (Drawn | string)[]
}

export const describe = (element: Element): Drawn => ({
  tag: element.localName,
  attributes: Array.from(element.attributes, ({ name, value }) => [name, value]),
  children: Array.from(element.childNodes, (child) =>
    child instanceof Element ? describe(child) : (child.textContent ?? ''),
  ),
})

export function draw({ tag, attributes, children }: Drawn): Element {
  const element = document.createElementNS(SVG, tag)
  for (const [name, value] of attributes) element.setAttribute(name, value)
  for (const child of children) element.append(typeof child === 'string' ? child : draw(child))
  return element
}
