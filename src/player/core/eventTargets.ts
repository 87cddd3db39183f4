/** Reserved targets of the event bus, for events of no widget and no screen. */
export const APP_TARGET = '!@_APP_@!'
export const DEVICE_TARGET = '!@_DEVICE_@!'
export const RUNTIME_LOG_TARGET = '!@_RUNTIME_LOG_@!'
