import { VisibleWidget } from '#player/runtime/widgetInstances.ts'
import type { WidgetPackage } from '#work/widgetPackages.ts'
import { OPACITY_PROPERTY } from '#work/widgetTypeDescriptor.ts'

/** Drawn by the canvas view; this holds the properties for the program's general operations. */
export class CanvasWidget extends VisibleWidget {}

export const canvasPackage: WidgetPackage = {
  types: {
    type: 'CANVAS_WIDGET',
    icon: 'icon-widget-canvas',
    title: 'widgetName',
    platforms: ['web', 'android', 'ios'],
    isGlobalWidget: false,
    isInvisibleWidget: false,
    properties: [
      {
        key: 'backgroundColor',
        label: 'backgroundColor',
        valueType: 'color',
        defaultValue: '#FFFFFFFF',
      },
      OPACITY_PROPERTY,
    ],
    methods: [],
    events: [],
  },
  messages: { 'zh-CN': { widget: '控件', widgetName: '画布', backgroundColor: '背景颜色' } },
}
