// Puts a sample together as the editor packages a work.
import { createHash } from 'node:crypto'

import type { PackagedWork, ScreenRecord, WidgetRecord } from '#work/records.ts'

import type { Block, Place } from './blocks.ts'
import { compileBlocks } from './compileBlocks.ts'
import { type SavedBlock, savedBlocks } from './savedBlocks.ts'

interface Work {
  id: string
  screens: Screen[]
  variables?: Record<string, unknown>
  /** SVG pictures by the name under which widgets and screens use them. */
  pictures?: Record<string, string>
  icons?: Record<string, string>
  /** Addresses of sounds by name. */
  sounds?: Record<string, string>
  /** The code of widgets that the author wrote, by their type. */
  extensionWidgets?: Record<string, string>
}

interface Screen {
  id: string
  title: string
  backgroundColor?: string
  backgroundImage?: string
  widgets: WidgetRecord[]
  /** Such as documents: they belong to the screen, and nothing shows them. */
  invisibleWidgets?: WidgetRecord[]
  procedures?: Block[]
  events?: Block[]
  /** Real blocks, in the place of the two above. */
  blocks?: (SavedBlock | SavedBlock[])[]
}

export function packWork({
  id,
  screens,
  variables,
  pictures = {},
  icons = {},
  sounds,
  extensionWidgets,
}: Work): PackagedWork {
  const images = Object.entries(pictures).map(([name, svg]) => {
    const address = svgAddress(svg)
    return { id: name, extension: '.svg', cdnUrl: address, source: address, md5: md5(svg) }
  })
  const iconFiles = Object.entries(icons).map(([name, svg]) => {
    return { id: name, name, cdnUrl: svgAddress(svg), md5: md5(svg) }
  })
  const soundFiles =
    sounds && Object.entries(sounds).map(([name, cdnUrl]) => ({ id: name, name, cdnUrl }))
  const widgets = screens.flatMap((screen) => [
    ...screen.widgets,
    ...(screen.invisibleWidgets ?? []),
  ])
  const savedScreens = screens.flatMap(({ id: screenId, blocks }) =>
    blocks ? [[screenId, savedBlocks(...blocks)] as const] : [],
  )
  const blockJsonMap = Object.fromEntries(savedScreens)
  return {
    id,
    version: 3,
    initialScreenId: screens[0]?.id,
    screenList: screens.map(screenRecord),
    widgetMap: byId(widgets),
    variableMap: variables,
    imageFileMap: byId(images),
    iconFileMap: byId(iconFiles),
    soundFileMap: soundFiles && byId(soundFiles),
    unsafeExtensionWidgetList:
      extensionWidgets && Object.entries(extensionWidgets).map(([type, code]) => ({ type, code })),
    ...(savedScreens.length > 0 && { blockJsonMap }),
    blockCode: screens
      .map((screen, index) => {
        const json = blockJsonMap[screen.id]
        return json ? compileBlocks(screenRecord(screen), json) : programOf(screen, index)
      })
      .join('\n'),
  }
}

const screenRecord = (screen: Screen): ScreenRecord => ({
  id: screen.id,
  title: screen.title,
  type: 'SCREEN',
  position: { x: 0, y: 0 },
  size: { width: 360, height: 640 },
  widgetIds: screen.widgets.filter(({ parentId }) => !parentId).map((widget) => widget.id),
  invisibleWidgetIds: (screen.invisibleWidgets ?? []).map((widget) => widget.id),
  backgroundColor: screen.backgroundColor ?? '#FFFFFFFF',
  backgroundImage: screen.backgroundImage ?? '',
  backgroundImageResizeMode: 'cover',
})

function programOf({ id, procedures = [], events = [] }: Screen, index: number): string {
  let blocks = 0
  const place: Place = { screenId: id, newBlockId: () => `block_${index + 1}_${++blocks}` }
  const text = (list: Block[]) => list.map((block) => block(place)).join('')
  return `${text(procedures)}\n${text(events)}`
}

const byId = <T extends { id: string }>(records: T[]) =>
  Object.fromEntries(records.map((record) => [record.id, record]))

const svgAddress = (svg: string) => `data:image/svg+xml,${encodeURIComponent(svg)}`

const md5 = (text: string) => createHash('md5').update(text).digest('hex')
