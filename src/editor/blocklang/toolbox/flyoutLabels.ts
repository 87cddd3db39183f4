// What stands between the blocks in the flyout.
import { type BlockColourKey, Tamber, TU } from '#blocks/tamber.ts'
import { translateWidgetText } from '#work/widgetTypeMessages.ts'

import { messageText } from '../registry/definitions.ts'
import { getEditorWorkspace } from '../workspaces/editorWorkspace.ts'
import { toolboxLabels, type VariableLabelType } from './categories.ts'

const { create_dom, create_svg_element } = TU.dom

const MARK_COLOURS: Record<VariableLabelType, BlockColourKey> = {
  PRIMITIVE: 'VARIABLES_HUE',
  ARRAY: 'LISTS_HUE',
  OBJECT: 'SOUND_HUE',
  STORAGE: 'CLOUD_HUE',
}

/** The headings of the basic categories. */
export function registerToolboxLabels(): void {
  const workspace = getEditorWorkspace()
  for (const [type, text] of Object.entries(toolboxLabels)) {
    workspace?.register_flyout_button(type, () => withSize(drawWords(text), 14 * text.length, 18))
  }
  for (const [type, colour] of Object.entries(MARK_COLOURS)) {
    const fill = String(Tamber.theme.get_color(colour)?.fill)
    const text = messageText(type as VariableLabelType)
    workspace?.register_flyout_button(type, () => {
      const heading = create_svg_element('g')
      heading.append(
        create_svg_element('circle', { cx: 5, cy: 9, r: 5, fill }),
        drawWords(text, 16),
      )
      return withSize(heading, 16 + 14 * text.length, 18)
    })
  }
}

function drawWords(text: string, x = 0): SVGElement {
  const words = create_svg_element('text', { class: 'toviFlyoutHeading', x, y: 14 })
  words.textContent = text
  return words
}

/** One pixel of the page is so much of the flyout's drawing. */
const FLYOUT_SCALE = 0.8
const LINE_WIDTH = 360
const LINE_HEIGHT = 20

/** Headings with a line, between the blocks of a widget. */
export function registerFlyoutLineLabels(
  labels: readonly { lineLabel: string; text: string }[],
  widgetType: string,
): void {
  for (const { lineLabel, text } of labels) {
    getEditorWorkspace()?.register_flyout_button(lineLabel, () => {
      const width = LINE_WIDTH / FLYOUT_SCALE
      const height = LINE_HEIGHT / FLYOUT_SCALE
      const row = create_svg_element('foreignObject', { width, height })
      const words = translateWidgetText(widgetType, text) ?? text
      row.append(create_dom('div', 'toviFlyoutLine', words))
      return withSize(row, width, height)
    })
  }
}

/** The flyout can't measure what isn't on the page yet. */
const withSize = <Drawing extends SVGElement>(
  drawing: Drawing,
  cachedWidth_: number,
  cachedHeight_: number,
): Drawing => Object.assign(drawing, { cachedWidth_, cachedHeight_ })
