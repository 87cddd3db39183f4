import { dispatchEditorAction, formatIntlMessage, getWidgetDisplayTitle } from '#editor/editor.ts'

export const chooseWidget = (widgetId: string | undefined): void =>
  void dispatchEditorAction({ type: 'ASYNC_SELECT_PROJECT_WIDGET', payload: { widgetId } })

export const changeWidget = (widgetId: string, key: string, value: unknown): void =>
  void dispatchEditorAction({
    type: 'ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE',
    payload: { widgetId, key, value },
  })

export const renameWidget = (widgetId: string, title: string): void =>
  void dispatchEditorAction({
    type: 'ASYNC_UPDATE_PROJECT_WIDGET_TITLE',
    payload: { widgetId, title, shouldUpdateEditArea: true },
  })

/** Asks first: its blocks lose their meaning. */
export const deleteWidget = (widgetId: string, screenId: string): void =>
  void dispatchEditorAction({
    type: 'OPEN_CONFIRM_DIALOG',
    payload: {
      title: `${formatIntlMessage('deleteWidget')}“${getWidgetDisplayTitle(widgetId)}”`,
      content: formatIntlMessage('deleteWidgetTips'),
      allowText: formatIntlMessage('delete'),
      isDangerous: true,
      onConfirm: () =>
        void dispatchEditorAction({
          type: 'ASYNC_DELETE_PROJECT_WIDGET',
          payload: { widgetId, screenId },
        }),
    },
  })
