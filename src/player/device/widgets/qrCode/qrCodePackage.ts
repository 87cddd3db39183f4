/*
 * Describes the QR code widget to the editor: its properties, two methods, one event and the
 * Chinese texts for them. Labels and validator messages are keys into `messages`, so a key renamed
 * in one place must be renamed in the other. `QrCodeWidget` carries out what is declared here and
 * has to keep the same property, method and event names.
 */
import { settings } from '#base/settings.ts'
import type { WidgetPackage } from '#work/widgetPackages.ts'
import type { WidgetMethodDescriptor } from '#work/widgetTypeDescriptor.ts'

import { DEFAULT_MARGIN, MAX_MARGIN } from './qrCodeModel.ts'

/**
 * Both methods differ only in key and default text. `checkType` admits more than the declared
 * string, so numbers, booleans and arrays may be plugged in as well.
 */
const method = (key: string, defaultValue: string): WidgetMethodDescriptor => ({
  key,
  label: 'toDataUrlMsg',
  params: [
    {
      key: 'text',
      label: 'paramTextMsg',
      valueType: 'string',
      checkType: ['string', 'number', 'boolean', 'array'],
      defaultValue,
    },
  ],
})

/**
 * The validators exclude both ends, so the editor takes a margin above 0 and below 100, while the
 * widget clamps to 0 to 100 inclusive at run time. The dropdown's strings are also the keys by
 * which the widget looks up the encoder's level: '25%' gives 'Q', and a string without an entry
 * there falls back to 'M'. No descriptor refers to `textIsEmpty` and `tooLongText`; the widget
 * raises them itself.
 */
export const qrCodePackage: WidgetPackage = {
  types: {
    type: 'QRCODE_WIDGET',
    icon: 'icon-widget-qrcode',
    title: 'widgetNameMsg',
    platforms: ['web', 'android', 'ios'],
    isGlobalWidget: true,
    isInvisibleWidget: true,
    properties: [
      { key: 'dark', label: 'darkMsg', valueType: 'color', defaultValue: '#000000' },
      { key: 'light', label: 'lightMsg', valueType: 'color', defaultValue: '#ffffff' },
      {
        key: 'margin',
        label: 'marginMsg',
        valueType: 'number',
        defaultValue: DEFAULT_MARGIN,
        unit: 'px',
        validators: {
          lessThan: { value: MAX_MARGIN, message: 'marginLessThanMsg' },
          greaterThan: { value: 0, message: 'marginGreaterThanMsg' },
        },
      },
      {
        key: 'errorCorrectionLevel',
        label: 'errorCorrectionLevelMsg',
        valueType: 'string',
        defaultValue: '25%',
        dropdown: ['7%', '15%', '25%', '30%'].map((value) => ({ label: value, value })),
        tooltip: 'errorCorrectionLevelTooltipMsg',
      },
      {
        key: 'image',
        label: 'QRCodeImageMsg',
        valueType: 'string',
        defaultValue: '',
        readonly: true,
      },
    ],
    methods: [method('textToDataUrl', 'Hello'), method('urlToDataUrl', settings.publicSiteAddress)],
    events: [
      {
        key: 'onDataUrlSuccess',
        label: 'onDataUrlSuccessMsg',
        params: [{ key: 'dataUrl', label: 'QRCodeImageMsg', valueType: 'string' }],
      },
    ],
  },
  messages: {
    'zh-CN': {
      widgetNameMsg: '生成二维码',
      errorCorrectionLevelMsg: '容错率',
      errorCorrectionLevelTooltipMsg: '容错率越高的二维码图片，可在遮挡越多的情况下被扫描出来。',
      marginMsg: '边缘留白',
      marginLessThanMsg: '边缘留白只能输入小于{ruleValue}的数字',
      marginGreaterThanMsg: '边缘留白只能输入大于{ruleValue}的数字',
      darkMsg: '前景色',
      lightMsg: '背景色',
      toDataUrlMsg: '生成二维码',
      paramTextMsg: '文本',
      onDataUrlSuccessMsg: '生成成功',
      QRCodeImageMsg: '二维码图片',
      textIsEmpty: '文本不能为空',
      tooLongText: '文本过长，无法生成二维码，请删减文本内容。',
    },
  },
}
