// What the elements of all widget views have in common.
import type { CSSProperties } from 'react'

import type { WidgetRecord } from '#work/records.ts'
import { SELECTABLE_CLASS_NAME } from '#work/widgetTypes.ts'

/** The page's style sheet places and hides these elements; the screen takes no press on them for its own. */
export const widgetElement = ({ id, type, visible }: WidgetRecord, className: string) => ({
  id,
  'data-role': 'WIDGET',
  'data-widget-type': type,
  className: `${SELECTABLE_CLASS_NAME} ${className}${visible ? '' : ' hide'}`,
})

/** For screen readers, where a widget shows no text of its own. */
export const spokenName = ({ title, contentTitle }: WidgetRecord): string | undefined =>
  title || contentTitle

export const placeOf = ({ position, size, opacity }: WidgetRecord): CSSProperties => ({
  left: position.x,
  top: position.y,
  width: size.width,
  height: size.height,
  ...(opacity !== undefined && { opacity: opacity / 100 }),
})

/** The id of the template's widget: its copies in a list carry the number of their row. */
export const rowlessId = ({ id, parentId }: WidgetRecord): string =>
  parentId ? id.replace(/_\d+$/, '') : id
