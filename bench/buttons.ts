import { iconButton } from '../samples/source/widgets.ts'

/** Thirty buttons, as a work has them. */
export const buttons = Array.from({ length: 30 }, (_, index) =>
  iconButton(`BUTTON_WIDGET_${index}`, {
    title: `按钮${index}`,
    text: `按钮${index}`,
    mode: 'CONTAINED_TEXT',
    at: [10 + (index % 3) * 116, 10 + Math.floor(index / 3) * 62],
    size: [104, 40],
  }),
)
