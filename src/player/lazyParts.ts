// Parts of the player that only works with certain widgets load. They are there before the program runs,
// for its operations answer at once.
import { loadSoundLibrary } from '#stage/sound/audioPlayer.ts'
import type { PackagedWork } from '#work/records.ts'

interface LazyPart {
  widgetTypes: string[]
  /** What the program's text names when it needs the part without such a widget. */
  names?: RegExp
  load: () => Promise<unknown>
}

const lazyParts: LazyPart[] = [
  { widgetTypes: ['AUDIO_WIDGET'], names: /AudioPlayer|text2speech/, load: loadSoundLibrary },
  {
    widgetTypes: ['CANVAS_WIDGET'],
    load: async () => (await import('./widgets/canvas/canvasPart.ts')).startCanvasPart(),
  },
  {
    widgetTypes: ['LIST_VIEWER_WIDGET', 'NEW_LIST_VIEWER_WIDGET'],
    load: async () =>
      (await import('./widgets/listViewer/listViewerPart.ts')).startListViewerPart(),
  },
]

export async function loadPartsFor({ blockCode, widgetMap }: PackagedWork): Promise<void> {
  const types = new Set(Object.values(widgetMap).map(({ type }) => type))
  const needed = lazyParts.filter(
    ({ widgetTypes, names }) =>
      widgetTypes.some((type) => types.has(type)) || names?.test(blockCode),
  )
  await Promise.all(needed.map(({ load }) => load()))
}
