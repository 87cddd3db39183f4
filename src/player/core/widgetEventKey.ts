/** The key of the handlers for one event: of the widget with this id, or of all widgets of the screen with this id. */
export const widgetEventKey = (widgetType: string, eventName: string, id: string): string =>
  [widgetType, eventName, id].join('_@@_')
