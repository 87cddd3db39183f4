// What the editor knows of each widget type: how a new widget looks, which editors its property
// panel shows, and how its blocks are offered.

import { deepCopy } from '#base/deepValues.ts'

import type { Size, WidgetAttributes } from './records.ts'
import {
  getEditedType,
  getValidatorMax,
  getValidatorMin,
  type WidgetDropdownOption,
  type WidgetPropertyDescriptor,
  type WidgetTypeDescriptor,
  type WidgetValueType,
} from './widgetTypeDescriptor.ts'
import { getWidgetMessageKey, getWidgetNameKey, translateWidgetText } from './widgetTypeMessages.ts'
import { isExtensionType } from './widgetTypeRegistry.ts'
import { MAX_HEIGHT, MAX_WIDTH, MIN_HEIGHT, MIN_WIDTH } from './widgetTypes.ts'

export interface ComponentRecord {
  type: string
  icon: string
  /** A message key; empty when a content text names the widgets. */
  title: string
  contentTextField?: string
  hasAnyWidget: boolean
  previewAreaWidgetTitle: string
  /** The class of an extension widget. */
  component?: unknown
  widget: { size?: Size; isGlobalWidget: boolean; attributes: WidgetAttributes }
  /** In the panel's order; the items of an inner list stand side by side. */
  editConfig: (PropertyPanelItem | PropertyPanelItem[])[]
  isInvisibleWidget: boolean
  blockConfig: WidgetBlockConfig
}

interface PropertyPanelItem {
  type: string
  label?: string
  key?: string
  addonAfter?: string
  dropdown?: WidgetDropdownOption[]
  hasDisableOrVisible?: boolean
  /** Least and greatest width, then height. */
  sizeRange?: [[number, number], [number, number]]
  url?: string
}

export interface WidgetBlockConfig {
  type: string
  category: { iconId: string; blocks: string }
  /** The toolbox's blocks for one widget, as XML texts. */
  getTemplate(widgetId: string): string[]
  blockDeclareGroup: { setBlockGroupSnippet(): void; setBlockGroupProfile(): void }
  renameBlocksInfo: { blocksList: string[]; fieldName: string }
  topBlocks: string[]
  categoryClass: { text: string; iconId: string; blocks: string[] }
}

export function createComponentRecord(
  types: WidgetTypeDescriptor,
  component?: unknown,
): ComponentRecord {
  const nameKey = getWidgetNameKey(types.type)
  // Not the same as in the type's registry: there a missing value means a visible widget.
  const isInvisibleWidget = types.isInvisibleWidget ?? true
  const attributes = types.properties
    .filter(isAttribute)
    .map(({ key, defaultValue }) => [key, deepCopy(defaultValue)])
  return {
    type: types.type,
    icon: types.icon,
    title: types.contentTextField ? '' : nameKey,
    contentTextField: types.contentTextField,
    hasAnyWidget: Boolean(types.hasAnyWidget),
    previewAreaWidgetTitle: nameKey,
    component,
    widget: {
      size: {
        width: defaultLength(types, '__width') ?? (isInvisibleWidget ? 0 : 100),
        height: defaultLength(types, '__height') ?? (isInvisibleWidget ? 0 : 60),
      },
      isGlobalWidget: types.isGlobalWidget ?? true,
      attributes: Object.fromEntries(attributes),
    },
    editConfig: createEditConfig(types, isInvisibleWidget),
    isInvisibleWidget,
    blockConfig: createBlockConfig(types),
  }
}

type BlockTemplateBuilder = (
  widgetId: string,
  type: string,
  types: WidgetTypeDescriptor,
  isAnyWidget: boolean,
) => string[]

let buildBlockTemplate: BlockTemplateBuilder = () => []

/** The toolbox brings what writes its blocks. Without a toolbox, in the player, there are none. */
export function setBlockTemplateBuilder(builder: BlockTemplateBuilder): void {
  buildBlockTemplate = builder
}

/** The toolbox's blocks that act on any widget of the type. */
export const getAnyWidgetTemplate = (types: WidgetTypeDescriptor): string[] =>
  buildBlockTemplate('null', types.type, types, true)

const RECORD_PROPERTIES = new Set([
  '__width',
  '__height',
  '__position',
  '__size',
  '__opacity',
  '__visible',
  '__disabled',
])

const isAttribute = ({ key }: WidgetPropertyDescriptor) => !RECORD_PROPERTIES.has(key)

const findProperty = (types: WidgetTypeDescriptor, key: string) =>
  types.properties.find((property) => property.key === key)

const defaultLength = (types: WidgetTypeDescriptor, key: '__width' | '__height') =>
  findProperty(types, key)?.defaultValue as number | undefined

function createEditConfig(
  types: WidgetTypeDescriptor,
  isInvisibleWidget: boolean,
): ComponentRecord['editConfig'] {
  const canDisable = Boolean(findProperty(types, '__disabled'))
  const canHide = Boolean(findProperty(types, '__visible'))
  const title = { type: 'WidgetTitle', hasDisableOrVisible: canDisable || canHide }
  const editors = types.properties
    .filter(isAttribute)
    .filter(({ readonly, hidePropertyEditor }) => !readonly && !hidePropertyEditor)
    .map((property) => createPropertyEditor(types.type, property))
  const help = types.docs?.url ? [{ type: 'HelpUrl', url: types.docs.url }] : []
  if (isInvisibleWidget) return [title, ...editors, ...help]

  const width = findProperty(types, '__width')?.validators
  const height = findProperty(types, '__height')?.validators
  return [
    title,
    [{ type: 'VisibleSwitch' }, ...(canDisable ? [{ type: 'DisabledSwitch' }] : [])],
    ...editors,
    { type: 'WidgetOpacity' },
    {
      type: 'Size',
      label: '',
      key: 'size',
      sizeRange: [
        [getValidatorMin(width) ?? MIN_WIDTH, getValidatorMax(width) ?? MAX_WIDTH],
        [getValidatorMin(height) ?? MIN_HEIGHT, getValidatorMax(height) ?? MAX_HEIGHT],
      ],
    },
    { type: 'Coordinate', label: '', key: 'position' },
    ...help,
  ]
}

function createPropertyEditor(type: string, property: WidgetPropertyDescriptor): PropertyPanelItem {
  // The labels of extension widgets are texts, found in the catalogue under the property's key.
  const isExtension = isExtensionType(type)
  const dropdown = isExtension
    ? property.dropdown
    : property.dropdown?.map(({ label, value }) => ({
        label: translateWidgetText(type, label) ?? label,
        value,
      }))
  return {
    type: property.editorType ?? (dropdown ? 'Select' : editorOf(property)),
    label: getWidgetMessageKey(type, isExtension ? property.key : property.label),
    key: property.key,
    addonAfter: property.unit,
    ...(dropdown && { dropdown }),
  }
}

const EDITORS: Partial<Record<WidgetValueType, string>> = {
  number: 'InputNumber',
  boolean: 'AntSwitch',
  color: 'Color',
}

function editorOf(property: WidgetPropertyDescriptor): string {
  const type = getEditedType(property)
  return (type && EDITORS[type]) ?? 'TextInput'
}

const createBlockConfig = (types: WidgetTypeDescriptor): WidgetBlockConfig => ({
  type: types.type,
  category: { iconId: types.icon, blocks: types.type },
  getTemplate: (widgetId) => buildBlockTemplate(widgetId, types.type, types, false),
  blockDeclareGroup: { setBlockGroupSnippet() {}, setBlockGroupProfile() {} },
  renameBlocksInfo: {
    blocksList: ['widget_event', 'widget_method', 'widget_get', 'widget_set'],
    fieldName: 'WIDGET_ID',
  },
  topBlocks: [],
  categoryClass: { text: '', iconId: '', blocks: [] },
})
