/** Of the widget that shows a row for each record of a table. */
export const listViewerMessages = {
  LIST_VIEWER_ON_PRESS: '%1 当 %2 的一行被点击时 %3 %4 %5',
  LIST_VIEWER_SET_PROPERTY: '设置 %1 的 %2 为 %3',
  LIST_VIEWER_SET_DATA_SOURCE: '设置 %1 的数据来源为 %2',
  LIST_VIEWER_GET_PROPERTY: '%1 的 %2',
  LIST_VIEWER_GET_DATA_SOURCE: '%1 的数据来源',
  LIST_VIEWER_CHILD_WIDGET_ON_PRESS: '%1 当 %2 中的 %3 被点击时 %4 %5 %6',
  LIST_VIEWER_CHILD_WIDGET_BIND_COLUMN: '让 %1 中的 %2 显示 %3 列',
  LIST_VIEWER_CHILD_WIDGET_SET_ATTRIBUTES: '设置 %1 中 %2 的 %3 为 %4',
  LIST_VIEWER_CHILD_WIDGET_SET_FONT_SIZE: '设置 %1 中 %2 的字号为 %3',
  LIST_VIEWER_CHILD_WIDGET_GET_ATTRIBUTES: '%1 中 %2 的 %3',
  LIST_VIEWER_CHILD_WIDGET_GET_FONT_SIZE: '%1 中 %2 的字号',
  LIST_VIEWER_ROW_INDEX: '行号',
}
