// Widget records as the editor makes them, with what differs from its defaults.
import { LIST_VIEWER_TEMPLATE_SLOTS, type ListViewerSlotName } from '#work/listViewerTemplates.ts'
import type { WidgetAttributes, WidgetRecord } from '#work/records.ts'
import type { ListViewerTemplate } from '#work/widgetTypes.ts'

/**
 * What the helpers below take apart from a widget's own attributes. Leaving out hidden makes the
 * widget visible.
 */
interface Placed {
  title: string
  at: [x: number, y: number]
  size: [width: number, height: number]
  hidden?: boolean
}

/**
 * Splits the given properties: title, place, size and visibility go to the record itself, and
 * everything else ends up in attributes. These are spread last and win over the defaults, so a
 * text with fontSize 30 loses the 16 but stays left-aligned. A field of the record, such as
 * animationRecord, can't be passed this way; it has to be set on the returned record.
 */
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

/**
 * The last two digits of a colour are its opacity, so this background can't be seen until a caller
 * gives another.
 */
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

/**
 * Another type than that of button, with other attributes: here the look comes from mode and
 * sizeType, there from templateMode. The ids differ in their prefix accordingly.
 */
export const iconButton = (id: string, properties: Placed & WidgetAttributes) =>
  widget('BUTTON_WIDGET', id, properties, {
    text: '',
    color: '#5DC5FBFF',
    mode: 'CONTAINED_ICON',
    sizeType: 'MEDIUM',
    iconId: '',
    disabled: false,
  })

/**
 * label and pictureButton are built on this as well, so a changed default reaches them unless they
 * or their callers set it.
 */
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

/** Words alone, for programs that can't reach text widgets. */
export const label = (id: string, properties: Placed & WidgetAttributes) =>
  button(id, { backgroundColor: '#FFFFFF00', ...properties })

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

/**
 * Also the base of card, which names no file and shows just the background colour with its round
 * corners.
 */
export const picture = (id: string, properties: Placed & WidgetAttributes) =>
  widget('IMAGE_WIDGET', id, properties, {
    fileId: '',
    backgroundColor: '#FFFFFF00',
    borderRadius: 0,
    resizeMode: 'contain',
  })

/** A coloured area with round corners, to put others on. */
export const card = (id: string, properties: Placed & WidgetAttributes) =>
  picture(id, { backgroundColor: '#FFFFFFFF', borderRadius: 16, ...properties })

/**
 * The colour and templateMode belong together: a caller that wants a filled field gives both, as
 * the background colour alone leaves the outlined template in place.
 */
export const textInput = (id: string, properties: Placed & WidgetAttributes) =>
  widget('INPUT_WIDGET', id, properties, {
    value: '',
    placeholder: '请输入',
    placeholderColor: '#C1C1C1FF',
    valueColor: '#333333FF',
    fontFamily: 'sans-serif',
    fontSize: 14,
    textAlign: 'left',
    backgroundMode: 'TEMPLATE',
    templateMode: 'OUTLINED_NORMAL',
    backgroundColor: '#5DC5FBFF',
    backgroundImage: '',
    imageResizeMode: 'contain',
    disabled: false,
  })

/**
 * Starts switched off. A program that keeps the state elsewhere has to set the switch when its
 * screen opens.
 */
export const toggle = (id: string, properties: Placed & WidgetAttributes) =>
  widget('SWITCH_WIDGET', id, properties, {
    value: false,
    disabled: false,
    mode: 'PRIMARY',
    sizeType: 'MEDIUM',
    color: '#5DC5FBFF',
    backgroundMode: 'TEMPLATE',
    imageResizeMode: 'contain',
  })

/**
 * Runs from 0 to 100 in steps of 1. A caller that moves minValue above 0 should give a value too,
 * since the default stays at 0.
 */
export const slider = (id: string, properties: Placed & WidgetAttributes) =>
  widget('SLIDER_WIDGET', id, properties, {
    value: 0,
    minValue: 0,
    maxValue: 100,
    step: 1,
    direction: 'HORIZONTAL',
    sliderType: 'TEMPLATE',
    mode: 'DEFAULT',
    color: '#5DC5FBFF',
    disabled: false,
  })

/**
 * The helper device is declared further down. That works because it is looked up when audio is
 * called, and not while the module is still loading.
 */
export const audio = (id: string, title: string, sound: string) =>
  device('AUDIO_WIDGET', id, { title, fileId: sound, audioVolume: 100, audioRate: 100 })

/** Its fields, by key, are what the document holds when the app starts for the first time. */
export const localDocument = (id: string, title: string, fields: Record<string, unknown>) =>
  device('NEW_LOCAL_STORAGE_WIDGET', id, {
    title,
    fields: Object.entries(fields).map(([key, value], index) => ({
      id: `DOC_KEY_${index + 1}`,
      key,
      value,
      type: typeof value,
    })),
  })

/** Columns by their ids, and what the table holds when the app starts for the first time. */
export const table = (
  id: string,
  title: string,
  columns: Record<string, string>,
  rows: Record<string, string>[],
) =>
  device('TABLE_DATA_WIDGET', id, {
    title,
    db: {
      header: Object.fromEntries(
        Object.entries(columns).map(([column, field]) => [column, { field, width: 120 }]),
      ),
      data: rows.map((row, index) => ({ rowId: `ROW_${index + 1}`, ...row })),
    },
  })

/**
 * The chosen option is given by its words, not by its position, and may be left out.
 */
type OptionGroup = Placed & WidgetAttributes & { options: string[]; chosen?: string }

/**
 * Turns plain words into option records. With the options A, B and C and B chosen, only B is
 * selected. Without a choice, or with one that isn't in the list, none is; options with equal
 * words would be selected together.
 */
const optionGroup = (type: string, id: string, { options, chosen, ...properties }: OptionGroup) =>
  widget(type, id, properties, {
    options: options.map((content) => ({
      content,
      state: 'none',
      isSelected: content === chosen,
    })),
    color: '#5DC5FBFF',
    headline: '',
    headlineVisible: false,
    sizeType: 'MEDIUM',
    disabled: false,
  })

/**
 * The mode stands before the properties, so a caller can still ask for another one.
 */
export const radio = (id: string, properties: OptionGroup) =>
  optionGroup('RADIO_WIDGET', id, { mode: 'BUTTON', ...properties })

/**
 * Takes a single chosen text like radio, so a group with several different ticks at the start
 * can't be described through it.
 */
export const checkbox = (id: string, properties: OptionGroup) =>
  optionGroup('CHECKBOX_WIDGET', id, properties)

/**
 * Date and time pickers differ in their type alone, so a default changed here changes both.
 */
const picker = (type: string, id: string, properties: Placed & WidgetAttributes) =>
  widget(type, id, properties, {
    timeStamp: 0,
    color: '#333333FF',
    backgroundColor: '#F4F4F6FF',
    fontSize: 16,
  })

export const datePicker = (id: string, properties: Placed & WidgetAttributes) =>
  picker('DATE_PICKER_WIDGET', id, properties)

export const timePicker = (id: string, properties: Placed & WidgetAttributes) =>
  picker('TIME_PICKER_WIDGET', id, properties)

export const webView = (id: string, properties: Placed & WidgetAttributes) =>
  widget('WEB_VIEW_WIDGET', id, properties, { url: '', refreshTimestamp: 0, disabled: false })

/**
 * What a list needs beyond its place: the table that it reads, the template that lays out its
 * items, and a column for each slot in use. Slots that are left out get no widget.
 */
interface List {
  tableId: string
  template: ListViewerTemplate
  /** For each slot the id of its column, and what its widget shows when the table has no rows. */
  slots: Partial<Record<ListViewerSlotName, { column: string } & WidgetAttributes>>
}

/** The list, and after it the widgets of its slots. */
export function listViewer(
  id: string,
  { tableId, template, slots, ...properties }: Placed & WidgetAttributes & List,
): WidgetRecord[] {
  // The column is taken out because it belongs to the binding in the slot. What remains in own are
  // attributes of the widget in that slot.
  const children = Object.entries(slots).map(([name, { column, ...own }]) => {
    // The template decides which type of widget a slot has and what its defaults are. The types
    // accept any slot name with any template, so a slot that the chosen template lacks shows up
    // only here, as an error while the list is being made.
    const { widgetType, attributes } =
      LIST_VIEWER_TEMPLATE_SLOTS[template][name as ListViewerSlotName]!
    const place: Placed = { title: name, at: [0, 0], size: [100, 40] }
    // Type and slot name make up the id, and as slot names are keys of one object, it is unique
    // within the list.
    const child = widget(widgetType, `${widgetType}_${name}`, { ...place, ...own }, attributes)
    const slot = { label: name, widgetId: child.id, dataBindings: column }
    // The child points to the list by parentId, and the list names its children in widgetIds
    // below. Both directions have to be kept in step.
    return { name, slot, record: { ...child, parentId: id } }
  })
  // The map joins each slot name to the id of its widget and the column that fills it; the rows
  // themselves stay in the table named by dataSource.
  const list = widget('NEW_LIST_VIEWER_WIDGET', id, properties, {
    dataSource: tableId,
    templateType: template,
    templateRenderType: 'card',
    templateSlotMap: Object.fromEntries(children.map(({ name, slot }) => [name, slot])),
    backgroundColor: '#FFFFFF00',
    disabled: false,
  })
  const records = children.map(({ record }) => record)
  // A flat array rather than a tree, so the caller spreads it into the widgets of the screen.
  return [{ ...list, widgetIds: records.map((record) => record.id) }, ...records]
}

/** A widget whose code travels in the work. */
export const extensionWidget = (id: string, type: string, properties: Placed & WidgetAttributes) =>
  widget(type, id, properties, {})

/** A feature of the phone: nothing shows it. */
export const device = (
  type: string,
  id: string,
  { title, ...attributes }: { title: string } & WidgetAttributes,
) => widget(type, id, { title, at: [0, 0], size: [0, 0] }, attributes)

/**
 * An actor or a brush has a point but no size, so size is missing here and onCanvas fills in
 * zeros.
 */
interface ActorPlace {
  title: string
  /** In stage units, from the middle of the canvas and upwards. */
  at: [x: number, y: number]
  hidden?: boolean
}

/**
 * Brings the stage's widgets into the common form. The position is passed on unchanged, so its
 * numbers mean stage units in the record too.
 */
const onCanvas = (
  type: string,
  id: string,
  { title, at, hidden, ...own }: ActorPlace & WidgetAttributes,
  attributes: WidgetAttributes,
) => widget(type, id, { title, at, size: [0, 0], hidden, ...own }, attributes)

/** Each action by its name, with the pictures that it shows in turn. It wears the first one. */
export function actor(
  id: string,
  { actions, ...properties }: ActorPlace & WidgetAttributes & { actions: Record<string, string[]> },
) {
  // Actions are numbered from 1 in the order in which they are written. The id of a style comes
  // from its picture, so the same picture has the same style id in whichever action it appears.
  const actionList = Object.entries(actions).map(([name, pictures], index) => ({
    id: `ACTOR_ACTION_${index + 1}`,
    name,
    interval: 200,
    styleList: pictures.map((source) => ({ id: `STYLE_${source}`, source })),
  }))
  // The first picture of the first action is worn at the start, which makes the order of the
  // actions matter. With no actions, or an empty first one, the id is undefined instead of an
  // error.
  return onCanvas('ACTOR_WIDGET', id, properties, {
    actionList,
    selectedStyleId: actionList[0]?.styleList[0]?.id,
    scale: 1,
    rotation: 0,
  })
}

/**
 * Goes among the children of a canvas like an actor, and the canvas then gives it its parentId.
 */
export const brush = (id: string, properties: ActorPlace & WidgetAttributes) =>
  onCanvas('BRUSH_WIDGET', id, properties, {
    color: '#333333FF',
    penSize: 4,
    cursorShape: 'NONE',
    rotation: 0,
  })

/** A canvas, followed by what stands on it. */
export const canvas = (
  id: string,
  { children, ...properties }: Placed & WidgetAttributes & { children: WidgetRecord[] },
): WidgetRecord[] => [
  {
    ...widget('CANVAS_WIDGET', id, properties, {
      coordinateRatio: 2,
      backgroundColor: '#FFFFFFFF',
      backgroundImage: '',
      resizeMode: 'cover',
    }),
    widgetIds: children.map((child) => child.id),
  },
  ...children.map((child) => ({ ...child, parentId: id })),
]
