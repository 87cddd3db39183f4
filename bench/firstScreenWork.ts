import { iconButton } from '../samples/source/widgets.ts'
import { packWork } from '../samples/source/work.ts'
import { buttons } from './buttons.ts'

const widgets = buttons.map(({ id, text, at, size }) =>
  iconButton(id, { title: text, text, mode: 'CONTAINED_TEXT', at, size }),
)

export const work = packWork({
  id: '1',
  screens: [{ id: 'SCREEN_1', title: '屏幕1', widgets }],
})
