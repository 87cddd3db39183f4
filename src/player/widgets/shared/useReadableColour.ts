import { useEffect } from 'react'

import { toCssColor } from '#base/colours.ts'
import { runtimeLog } from '#player/core/runtimeLog.ts'
import type { WidgetRecord } from '#work/records.ts'

/** CSS text for a colour of the widget. What can't be read is drawn as it is, and logged once. */
export function useReadableColour({ id, type }: WidgetRecord, colour: unknown) {
  const text = toCssColor(colour)
  const isReadable = text !== undefined || colour === undefined || colour === null
  useEffect(() => {
    if (isReadable) return
    runtimeLog.widgetError({ widgetId: id, widgetType: type, message: 'player/colorError' })
  }, [colour, isReadable, id, type])
  return text ?? (colour as string | undefined)
}
