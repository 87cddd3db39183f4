import { isTruthy } from '#base/values.ts'
import { getPackagedWidget } from '#player/core/store.ts'
import type { WidgetPackage } from '#work/widgetPackages.ts'
import { DISABLED_PROPERTY, SIZE_PROPERTY } from '#work/widgetTypeDescriptor.ts'

import { backgroundMethods, WidgetWithBackground } from '../shared/backgroundMethods.ts'
import {
  INPUT_BACKGROUND_COLOR,
  INPUT_FONT_SIZE,
  INPUT_ICON,
  INPUT_MIN_HEIGHT,
  INPUT_MIN_WIDTH,
  INPUT_PLACEHOLDER_COLOR,
  INPUT_VALUE_COLOR,
} from './inputModel.ts'
import {
  checkIfInputWidgetHasErrorMessage,
  setInputWidgetErrorMessage,
  unsetInputWidgetErrorMessage,
} from './inputOperations.ts'

/** Drawn by the input view; this holds the properties for the program's general operations. */
export class InputWidget extends WidgetWithBackground {}

/** The message alone says whether there is an error: the author's own, or an empty one. */
function switchError({ id, value }: { id: string; value: unknown }): void {
  if (!isTruthy(value)) unsetInputWidgetErrorMessage(id)
  else if (!checkIfInputWidgetHasErrorMessage(id)) {
    setInputWidgetErrorMessage(id, getPackagedWidget(id)?.attributes.errorMessage)
  }
}

export const inputPackage: WidgetPackage = {
  types: {
    type: 'INPUT_WIDGET',
    icon: INPUT_ICON,
    title: 'widgetName',
    platforms: ['web', 'android', 'ios'],
    isGlobalWidget: false,
    isInvisibleWidget: false,
    properties: [
      DISABLED_PROPERTY,
      {
        key: '__width',
        label: 'widthMsg',
        valueType: 'number',
        defaultValue: 100,
        validators: { greaterThan: INPUT_MIN_WIDTH },
        blockOptions: { generateBlock: false },
      },
      {
        key: '__height',
        label: 'heightMsg',
        valueType: 'number',
        defaultValue: 100,
        validators: { greaterThan: INPUT_MIN_HEIGHT },
        blockOptions: { generateBlock: false },
      },
      SIZE_PROPERTY,
      {
        key: 'hasErrorMessage',
        label: 'hasErrorMessageLabel',
        valueType: 'boolean',
        defaultValue: false,
        blockOptions: {
          getter: { func: 'checkIfInputWidgetHasErrorMessage' },
          setter: { func: switchError },
        },
      },
      {
        key: 'placeholderColor',
        label: 'placeholderContent',
        valueType: 'color',
        defaultValue: INPUT_PLACEHOLDER_COLOR,
        blockOptions: { generateBlock: false },
      },
      {
        key: 'valueColor',
        label: 'inputContent',
        valueType: 'color',
        defaultValue: INPUT_VALUE_COLOR,
        blockOptions: { generateBlock: false },
      },
      {
        // One block for both colours.
        key: 'contentColor',
        label: 'contentColor',
        valueType: 'color',
        defaultValue: INPUT_PLACEHOLDER_COLOR,
        readonly: true,
        blockOptions: {
          setter: { keys: ['valueColor', 'placeholderColor'] },
          getter: { keys: ['valueColor', 'placeholderColor'] },
        },
      },
      {
        key: 'fontSize',
        label: 'fontSize',
        valueType: 'number',
        defaultValue: INPUT_FONT_SIZE,
        validators: { greaterThan: { value: 12, message: 'outOfRange' }, isInteger: true },
      },
      {
        key: 'textAlign',
        label: 'textAlign',
        valueType: 'string',
        defaultValue: 'left',
        dropdown: [
          { label: 'left', value: 'left' },
          { label: 'center', value: 'center' },
          { label: 'right', value: 'right' },
        ],
        blockOptions: { getter: { generateBlock: false } },
      },
      {
        key: 'errorMessage',
        label: 'errorMessageContent',
        valueType: 'string',
        defaultValue: '',
        blockOptions: { setter: { generateBlock: false } },
      },
    ],
    methods: backgroundMethods({
      modes: [
        ['outlinedNormal', 'OUTLINED_NORMAL'],
        ['containedNormal', 'CONTAINED_NORMAL'],
        ['containedRound', 'CONTAINED_ROUND'],
        ['outlinedFlat', 'OUTLINED_FLAT'],
      ],
      colour: INPUT_BACKGROUND_COLOR,
    }),
    events: [],
  },
  messages: {
    'zh-CN': {
      widget: '控件',
      widgetName: '输入框',
      widthMsg: '宽度 ',
      heightMsg: '高度',
      hasErrorMessageLabel: '是否 报错',
      placeholderContent: '提示文案',
      inputContent: '输入文案',
      fontSize: '字号',
      textAlign: '对齐方式',
      left: '居左',
      center: '居中',
      right: '居右',
      outlinedNormal: '线框',
      containedNormal: '底色',
      containedRound: '圆角',
      outlinedFlat: '横线',
      color: '颜色 为',
      templateMode: '的 背景框 样式 为 模板',
      backgroundImage: '的 背景框 样式 为 图片',
      errorMessageContent: '报错文案',
      contentColor: '的 颜色',
      outOfRange: '嵌入积木数值超过取值范围',
      set: '设置',
    },
  },
}
