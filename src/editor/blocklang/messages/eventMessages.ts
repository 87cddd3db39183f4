/** Of the app itself and of broadcasts. */
export const eventMessages = {
  APP_ON_MOUNT: '%1 当应用启动时 %2 %3',
  APP_ON_SWITCH: '%1 当应用 %2 时 %3 %4',
  APP_ACTIVE: '回到前台',
  APP_BACKGROUND: '进入后台',
  BROADCAST_ON_RECEIVE: '%1 当收到广播 %2 时 %3 %4',
  BROADCAST_SEND: '发送广播 %1',
  BROADCAST_SEND_AND_WAIT: '发送广播 %1 并等待',
  BROADCAST_INPUT_TOOLTIP: '选择一条广播，只有同一个屏幕里的积木能收到它。',
}
