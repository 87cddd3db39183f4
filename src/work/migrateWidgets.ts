/*
 * Upgrades the widget records of an old work by changing their `size` and `attributes` objects
 * directly, so callers read the result from the map they passed in. Each widget is sent to a step
 * by its type; texts also need a hidden page element to find their size. Run it once per work: a
 * second run on version 1 would turn automatic texts into fixed ones.
 */
import { settings } from '#base/settings.ts'
import { valueToText } from '#base/values.ts'

import type { Size, WidgetAttributes, WidgetRecord } from './records.ts'
import { getInputSizeSpec, getSwitchSize } from './widgetSizes.ts'
import {
  BackgroundMode,
  ImageResizeMode,
  SizeAdaptiveMode,
  TEXT_MIN_HEIGHT,
  TEXT_MIN_WIDTH,
  WidgetType,
} from './widgetTypes.ts'

/** The present form of saved projects and packaged works. */
export const PROJECT_VERSION = 3

/** Brings the widgets of a work of version 1 or 2 to the present form, in place. */
export function migrateWidgets(widgetMap: Record<string, WidgetRecord>, version: unknown): void {
  if (version !== 1 && version !== 2) return
  for (const widget of Object.values(widgetMap)) {
    if (widget.type === WidgetType.SWITCH_WIDGET) migrateSwitch(widget)
    // Version 2 needs only the switch step; the steps below are for version 1.
    if (version === 2) continue
    if (widget.type === WidgetType.IMAGE_WIDGET) migrateImage(widget)
    if (widget.type === WidgetType.TEXT_WIDGET && !widget.parentId) migrateText(widget)
    if (widget.type === WidgetType.INPUT_WIDGET) migrateInput(widget)
  }
}

function migrateSwitch({ size, attributes }: WidgetRecord): void {
  // An unknown mode or size type gives undefined, which `Object.assign` ignores, so the stored
  // size stays.
  Object.assign(size, getSwitchSize(attributes.mode, attributes.sizeType))
  Object.assign(attributes, {
    backgroundMode: BackgroundMode.TEMPLATE,
    imageResizeMode: ImageResizeMode.CONTAIN,
  })
}

function migrateImage({ attributes }: WidgetRecord): void {
  if (attributes.fileId === '') attributes.fileId = settings.defaultImageAddress
}

function migrateText({ size, attributes }: WidgetRecord): void {
  // Must come before measuring: `textContent` doesn't decode entities, so "&nbsp;" would be
  // measured as six characters.
  const content = valueToText(attributes.content).replace(/&nbsp;/g, ' ')
  attributes.content = content
  // Until its size is changed, an automatic text is stored with the least size, however long it is.
  const isAutomatic =
    attributes.sizeAdaptive === SizeAdaptiveMode.AUTO_ALL &&
    size.width === TEXT_MIN_WIDTH &&
    size.height === TEXT_MIN_HEIGHT
  if (isAutomatic) Object.assign(size, measureText(content, attributes))
  // Every other text becomes fixed, even one stored as AUTO_WIDTH or AUTO_HEIGHT.
  attributes.sizeAdaptive = isAutomatic ? SizeAdaptiveMode.AUTO_HEIGHT : SizeAdaptiveMode.FIXED
}

function migrateInput({ size, attributes }: WidgetRecord): void {
  const sizeSpec = getInputSizeSpec(attributes.sizeType)
  // MEDIUM gives height 48 and font size 16; the width is left alone.
  if (sizeSpec) {
    size.height = sizeSpec.height
    attributes.fontSize = sizeSpec.fontSize
  }
  if (attributes.color) attributes.backgroundColor = attributes.color
  if (attributes.mode) attributes.templateMode = attributes.mode
  Object.assign(attributes, {
    placeholderColor: '#c1c1c1',
    valueColor: '#333333',
    fontFamily: 'sans-serif',
    backgroundMode: BackgroundMode.TEMPLATE,
    backgroundImage: settings.defaultInputBackgroundAddress,
    imageResizeMode: ImageResizeMode.CONTAIN,
  })
}

/** Rounds up: a box that is a fraction too narrow would break the text's last character. */
function measureText(content: string, { fontSize, fontFamily }: WidgetAttributes): Size {
  const element = getMeasuringElement()
  // The element is shared, so an empty value clears the font size of the text measured before.
  element.style.fontSize = fontSize ? `${valueToText(fontSize)}px` : ''
  element.style.fontFamily = valueToText(fontFamily)
  element.textContent = content
  // The box includes 6px of padding on each side: text 88.3 wide gives 100.3, stored as 101.
  const { width, height } = element.getBoundingClientRect()
  element.textContent = ''
  return {
    width: Math.max(TEXT_MIN_WIDTH, Math.ceil(width)),
    height: Math.max(TEXT_MIN_HEIGHT, Math.ceil(height)),
  }
}

const MEASURING_ELEMENT_ID = '__textWidgetMigrateContainer'

/**
 * Creates the element on first use and finds it by id afterwards. It is hidden by `visibility`,
 * since `display: none` would measure as zero.
 */
function getMeasuringElement(): HTMLElement {
  const present = document.getElementById(MEASURING_ELEMENT_ID)
  if (present) return present
  const element = document.createElement('div')
  element.id = MEASURING_ELEMENT_ID
  Object.assign(element.style, {
    whiteSpace: 'pre',
    wordBreak: 'break-all',
    position: 'absolute',
    // Below the player it would make the page scroll.
    top: '0',
    left: '0',
    zIndex: '-100',
    visibility: 'hidden',
    padding: '6px',
  })
  return document.body.appendChild(element)
}
