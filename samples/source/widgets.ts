// Widget records as the editor makes them, with what differs from its defaults.
import type { WidgetAttributes, WidgetRecord } from '#work/records.ts'

interface Placed {
  title: string
  at: [x: number, y: number]
  size: [width: number, height: number]
  hidden?: boolean
}

const widget = (
  type: string,
  id: string,
  { title, at: [x, y], size: [width, height], hidden, ...own }: Placed & WidgetAttributes,
  attributes: WidgetAttributes,
): WidgetRecord => ({
  id,
  type,
  title,
  position: { x, y },
  size: { width, height },
  visible: !hidden,
  opacity: 100,
  animationRecord: {},
  attributes: { ...attributes, ...own },
})

export const text = (id: string, properties: Placed & WidgetAttributes) =>
  widget('TEXT_WIDGET', id, properties, {
    content: '',
    color: '#333333FF',
    backgroundColor: '#FFFFFF00',
    fontFamily: 'sans-serif',
    fontSize: 16,
    textAlign: 'left',
    justifyContent: 'center',
    sizeAdaptive: 0,
  })

export const iconButton = (id: string, properties: Placed & WidgetAttributes) =>
  widget('BUTTON_WIDGET', id, properties, {
    text: '',
    color: '#5DC5FBFF',
    mode: 'CONTAINED_ICON',
    sizeType: 'MEDIUM',
    iconId: '',
    disabled: false,
  })

export const button = (id: string, properties: Placed & WidgetAttributes) =>
  widget('NEW_BUTTON_WIDGET', id, properties, {
    textVisible: true,
    text: '按钮',
    textColor: '#32383EFF',
    fontFamily: 'sans-serif',
    maxFontSize: 60,
    textAlign: 'center',
    iconVisible: false,
    iconId: '',
    iconColor: '#32383EFF',
    backgroundMode: 'TEMPLATE',
    templateMode: 'RECTANGLE_FILL',
    backgroundColor: '#B8DFFFFF',
    backgroundImage: '',
    imageResizeMode: 'contain',
    disabled: false,
  })

/** A picture that gives way under the finger. */
export const pictureButton = (
  id: string,
  { picture, ...properties }: Placed & WidgetAttributes & { picture: string },
) =>
  button(id, {
    ...properties,
    textVisible: false,
    backgroundMode: 'IMAGE',
    backgroundImage: picture,
  })
