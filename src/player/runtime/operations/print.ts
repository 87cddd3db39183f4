// The print blocks: each names its own screen and block.
import { formatPrintValue } from '#base/values.ts'
import { runtimeLog, type RuntimeLogType } from '#player/core/runtimeLog.ts'

/**
 * A space follows each value, the last one too; without values the text is empty.
 */
export const formatMessage = (...values: unknown[]): string =>
  values.map((value) => `${formatPrintValue(value)} `).join('')

/**
 * These calls run while the module loads, so printer must remain a hoisted function declaration.
 */
export const consoleLog = printer('print')
export const consoleError = printer('customError')
export const consoleWarning = printer('customWarning')

function printer(type: RuntimeLogType) {
  return (screenId: string, blockId: string, ...values: unknown[]): void =>
    runtimeLog.custom(type, screenId, blockId, formatMessage(...values))
}
