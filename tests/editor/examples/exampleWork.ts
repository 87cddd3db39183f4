import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { createWidgetRecord } from '#editor/tasks/widgets/createWidgetRecord.ts'
import { getAllComponents } from '#work/componentRegistry.ts'
import type { PackagedWork, WidgetRecord } from '#work/records.ts'

/** A widget of each type, and something to count and to look through. */
export function createExampleWork(): PackagedWork {
  let y = 20
  const widgets = getAllComponents().map(({ type, isInvisibleWidget }): WidgetRecord => {
    const widget = createWidgetRecord(type, { x: 20, y })!
    if (!isInvisibleWidget) y += widget.size.height + 12
    return { ...widget, id: `${type}_1` }
  })
  const own = widgets.filter(({ isGlobalWidget }) => !isGlobalWidget)
  const home = {
    ...createScreenRecord('首页'),
    backgroundColor: '#E8EEF6FF',
    widgetIds: own.map(({ id }) => id),
  }
  return {
    id: '1',
    version: 3,
    blockCode: '',
    screenList: [home, createScreenRecord('第二屏')],
    initialScreenId: home.id,
    widgetMap: Object.fromEntries(widgets.map((widget) => [widget.id, widget])),
    variableMap: {
      VARIABLE_次数: 0,
      VARIABLE_最高分: 0,
      ARRAY_水果: ['苹果', '香蕉', '西瓜'],
      OBJECT_价格: { 苹果: 3 },
    },
  }
}
