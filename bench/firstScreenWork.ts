import { packWork } from '../samples/source/work.ts'
import { buttons } from './buttons.ts'

export const work = packWork({
  id: '1',
  screens: [{ id: 'SCREEN_1', title: '屏幕1', widgets: buttons }],
})
