import type { WidgetPackage } from '#work/widgetPackages.ts'
import type { WidgetEventDescriptor, WidgetParamDescriptor } from '#work/widgetTypeDescriptor.ts'

const method = (key: string) => ({ key, label: key, params: [] })

const event = (key: string, ...params: WidgetParamDescriptor[]): WidgetEventDescriptor => ({
  key,
  label: key,
  params,
  blockOptions: { icon: '%{TMB_BLOCK_PEDOMETER_ICON}' },
})

export const pedometerPackage: WidgetPackage = {
  types: {
    type: 'PEDOMETER_WIDGET',
    icon: 'icon-widget-pedometer',
    title: 'widgetName',
    platforms: ['android'],
    isGlobalWidget: true,
    isInvisibleWidget: true,
    properties: [
      {
        key: 'stepCount',
        label: 'stepCount',
        valueType: 'number',
        defaultValue: 0,
        readonly: true,
      },
    ],
    methods: ['startStepUpdate', 'stopStepUpdate', 'resetStepCount'].map(method),
    events: [
      event('onStepCountChange', { key: 'stepCount', label: 'stepCount', valueType: 'number' }),
      event('onPedometerNotAvailable'),
      event('onPedometerPermissionFail'),
    ],
  },
  messages: {
    'zh-CN': {
      widgetName: '计步器',
      stepCount: '步数',
      startStepUpdate: '开始计步',
      stopStepUpdate: '停止计步',
      resetStepCount: '重置计数',
      onStepCountChange: '步数变化',
      onPedometerNotAvailable: '检测不可用',
      onPedometerPermissionFail: '请求权限失败',
    },
  },
}
