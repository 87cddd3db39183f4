/**
 * Texts of the dictionary blocks. The numbers after % mark slots and need not come in order:
 * OBJECT_INCLUDE_KEY puts the second before the first.
 */
export const dictionaryMessages = {
  OBJECT_GET_VALUE: '%1 中 %2 的值',
  OBJECT_GET_VALUE_TOOLTIP:
    '按键取出字典里的值。\n一层套一层的字典，用“.”连接各层的键，例如：学生.姓名。',
  OBJECT_JSON_PARSE: '把 %1 转换为字典',
  OBJECT_JSON_PARSE_TOOLTIP: '把 JSON 格式的文本变成字典。',
  OBJECT_GET: '%1',
  OBJECT_SET_ITEM: '设置 %1 中键 %2 的值为 %3',
  OBJECT_DELETE_ITEM: '删除 %1 中的键 %2',
  OBJECT_CLEAR: '清空 %1',
  OBJECT_LENGTH: '%1 中键的数量',
  OBJECT_GET_ITEM: '%1 中键 %2 的值',
  OBJECT_INCLUDE_KEY: '键 %2 存在于 %1',
}
