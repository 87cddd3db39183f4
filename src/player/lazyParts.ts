// Parts of the player that only works with certain widgets load. They are there before the program runs,
// for its operations answer at once.
import type { PackagedWork } from '#work/records.ts'

interface LazyPart {
  widgetTypes: string[]
  load: () => Promise<unknown>
}

const lazyParts: LazyPart[] = [
  {
    widgetTypes: ['CANVAS_WIDGET'],
    load: async () => (await import('./widgets/canvas/canvasPart.ts')).startCanvasPart(),
  },
]

export async function loadPartsFor({ widgetMap }: PackagedWork): Promise<void> {
  const types = new Set(Object.values(widgetMap).map(({ type }) => type))
  const needed = lazyParts.filter(({ widgetTypes }) => widgetTypes.some((type) => types.has(type)))
  await Promise.all(needed.map(({ load }) => load()))
}
