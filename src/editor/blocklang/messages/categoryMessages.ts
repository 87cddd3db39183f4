/** The rows of the toolbox. */
export const categoryMessages = {
  EVENT: '事件',
  CONTROL: '控制',
  PHONE: '功能',
  OPERATOR: '运算',
  PRIMITIVE: '变量',
  ARRAY: '列表',
  OBJECT: '字典',
  FUNCTION: '函数',
  STORAGE: '数据库',
  SENSE: '传感',
  COMPONENTS: '界面控件',
  INVISIBLE_COMPONENTS: '屏幕功能',
  GLOBAL_COMPONENTS: '全局功能',
  ANY_COMPONENTS: '任意控件',
}
