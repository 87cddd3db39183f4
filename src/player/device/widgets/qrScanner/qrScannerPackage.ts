/*
 * Describes the QR scanner widget to the editor, with labels that are keys into its own Chinese
 * messages. Both methods return nothing to the program: `QrScannerWidget` answers later through
 * one of the two events.
 */
import type { WidgetPackage } from '#work/widgetPackages.ts'

/**
 * Method and event keys must equal the names that `QrScannerWidget` defines and emits.
 * `onScanError` hands over a readable text, not the numeric code.
 */
export const qrScannerPackage: WidgetPackage = {
  types: {
    type: 'QR_SCANNER_WIDGET',
    icon: 'icon-scan-qr-code',
    title: 'widgetNameMsg',
    platforms: ['android', 'web'],
    isGlobalWidget: true,
    isInvisibleWidget: true,
    properties: [],
    methods: [
      { key: 'scan', label: 'scanMsg', params: [] },
      {
        key: 'scanImage',
        label: 'scanImageMsg',
        params: [{ key: 'image', label: 'imageMsg', valueType: 'image', defaultValue: '' }],
      },
    ],
    events: [
      {
        key: 'onScanSuccess',
        label: 'onScanSuccessMsg',
        params: [{ key: 'content', label: 'contentMsg', valueType: 'string' }],
      },
      {
        key: 'onScanError',
        label: 'onScanErrorMsg',
        params: [{ key: 'error', label: 'errorMsg', valueType: 'string' }],
      },
    ],
  },
  messages: {
    'zh-CN': {
      widgetNameMsg: '识别二维码',
      scanMsg: '进行扫码',
      scanImageMsg: '识别图片',
      imageMsg: '',
      onScanSuccessMsg: '识别成功',
      onScanErrorMsg: '识别失败',
      contentMsg: '识别结果',
      errorMsg: '失败原因',
    },
  },
}
