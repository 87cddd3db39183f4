/*
 * Describes the SMS widget to the editor: two properties, two methods without parameters, three
 * events and their Chinese texts. The methods take their input from the properties, so a program
 * sets number and content first and then calls `sendSms` or `openSms`. `SmsServiceWidget`
 * implements these names.
 */
import type { WidgetPackage } from '#work/widgetPackages.ts'
import type { WidgetEventDescriptor, WidgetTypeDescriptor } from '#work/widgetTypeDescriptor.ts'

/**
 * The three events share one parameter list. Its order, content before number, must match the
 * order in which the widget emits its arguments.
 */
const event = (key: string): WidgetEventDescriptor => ({
  key,
  label: key,
  params: [
    { key: 'smsContent', label: 'smsContent', valueType: 'string' },
    { key: 'phoneNumber', label: 'phoneNumber', valueType: 'string' },
  ],
  blockOptions: { icon: '%{TMB_BLOCK_SMS_ICON}' },
})

/**
 * Numbers are admitted for both properties, and the widget turns them into text before use. The
 * `notEmpty` messages serve twice: `sendSms` warns with the same keys when a value is missing at
 * run time.
 */
const smsServiceWidgetType: WidgetTypeDescriptor = {
  type: 'SMS_SERVICE_WIDGET',
  icon: 'icon-widget-sms-service',
  title: 'widgetName',
  platforms: ['web', 'android'],
  isGlobalWidget: true,
  isInvisibleWidget: true,
  properties: [
    {
      key: 'phoneNumber',
      label: 'phoneNumber',
      valueType: 'string',
      checkType: ['string', 'number'],
      defaultValue: '',
      validators: { notEmpty: { value: true, message: 'smsNumberNotEmpty' } },
    },
    {
      key: 'smsContent',
      label: 'smsContent',
      valueType: 'string',
      checkType: ['string', 'number', 'boolean'],
      editorType: 'TextArea',
      defaultValue: '',
      validators: { notEmpty: { value: true, message: 'smsContentNotEmpty' } },
    },
  ],
  methods: [
    { key: 'sendSms', label: 'sendSms', params: [], tooltip: 'sendSmsTooltip' },
    { key: 'openSms', label: 'openSms', params: [], tooltip: 'openSmsTooltip' },
  ],
  events: [event('onSendSmsSuccess'), event('onSendSmsFailed'), event('onReceiveSms')],
}

/**
 * `sendSmsLog` belongs to no descriptor; the widget logs it with the `phoneNumber` that its
 * placeholder names.
 */
export const smsServicePackage: WidgetPackage = {
  types: smsServiceWidgetType,
  messages: {
    'zh-CN': {
      widgetName: '短信',
      phoneNumber: '号码',
      smsContent: '短信内容',
      sendSms: '发送短信',
      sendSmsTooltip:
        '设置好“号码”“短信内容”属性的值后，调用该积木可以直接发送相应的短信内容给到相应的号码。',
      openSms: '打开短信界面',
      openSmsTooltip: '打开系统自带的发送短信界面。',
      onSendSmsSuccess: '发送成功',
      onSendSmsFailed: '发送失败',
      onReceiveSms: '收到消息',
      smsNumberNotEmpty: '发送短信时没有设置号码',
      smsContentNotEmpty: '发送短信时没有设置短信内容',
      sendSmsLog: '发送短信给{phoneNumber}',
    },
  },
}
