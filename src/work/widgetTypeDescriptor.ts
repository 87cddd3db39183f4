// How a widget type describes itself: the packages of our own widgets and the code of extension
// widgets are written in this form, so its names can't change.

export interface WidgetTypeDescriptor {
  type: string
  /** An icon id; extension widgets may give a picture's address. */
  icon: string
  /** A key of the package's messages; for extension widgets the title itself. */
  title: string
  version?: string
  platforms?: ('web' | 'android' | 'ios')[]
  /** When missing, new widgets belong to the work and not to one screen. */
  isGlobalWidget?: boolean
  /**
   * Don't fill it in when it is missing. Such a type has the properties of visible widgets, but
   * the editor lists it with the invisible ones, and it is not drawn.
   */
  isInvisibleWidget?: boolean
  /** Whether blocks can act on any widget of the type, by an id given while the work runs. */
  hasAnyWidget?: boolean
  /** The property whose text names the widget in the editor. */
  contentTextField?: string
  docs?: { url?: string }
  properties: WidgetPropertyDescriptor[]
  methods: WidgetMethodDescriptor[]
  events: WidgetEventDescriptor[]
}

export type WidgetValueType =
  | 'string'
  | 'multilineString'
  | 'number'
  | 'boolean'
  | 'color'
  | 'image'
  | 'icon'
  | 'richTextString'
  | 'array'
  | 'object'

type OneOrMore<T> = T | T[]

export interface WidgetPropertyDescriptor {
  /** Keys that begin with "__" are about the widget's record, not about its attributes. */
  key: string
  label: string
  valueType: OneOrMore<WidgetValueType>
  defaultValue?: unknown
  /** What a block may plug in; the value type when missing. */
  checkType?: OneOrMore<WidgetValueType>
  /** The property panel's editor. */
  editorType?: string
  dropdown?: WidgetDropdownOption[]
  readonly?: boolean
  hidePropertyEditor?: boolean
  unit?: string
  tooltip?: string
  validators?: PropertyValidators
  blockOptions?: PropertyBlockOptions
}

export interface WidgetMethodDescriptor {
  /** Names the instance's function. */
  key: string
  label: string
  params: WidgetParamDescriptor[]
  /** Only for methods that give a value. */
  valueType?: OneOrMore<WidgetValueType>
  tooltip?: string
  blockOptions?: MethodBlockOptions
}

export interface WidgetEventDescriptor {
  key: string
  label: string
  params: WidgetParamDescriptor[]
  /** Each is a choice on the block; the chosen value is appended to the event's name. */
  subTypes?: { key: string; dropdown: WidgetDropdownOption[] }[]
  tooltip?: string
  blockOptions?: EventBlockOptions
}

export interface WidgetParamDescriptor {
  key: string
  label: string
  labelAfter?: string
  valueType: OneOrMore<WidgetValueType>
  checkType?: OneOrMore<WidgetValueType>
  defaultValue?: unknown
  dropdown?: WidgetDropdownOption[]
}

export interface WidgetDropdownOption {
  label: string
  value: unknown
  /** A preview, shown in the list; on the block too unless it is hidden there. */
  image?: string
  isHideFieldImage?: boolean
}

type Rule<Value, Options = unknown> = Value | ({ value: Value; message?: string } & Options)

/** Both bounds belong to the range, whatever their names say. */
export interface PropertyValidators {
  notEmpty?: Rule<boolean, { trim?: boolean }>
  maxLength?: Rule<number, { trim?: boolean }>
  minLength?: Rule<number, { trim?: boolean }>
  greaterThan?: Rule<number>
  lessThan?: Rule<number>
  isInteger?: Rule<boolean>
}

interface BlockPlace {
  /** Replaces the block's computed place in the toolbox. */
  order?: number
  /** The text of a divider above the block. */
  line?: string
}

interface AccessorBlockOptions extends BlockPlace {
  generateBlock?: boolean
  /** The gap below the block, in pixels. */
  space?: number
  /** Properties that this one block offers. */
  keys?: string[]
}

export interface PropertyBlockOptions {
  generateBlock?: boolean
  /** `func` names the operation that programs call instead of `getProperty`. */
  getter?: AccessorBlockOptions & { func?: string }
  /** `func` names an operation, too, or stores the value itself. */
  setter?: AccessorBlockOptions & { func?: string | PropertySetter }
}

type PropertySetter = (access: {
  setProperty(id: string, key: string, value: unknown): void
  getProperty(id: string, key: string): unknown
  id: string
  key: string
  value: unknown
}) => void

export interface MethodBlockOptions extends BlockPlace {
  generateBlock?: boolean
  space?: number
  icon?: string
  color?: string
  inputsInline?: boolean
  /** The label before the method's own: none, or a message key in place of the usual one. */
  callMethodLabel?: false | string
}

interface EventBlockOptions extends BlockPlace {
  icon?: string
}

export const OPACITY_PROPERTY: WidgetPropertyDescriptor = {
  key: '__opacity',
  label: '',
  valueType: 'number',
  defaultValue: 100,
  validators: { lessThan: 100, greaterThan: 0, isInteger: true },
}

export const VISIBLE_PROPERTY: WidgetPropertyDescriptor = {
  key: '__visible',
  label: '',
  valueType: 'boolean',
  defaultValue: true,
}

export const DISABLED_PROPERTY: WidgetPropertyDescriptor = {
  key: '__disabled',
  label: '',
  valueType: 'boolean',
  defaultValue: false,
}

/** One block that sets or reads height or width: its choices are the type's own two properties. */
export const SIZE_PROPERTY: WidgetPropertyDescriptor = {
  key: '__size',
  label: '',
  valueType: 'number',
  defaultValue: 100,
  readonly: true,
  blockOptions: {
    setter: { keys: ['__height', '__width'] },
    getter: { keys: ['__height', '__width'] },
  },
}

const POSITION_PROPERTY: WidgetPropertyDescriptor = {
  key: '__position',
  label: '',
  valueType: 'number',
  defaultValue: 100,
}

/** What every visible widget has; properties that the type declares itself stay as they are. */
export function addVisibleReservedProperties(types: WidgetTypeDescriptor): void {
  if (types.isInvisibleWidget === true) return
  for (const property of [OPACITY_PROPERTY, POSITION_PROPERTY, VISIBLE_PROPERTY]) {
    const isDeclared = types.properties.some(({ key }) => key === property.key)
    if (!isDeclared) types.properties.push({ ...property })
  }
}

/** The type that an editor lets people enter, of those that the property's values may have. */
export function getEditedType({
  valueType,
  defaultValue,
}: WidgetPropertyDescriptor): WidgetValueType | undefined {
  const types = [valueType].flat()
  return types.find((type) => type === typeof defaultValue) ?? types[0]
}

export const getValidatorMin = (validators?: PropertyValidators): number | undefined =>
  boundOf(validators?.greaterThan)

export const getValidatorMax = (validators?: PropertyValidators): number | undefined =>
  boundOf(validators?.lessThan)

const boundOf = (rule?: Rule<number>) => (typeof rule === 'object' ? rule.value : rule)
