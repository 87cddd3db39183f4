import type { WidgetPackage } from '#work/widgetPackages.ts'
import type {
  WidgetEventDescriptor,
  WidgetMethodDescriptor,
  WidgetParamDescriptor,
  WidgetPropertyDescriptor,
} from '#work/widgetTypeDescriptor.ts'

import { DIALOG_THEME_COLOR, DialogStyle } from './dialogModel.ts'

const EDITOR_ONLY = { generateBlock: false }

/** Keeps what the latest dialog showed, or what was answered. */
const kept = (key: string): WidgetPropertyDescriptor => ({
  key,
  label: key,
  valueType: 'string',
  editorType: 'TextInput',
  defaultValue: '',
  readonly: true,
})

const text = (
  key: string,
  valueType: 'string' | 'multilineString',
  defaultValue: string,
): WidgetParamDescriptor => ({
  key,
  label: key,
  valueType,
  checkType: ['string', 'boolean', 'number', 'array'],
  defaultValue,
})

const TITLE_AND_TEXT = [
  text('setTitle', 'multilineString', ''),
  text('setText', 'multilineString', ''),
]
const CANCEL_BUTTON: WidgetParamDescriptor = {
  key: 'setShowCancelButton',
  label: 'setShowCancelButton',
  valueType: 'boolean',
  defaultValue: true,
}

const method = (key: string, ...params: WidgetParamDescriptor[]): WidgetMethodDescriptor => ({
  key,
  label: key,
  params: [...TITLE_AND_TEXT, ...params, CANCEL_BUTTON],
  blockOptions: { inputsInline: false },
})

const event = (key: string, ...values: string[]): WidgetEventDescriptor => ({
  key,
  label: key,
  params: values.map((value) => ({ key: value, label: value, valueType: 'string' })),
})

export const dialogPackage: WidgetPackage = {
  types: {
    type: 'DIALOG_WIDGET',
    icon: 'icon-dialog',
    title: 'widgetName',
    platforms: ['web', 'android', 'ios'],
    isGlobalWidget: true,
    isInvisibleWidget: true,
    properties: [
      {
        key: 'style',
        label: 'style',
        valueType: 'string',
        editorType: 'OptionSwitch',
        defaultValue: DialogStyle.styleA,
        dropdown: Object.values(DialogStyle).map((value) => ({ label: value, value })),
        blockOptions: EDITOR_ONLY,
      },
      {
        key: 'themeColor',
        label: 'themeColor',
        valueType: 'color',
        editorType: 'Color',
        defaultValue: DIALOG_THEME_COLOR,
        blockOptions: EDITOR_ONLY,
      },
      {
        key: 'previewImage',
        label: 'previewImage',
        valueType: 'string',
        editorType: 'PreviewImage',
        defaultValue: '',
        blockOptions: EDITOR_ONLY,
      },
      ...['title', 'text', 'image', 'selectedOption', 'inputText'].map(kept),
    ],
    methods: [
      method('message', text('setButtonText', 'string', '确定'), {
        key: 'setImage',
        label: 'setImage',
        valueType: 'image',
        defaultValue: '',
      }),
      method(
        'select',
        text('setOption1', 'string', '选项1'),
        text('setOption2', 'string', '选项2'),
      ),
      method('prompt', text('setInputPlaceHolder', 'string', '请输入内容')),
    ],
    events: [
      event('onClickButton', 'buttonText'),
      event('onSelectOption', 'selectedOption'),
      event('onCancelSelection'),
      event('onFinishInput', 'inputText'),
      event('onCancelInput'),
    ],
  },
  messages: {
    'zh-CN': {
      widgetName: '对话框',
      style: '风格选择',
      styleA: '风格A',
      styleB: '风格B',
      themeColor: '主题色',
      previewImage: '预览效果',
      title: '标题',
      text: '文本',
      image: '图片',
      selectedOption: '选择结果',
      inputText: '输入内容',
      message: '弹出消息',
      select: '进行选择',
      prompt: '进行输入',
      setTitle: '标题为',
      setText: '文本为',
      setButtonText: '按钮为',
      setImage: '图片为',
      setShowCancelButton: '能否取消',
      setOption1: '选项1为',
      setOption2: '选项2为',
      setInputPlaceHolder: '提示文案为',
      onClickButton: '点击按钮',
      onSelectOption: '完成选择',
      onCancelSelection: '取消选择',
      onFinishInput: '完成输入',
      onCancelInput: '取消输入',
      buttonText: '按钮文案',
    },
  },
}
