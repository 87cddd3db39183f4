/** Under which the handlers of a widget's event stand. The id is that of a widget, or of a screen for all of its. */
export const widgetEventKey = (widgetType: string, eventName: string, id: string): string =>
  [widgetType, eventName, id].join('_@@_')
