/*
 * Describes the button as data: its properties with their defaults and limits, its methods, its
 * press event and the Chinese words for them. Small helpers build the repeated parts, such as
 * properties that are edited within a group and options that leave out blocks. Labels like "show"
 * or "textAlign" are keys into the messages at the end, so a renamed label needs its message
 * renamed with it. Sizes, colours and template modes come from the button's model, which the view
 * reads too, so a changed limit there reaches both the property panel and the drawing.
 */
import type { WidgetPackage } from '#work/widgetPackages.ts'
import {
  DISABLED_PROPERTY,
  OPACITY_PROPERTY,
  SIZE_PROPERTY,
  VISIBLE_PROPERTY,
  type WidgetDropdownOption,
  type WidgetPropertyDescriptor,
} from '#work/widgetTypeDescriptor.ts'
import { BackgroundMode, ImageResizeMode, TextAlign } from '#work/widgetTypes.ts'

import { backgroundMethods, WidgetWithBackground } from '../shared/backgroundMethods.ts'
import {
  BUTTON_BACKGROUND_COLOR,
  BUTTON_BACKGROUND_IMAGE,
  BUTTON_DEFAULT_MAX_FONT_SIZE,
  BUTTON_FONT_FAMILY,
  BUTTON_ICON,
  BUTTON_ICON_COLOR,
  BUTTON_MAX_FONT_SIZE,
  BUTTON_MAX_HEIGHT,
  BUTTON_MAX_WIDTH,
  BUTTON_MIN_FONT_SIZE,
  BUTTON_MIN_HEIGHT,
  BUTTON_MIN_WIDTH,
  BUTTON_TEXT_COLOR,
  ButtonTemplateMode,
} from './newButtonModel.ts'

/** Drawn by the button view; this holds the properties for the program's general operations. */
export class NewButtonWidget extends WidgetWithBackground {}

/**
 * Its effect depends on where it stands. As the whole of blockOptions it applies to the property
 * altogether, as for fontFamily. Under getter or setter it switches off just that side:
 * backgroundColor uses it for the setter and keeps its getter. The same object is shared by all
 * these places, so a field added here would reach every one of them.
 */
const noBlock = { generateBlock: false }

/** One editor of the property panel for several of the properties below. */
const editorGroup = (key: string): WidgetPropertyDescriptor => ({
  key,
  label: key,
  valueType: 'string',
  defaultValue: '',
  editorType: key,
  blockOptions: noBlock,
})

/** For properties that one of the groups edits. The card in `stand-ins/` has no groups and lists them one by one. */
const edited = (property: WidgetPropertyDescriptor): WidgetPropertyDescriptor => ({
  ...property,
  hidePropertyEditor: true,
})

/**
 * Shared by the switches for text and icon. The values are truth values and not texts. The view
 * turns what it gets into text and compares it with "true", so true from this list and the text
 * "true" from a program both show the part, and false hides it.
 */
const shownOrHidden: WidgetDropdownOption[] = [
  { label: 'show', value: true },
  { label: 'hide', value: false },
]

/**
 * For properties that a program may set but not read through a block. It says nothing about the
 * setter, so a property can spread it and add setter options of its own without a clash, as
 * textVisible does with the line "text" and iconVisible with the line "icon".
 */
const onlySetter = { getter: noBlock }

/**
 * The order of the properties matters: the eight from textVisible to iconColor have the setters
 * that the orders 30008.2 and 30008.3 below count on, so adding or removing one there moves the
 * background blocks out of place. A new button is 120 by 40 with its text shown and its icon
 * hidden, which the view draws with a font size of 16, although maxFontSize starts at 60. The
 * event is a single one with three kinds of press to choose from, and it hands no parameters to
 * the program.
 */
export const newButtonPackage: WidgetPackage = {
  types: {
    type: 'NEW_BUTTON_WIDGET',
    icon: BUTTON_ICON,
    title: 'widgetName',
    contentTextField: 'text',
    platforms: ['web', 'android', 'ios'],
    isGlobalWidget: false,
    isInvisibleWidget: false,
    hasAnyWidget: true,
    properties: [
      VISIBLE_PROPERTY,
      DISABLED_PROPERTY,
      editorGroup('ButtonTextGroup'),
      editorGroup('ButtonIconGroup'),
      editorGroup('ButtonBackground'),
      edited({
        key: 'textVisible',
        label: 'text',
        valueType: 'boolean',
        defaultValue: true,
        dropdown: shownOrHidden,
        blockOptions: { ...onlySetter, setter: { line: 'text' } },
      }),
      edited({
        key: 'text',
        label: 'textContent',
        valueType: 'string',
        defaultValue: '按钮',
        checkType: ['string', 'number', 'boolean', 'array'],
        blockOptions: { getter: { line: 'returnValue' } },
      }),
      edited({
        key: 'textColor',
        label: 'textColor',
        valueType: 'color',
        defaultValue: BUTTON_TEXT_COLOR,
      }),
      edited({
        key: 'maxFontSize',
        label: 'maxFontSize',
        valueType: 'number',
        defaultValue: BUTTON_DEFAULT_MAX_FONT_SIZE,
        validators: {
          greaterThan: { value: BUTTON_MIN_FONT_SIZE, message: 'outOfRange' },
          lessThan: { value: BUTTON_MAX_FONT_SIZE, message: 'outOfRange' },
          isInteger: true,
        },
        blockOptions: onlySetter,
      }),
      edited({
        key: 'textAlign',
        label: 'textAlign',
        valueType: 'string',
        defaultValue: TextAlign.CENTER,
        dropdown: [
          { label: 'left', value: TextAlign.LEFT },
          { label: 'center', value: TextAlign.CENTER },
          { label: 'right', value: TextAlign.RIGHT },
        ],
        blockOptions: onlySetter,
      }),
      edited({
        key: 'iconVisible',
        label: 'icon',
        valueType: 'boolean',
        defaultValue: false,
        dropdown: shownOrHidden,
        blockOptions: { ...onlySetter, setter: { line: 'icon' } },
      }),
      edited({
        key: 'iconId',
        label: 'iconId',
        valueType: 'icon',
        defaultValue: '',
        blockOptions: onlySetter,
      }),
      edited({
        key: 'iconColor',
        label: 'iconColor',
        valueType: 'color',
        defaultValue: BUTTON_ICON_COLOR,
        blockOptions: onlySetter,
      }),
      edited({
        key: 'fontFamily',
        label: 'fontFamily',
        valueType: 'string',
        defaultValue: BUTTON_FONT_FAMILY,
        blockOptions: noBlock,
      }),
      edited({
        key: 'allowMinFontSize',
        label: 'allowMinFontSize',
        valueType: 'number',
        defaultValue: BUTTON_MIN_FONT_SIZE,
        blockOptions: noBlock,
      }),
      edited({
        key: 'allowMaxFontSize',
        label: 'allowMaxFontSize',
        valueType: 'number',
        defaultValue: BUTTON_MAX_FONT_SIZE,
        blockOptions: noBlock,
      }),
      edited({
        key: 'backgroundMode',
        label: 'backgroundMode',
        valueType: 'string',
        defaultValue: BackgroundMode.TEMPLATE,
        blockOptions: noBlock,
      }),
      edited({
        key: 'templateMode',
        label: 'templateMode',
        valueType: 'string',
        defaultValue: ButtonTemplateMode.RECTANGLE_FILL,
        blockOptions: noBlock,
      }),
      edited({
        key: 'backgroundColor',
        label: 'backgroundColor',
        valueType: 'color',
        defaultValue: BUTTON_BACKGROUND_COLOR,
        blockOptions: { setter: noBlock },
      }),
      edited({
        key: 'backgroundImage',
        label: 'backgroundImage',
        valueType: 'string',
        defaultValue: BUTTON_BACKGROUND_IMAGE,
        blockOptions: noBlock,
      }),
      edited({
        key: 'imageResizeMode',
        label: 'imageResizeMode',
        valueType: 'string',
        defaultValue: ImageResizeMode.CONTAIN,
        blockOptions: noBlock,
      }),
      { ...OPACITY_PROPERTY, blockOptions: { setter: { line: 'general' } } },
      {
        key: '__width',
        label: 'width',
        valueType: 'number',
        defaultValue: 120,
        validators: { lessThan: BUTTON_MAX_WIDTH, greaterThan: BUTTON_MIN_WIDTH },
        blockOptions: noBlock,
      },
      {
        key: '__height',
        label: 'height',
        valueType: 'number',
        defaultValue: 40,
        validators: { lessThan: BUTTON_MAX_HEIGHT, greaterThan: BUTTON_MIN_HEIGHT },
        blockOptions: noBlock,
      },
      SIZE_PROPERTY,
    ],
    methods: backgroundMethods({
      modes: [
        ['rectangleFill', ButtonTemplateMode.RECTANGLE_FILL],
        ['rectangleOutline', ButtonTemplateMode.RECTANGLE_OUTLINE],
        ['circleFill', ButtonTemplateMode.CIRCLE_FILL],
        ['circleOutline', ButtonTemplateMode.CIRCLE_OUTLINE],
      ],
      colour: BUTTON_BACKGROUND_COLOR,
      // After the eighth setter, the icon's colour. With one more setter before them, count on.
      templateBlock: { order: 30008.2, line: 'mode' },
      imageBlock: { order: 30008.3 },
    }),
    events: [
      {
        key: 'onButtonPress',
        label: 'onButtonPress',
        params: [],
        subTypes: [
          {
            key: 'pressType',
            dropdown: [
              { label: 'pressMsg', value: 'Press' },
              { label: 'pressInMsg', value: 'PressIn' },
              { label: 'pressOutMsg', value: 'PressOut' },
            ],
          },
        ],
        blockOptions: { icon: '%{TMB_BLOCK_TAB_ICON}' },
      },
    ],
  },
  messages: {
    'zh-CN': {
      widget: '控件',
      widgetName: '按钮',
      button: '按钮',
      // The blanks at the ends keep the words of a block apart.
      text: '文本 ',
      textContent: '文本 内容 ',
      textColor: '文本 颜色 ',
      backgroundColor: '模版 颜色',
      maxFontSize: '文本 最大字号 ',
      textAlign: '文本 对齐方式 ',
      left: '居左',
      center: '居中',
      right: '居右',
      icon: '图标',
      iconId: '图标 图形 ',
      iconColor: '图标 颜色 ',
      templateMode: '背景框 样式 为 模板',
      backgroundImage: '背景框 样式 为 图片',
      outOfRange: '嵌入积木数值超过取值范围',
      set: '设置',
      show: '显示',
      hide: '隐藏',
      width: '宽度',
      height: '高度',
      mode: '样式',
      general: '通用',
      returnValue: '返回值',
      color: '颜色 为',
      sizeType: '尺寸大小',
      rectangleFill: '矩形填充',
      rectangleOutline: '矩形边框',
      circleFill: '圆形填充',
      circleOutline: '圆形边框',
      onButtonPress: '被',
      pressMsg: '点击',
      pressInMsg: '按下',
      pressOutMsg: '松开',
    },
  },
}
