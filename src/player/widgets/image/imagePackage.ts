import { TRANSPARENT_COLOR } from '#base/colours.ts'
import { VisibleWidget } from '#player/runtime/widgetInstances.ts'
import type { WidgetPackage } from '#work/widgetPackages.ts'
import { OPACITY_PROPERTY, SIZE_PROPERTY } from '#work/widgetTypeDescriptor.ts'

import { IMAGE_ICON } from './imageModel.ts'

/** Drawn by the image view; this holds the properties for the program's general operations. */
export class ImageWidget extends VisibleWidget {}

export const imagePackage: WidgetPackage = {
  types: {
    type: 'IMAGE_WIDGET',
    icon: IMAGE_ICON,
    title: 'widgetName',
    platforms: ['web', 'android', 'ios'],
    isGlobalWidget: false,
    isInvisibleWidget: false,
    properties: [
      {
        key: 'fileId',
        label: 'fileId',
        valueType: 'image',
        defaultValue: '',
        blockOptions: {
          setter: { func: 'setImageWidgetImageId' },
          getter: { func: 'getImageWidgetImageId' },
        },
      },
      {
        key: 'backgroundColor',
        label: 'backgroundColor',
        valueType: 'color',
        defaultValue: TRANSPARENT_COLOR,
      },
      OPACITY_PROPERTY,
      {
        key: '__width',
        label: 'width',
        valueType: 'number',
        defaultValue: 100,
        blockOptions: { generateBlock: false },
      },
      {
        key: '__height',
        label: 'height',
        valueType: 'number',
        defaultValue: 100,
        blockOptions: { generateBlock: false },
      },
      SIZE_PROPERTY,
    ],
    methods: [
      {
        key: '__setVisible',
        label: '__setVisible',
        params: [],
        blockOptions: { callMethodLabel: false, generateBlock: false },
      },
    ],
    events: [
      {
        key: 'onImagePress',
        label: 'onImagePress',
        params: [],
        blockOptions: { icon: '%{TMB_BLOCK_TAB_ICON}' },
      },
    ],
  },
  messages: {
    'zh-CN': {
      widget: '控件',
      widgetName: '图片框',
      fileId: '图片',
      onImagePress: '被点击',
      width: '宽度',
      height: '高度',
      backgroundColor: '背景颜色',
    },
  },
}
