import { translateWidgetText } from '#editor/editor.ts'
// What the card of a widget lists: all that its type's descriptor gives a name to.
import {
  getValidatorMax,
  getValidatorMin,
  type WidgetDropdownOption,
  type WidgetPropertyDescriptor,
  type WidgetTypeDescriptor,
  type WidgetValueType,
} from '#work/widgetTypeDescriptor.ts'

export interface ShownProperty {
  key: string
  label: string
  type: WidgetValueType | undefined
  choices?: WidgetDropdownOption[] | undefined
  min?: number | undefined
  max?: number | undefined
}

/** The blocks say it in more words. */
const SHORT_LABELS: Record<string, string | undefined> = {
  textVisible: '显示文本',
  iconVisible: '显示图标',
  templateMode: '样式',
  backgroundColor: '背景颜色',
  backgroundImage: '背景图片',
}

export const listProperties = (types: WidgetTypeDescriptor): ShownProperty[] =>
  types.properties
    .filter(({ key, readonly, editorType }) => {
      // Sizes and the like stand in the record; a group has its members in this list.
      return !key.startsWith('__') && !readonly && editorType !== key
    })
    .flatMap((property) => describe(types, property) ?? [])

function describe(
  { type, methods }: WidgetTypeDescriptor,
  property: WidgetPropertyDescriptor,
): ShownProperty | undefined {
  const label = SHORT_LABELS[property.key] ?? translateWidgetText(type, property.label)
  if (!label) return undefined
  // Some choices stand with the method that programs call in place of setting the property.
  const setter = methods.find((method) => method.label === property.label)?.params[0]
  const choices = property.dropdown ?? setter?.dropdown
  return {
    key: property.key,
    label: label.replace(/\s/g, ''),
    type: [setter?.valueType ?? property.valueType].flat()[0],
    choices: choices?.map(({ label: text, value }) => ({
      label: translateWidgetText(type, text) ?? text,
      value,
    })),
    min: getValidatorMin(property.validators),
    max: getValidatorMax(property.validators),
  }
}
