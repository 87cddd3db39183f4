/**
 * Texts about variables; VARIABLES_GET is a single slot without words.
 */
export const variableMessages = {
  VARIABLE: '变量',
  VARIABLES_GLOBAL: '全局变量',
  VARIABLES_GET: '%1',
  VARIABLES_SET: '设置变量 %1 为 %2',
  CHANGE_VARIABLE: '将变量 %1 %2 %3',
  VARIABLES_CREATE: '新建变量',
  SHOW_HIDE_VARIABLE: '%1 变量 %2',
}
