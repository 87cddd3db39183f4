// What the running work tells its author. Nothing is kept: each entry becomes one message to the host.
import { toPlayerMessageKey, type RuntimeMessageId } from '#base/messages.ts'

import { currentContext } from './contextStack.ts'
import { postToHost } from './hostMessages.ts'

export type RuntimeLogType = 'print' | 'log' | 'warning' | 'error' | 'customError' | 'customWarning'

export type MessageValues = Record<string, unknown>

export interface RuntimeLogRecord {
  type: RuntimeLogType
  message: string
  values?: MessageValues
  widgetId?: string
  widgetType?: string
  screenId?: string
  blockId?: string
  msgType?: 'WIDGET_MESSAGE_TYPE' | 'EXTENSION_WIDGET_MESSAGE_TYPE'
}

/** The message is a text, or a key of the catalogue. */
interface WidgetMessage {
  widgetId: string
  widgetType: string
  message: string
  values?: MessageValues
}

interface OwnWidgetMessage extends WidgetMessage {
  message: RuntimeMessageId
}

export const runtimeLog = {
  push: (record: RuntimeLogRecord): void => postToHost({ type: 'RUNTIME_LOG', data: record }),

  print(screenId: string, blockId: string, message: string, values?: MessageValues): void {
    runtimeLog.custom('print', screenId, blockId, message, values)
  },

  log(messageId: RuntimeMessageId, values?: MessageValues): void {
    runtimeLog.custom('log', '', '', toPlayerMessageKey(messageId), values)
  },

  customError(screenId: string, blockId: string, message: string, values?: MessageValues): void {
    runtimeLog.custom('customError', screenId, blockId, message, values)
  },

  custom(
    type: RuntimeLogType,
    screenId: string,
    blockId: string,
    message: string,
    values?: MessageValues,
  ): void {
    runtimeLog._pushMessage({ type, message, values, screenId, blockId })
  },

  /** What the user did with a widget of ours. */
  playerWidgetLog({ widgetId, widgetType, message, values }: OwnWidgetMessage): void {
    runtimeLog._pushMessage({
      type: 'log',
      message: toPlayerMessageKey(message),
      values,
      widgetId,
      widgetType,
      screenId: '',
      blockId: '',
    })
  },

  widgetLog: (message: WidgetMessage): void =>
    runtimeLog._pushWidgetMessage('log', message, { screenId: '', blockId: '' }),

  widgetWarn: (message: WidgetMessage): void =>
    runtimeLog._pushWidgetMessage('warning', message, currentPlace()),

  widgetError: (message: WidgetMessage): void =>
    runtimeLog._pushWidgetMessage('error', message, currentPlace()),

  _pushMessage(record: RuntimeLogRecord): void {
    runtimeLog.push({ msgType: 'WIDGET_MESSAGE_TYPE', ...record })
  },

  _pushWidgetMessage(type: RuntimeLogType, message: WidgetMessage, place: Place): void {
    runtimeLog.push({ ...message, type, msgType: 'EXTENSION_WIDGET_MESSAGE_TYPE', ...place })
  },
}

interface Place {
  screenId: string
  blockId: string
}

/** Screen and block of the statement that runs now. */
export function currentPlace(): Place {
  const context = currentContext()
  return { screenId: context?.screenId || '', blockId: context?.blockId || '' }
}
