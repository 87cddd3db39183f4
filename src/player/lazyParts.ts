// Parts of the player that only works with certain widgets load. They are there before the program runs,
// for its operations answer at once.
import { loadStylesheet } from '#base/loaders.ts'
import { settings } from '#base/settings.ts'
import { delay } from '#base/timing.ts'
import { loadSoundLibrary } from '#stage/sound/soundLibrary.ts'
import type { PackagedWork } from '#work/records.ts'

import { addPackagedWidgets } from './packagedWidgets.ts'
import { loadExactNumbers } from './runtime/exactMath.ts'
import { loadFormulas } from './runtime/formulas.ts'

/** Styles that come later still apply. */
const STYLES_LIMIT_MS = 5000

interface LazyPart {
  widgetTypes?: string[]
  /** What the program's text names when it needs the part without such a widget. */
  names?: RegExp
  load: () => Promise<unknown>
}

const lazyParts: LazyPart[] = [
  { names: /mathOperation|calculateMathExpression/, load: loadExactNumbers },
  { names: /calculateMathExpression/, load: loadFormulas },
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
  {
    widgetTypes: ['WEB_VIEW_WIDGET'],
    load: async () => (await import('./widgets/webView/webViewPart.ts')).startWebViewPart(),
  },
  {
    widgetTypes: [
      'PHONE_DIALER_WIDGET',
      'CONTACT_PICKER_WIDGET',
      'SMS_SERVICE_WIDGET',
      'DIALOG_WIDGET',
      'QRCODE_WIDGET',
      'PEDOMETER_WIDGET',
      'QR_SCANNER_WIDGET',
    ],
    load: async () => addPackagedWidgets((await import('./deviceWidgets.ts')).deviceWidgets),
  },
  {
    widgetTypes: ['EXTENSION_QUILL_RICH_TEXT_WIDGET', 'UNSAFE_EXTENSION_QUILL_RICH_TEXT_WIDGET'],
    load: loadRichTextStyles,
  },
]

/** Nobody needs them at first. When somebody does, the phone may have no network any more. */
const laterParts: LazyPart[] = [
  {
    widgetTypes: ['DATE_PICKER_WIDGET', 'TIME_PICKER_WIDGET'],
    load: () => import('./widgets/shared/pickers/pickerDialogs.tsx'),
  },
  { widgetTypes: ['QRCODE_WIDGET'], load: () => import('qrcode') },
]

export const hasLazyPart = (widgetType: string): boolean =>
  lazyParts.some(({ widgetTypes }) => widgetTypes?.includes(widgetType))

export async function loadPartsFor(work: PackagedWork): Promise<void> {
  await Promise.all(partsFor(work, lazyParts).map(({ load }) => load()))
}

/** What doesn't come now is asked for again when it is needed. */
export function fetchLaterParts(work: PackagedWork): void {
  for (const { load } of partsFor(work, laterParts)) load().catch(() => {})
}

function partsFor({ blockCode, widgetMap }: PackagedWork, parts: LazyPart[]): LazyPart[] {
  const types = new Set(Object.values(widgetMap).map(({ type }) => type))
  return parts.filter(
    ({ widgetTypes, names }) =>
      widgetTypes?.some((type) => types.has(type)) || names?.test(blockCode),
  )
}

/** The widgets' code may ship inside the work and run without the network: only the look suffers. */
async function loadRichTextStyles(): Promise<void> {
  const address = settings.richTextStylesheetAddress
  const isLate = delay(STYLES_LIMIT_MS).then(() => {
    throw new Error(`no answer from ${address}`)
  })
  await Promise.race([loadStylesheet(address), isLate]).catch((failure: unknown) =>
    console.error('loadStylesheet error', failure),
  )
}
