import type { AnimationRecord } from '#work/records.ts'

/** The animation that a widget plays for an event; the empty text for none. */
export const getWidgetAnimation = (
  event: string,
  animations: AnimationRecord | undefined,
  mode?: string,
): string => animations?.[mode || 'defaultMode']?.[event] || ''
