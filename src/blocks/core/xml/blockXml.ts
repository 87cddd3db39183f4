import { HTML_NS } from '../constants.ts'

let apart: XMLDocument | undefined

/**
 * Makes all elements of block XML. They belong to a document without a page: markup that somebody
 * typed into a block loads and runs nothing there.
 */
export function create_xml_element(
  tag: string,
  attributes: Record<string, string> = {},
  text = '',
): Element {
  // In this namespace an empty element is written as `<x></x>`.
  apart ??= document.implementation.createDocument(HTML_NS, 'xml')
  const element = apart.createElement(tag)
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, value)
  if (text) element.textContent = text
  return element
}

/** The second one can't be edited. */
export const SHADOW_TAGS = ['shadow', 'empty']

/** Undo brings back also what only other versions of the editor know. */
export const UNKNOWN_JSON_ATTRIBUTE = 'unknown_json'

export const get_tag = (element: Element): string => element.localName.toLowerCase()

/** The last child with one of the tags. */
export const get_child = (element: Element, tags: string[]): Element | undefined =>
  [...element.children].reverse().find((child) => tags.includes(get_tag(child)))
