import { get_tag } from './blockXml.ts'
import { XmlReader } from './xmlReader.ts'

/** The form in which blocks are copied, remembered for undo and listed in the toolbox. */
export class Xml extends XmlReader {
  dom_to_text(element: Element): string {
    return this.utils.dom_to_string(element)
  }
  text_to_dom(text: string): Element | undefined {
    return this.utils.string_to_dom(text)
  }

  /** Takes out blocks of types that nobody has defined; with a block goes what follows it. */
  filter_undefined_blocks(element: Element, report?: false): Element
  filter_undefined_blocks(element: Element, report: true): { xml: Element; deleted: boolean }
  filter_undefined_blocks(
    element: Element,
    report = false,
  ): Element | { xml: Element; deleted: boolean } {
    const unknown = [...element.querySelectorAll('block')].filter(
      (block) => !this.Tamber.Blocks[block.getAttribute('type') ?? ''],
    )
    for (const block of unknown) {
      const { parentElement } = block
      if (parentElement && get_tag(parentElement) === 'next') parentElement.remove()
      else block.remove()
    }
    return report ? { xml: element, deleted: unknown.length > 0 } : element
  }
}
