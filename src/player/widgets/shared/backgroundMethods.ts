// What new buttons and inputs let programs do with their background: a template or a picture.
import { settings } from '#base/settings.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import { resolveImageUrl } from '#player/runtime/resources.ts'
import { VisibleWidget, type WidgetInstanceProps } from '#player/runtime/widgetInstances.ts'
import type { MethodBlockOptions, WidgetMethodDescriptor } from '#work/widgetTypeDescriptor.ts'

export class WidgetWithBackground extends VisibleWidget {
  templateMode: unknown

  constructor(props: WidgetInstanceProps) {
    super(props)
    this.templateMode = props.templateMode
  }

  setTemplateMode(mode: unknown, colour: unknown): void {
    this.setProps({ backgroundMode: 'TEMPLATE', templateMode: mode, backgroundColor: colour })
  }

  setBackgroundImage(image: unknown): void {
    const address = resolveImageUrl(image)
    const input = {
      type: 'error',
      messageId: 'imageNotExists',
      widgetId: this.__widgetId,
    } as const
    if (!WidgetValidator.condition(address, input)) return
    this.setProps({ backgroundMode: 'IMAGE', backgroundImage: address })
  }
}

interface TemplateChoices {
  /** Message key and value; the first one is the default. */
  modes: [label: string, mode: string][]
  colour: string
  /** What the two blocks have beyond the usual. */
  templateBlock?: MethodBlockOptions
  imageBlock?: MethodBlockOptions
}

export const backgroundMethods = ({
  modes,
  colour,
  templateBlock,
  imageBlock,
}: TemplateChoices): WidgetMethodDescriptor[] => [
  {
    key: 'setTemplateMode',
    label: 'templateMode',
    params: [
      {
        key: 'text',
        label: '',
        valueType: 'string',
        checkType: 'string',
        defaultValue: modes[0]?.[1],
        dropdown: modes.map(([label, mode]) => ({
          label,
          value: mode,
          image: `${settings.staticFileBase}tovi/image/template/${mode}.svg`,
          isHideFieldImage: true,
        })),
      },
      { key: 'backgroundColor', label: 'color', valueType: 'color', defaultValue: colour },
    ],
    blockOptions: { color: BLOCK_COLOR, callMethodLabel: 'set', ...templateBlock },
  },
  {
    key: 'setBackgroundImage',
    label: 'backgroundImage',
    params: [
      {
        key: 'text',
        label: '',
        valueType: 'image',
        checkType: 'string',
        defaultValue: 'default',
      },
    ],
    blockOptions: { color: BLOCK_COLOR, callMethodLabel: 'set', ...imageBlock },
  },
]

const BLOCK_COLOR = '#E76CEA'
