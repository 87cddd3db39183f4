// The objects in which device widgets and extension widgets live while a work runs. Code of authors
// derives from these two classes, so their members are a contract.
import type { ReactNode } from 'react'

import { emitWidgetEvent } from '#player/core/eventBus.ts'
import { runtimeLog, type MessageValues } from '#player/core/runtimeLog.ts'
import { getWidgetMessageKey } from '#work/widgetTypeMessages.ts'
import { isExtensionType } from '#work/widgetTypeRegistry.ts'

import { setProperty } from './widgetProperties.ts'

export interface WidgetInstanceProps {
  __widgetId: string
  __widgetType: string
  __width: number
  __height: number
  [attribute: string]: unknown
}

/** Holds each property in the field of its name, and each method under its own. */
export interface WidgetInstance {
  __widgetId: string
  __widgetType: string
}

export type WidgetInstanceClass = new (props: WidgetInstanceProps) => WidgetInstance

export class InvisibleWidget implements WidgetInstance {
  __widgetId: string
  __widgetType: string

  constructor(props: WidgetInstanceProps) {
    this.__widgetId = props.__widgetId
    this.__widgetType = props.__widgetType
  }

  emit(eventName: string, ...args: unknown[]): void {
    emit(this, eventName, args)
  }

  widgetLog(message: string, values: MessageValues = {}): void {
    runtimeLog.widgetLog(messageOf(this, message, values))
  }

  widgetWarn(message: string, values: MessageValues = {}): void {
    runtimeLog.widgetWarn(messageOf(this, message, values))
  }

  widgetError(message: string, values: MessageValues = {}): void {
    runtimeLog.widgetError(messageOf(this, message, values))
  }

  /** Ends the method that calls it; the program goes on. */
  widgetInterrupt(message: string): never {
    throw new Error(message)
  }
}

export class VisibleWidget implements WidgetInstance {
  __widgetId: string
  __widgetType: string
  /** The size at the start of the work. */
  __width: number
  __height: number

  constructor(props: WidgetInstanceProps) {
    this.__widgetId = props.__widgetId
    this.__widgetType = props.__widgetType
    this.__width = props.__width
    this.__height = props.__height
  }

  emit(eventName: string, ...args: unknown[]): void {
    emit(this, eventName, args)
  }

  /** Ends at the first exception; a refused value is none. */
  setProps(values: Record<string, unknown>): void {
    try {
      for (const [key, value] of Object.entries(values)) setProperty(this.__widgetId, key, value)
    } catch (error) {
      console.error('setProps error', error)
    }
  }

  widgetLog(message: string, values: MessageValues = {}): void {
    runtimeLog.widgetLog(messageOf(this, message, values))
  }

  widgetWarn(message: string, values: MessageValues = {}): void {
    runtimeLog.widgetWarn(messageOf(this, message, values))
  }

  widgetError(message: string, values: MessageValues = {}): void {
    runtimeLog.widgetError(messageOf(this, message, values))
  }

  render(): ReactNode {
    return null
  }
}

const emit = ({ __widgetType, __widgetId }: WidgetInstance, eventName: string, args: unknown[]) =>
  void emitWidgetEvent(__widgetType, eventName, __widgetId, ...args)

/** Authors write texts; our own widgets name a message of their package. */
const messageOf = (
  { __widgetType: widgetType, __widgetId: widgetId }: WidgetInstance,
  message: string,
  values: MessageValues,
) => ({
  widgetId,
  widgetType,
  message: isExtensionType(widgetType) ? message : getWidgetMessageKey(widgetType, message),
  values,
})
