// The outlines of the icons that have been drawn so far, for the whole page.

export interface IconPathEntry {
  path: string[]
  viewBox: string
}

/** What SvgIcon reads of an icon of the work. */
export interface IconRecord {
  id: string
  cdnUrl: string
  source?: string
}

export const DEFAULT_VIEW_BOX = '0 0 1024 1024'

const TRASH_CAN =
  'M176 210H360V166C360 128 388 104 426 104H598C636 104 664 128 664 166V210H848A34 34 0 0 1 848 278H176A34 34 0 0 1 176 210zM428 210H596V172H428zM236 330H788L748 856C744 896 716 920 676 920H348C308 920 280 896 276 856zM408 440V810H472V440zM552 440V810H616V440z'

const iconPathRegistry = new Map<string, IconPathEntry>()
resetIconPaths()

export const getIconPath = (id: string): IconPathEntry | undefined => iconPathRegistry.get(id)

export function setIconPath(id: string, path: string[], viewBox: string): IconPathEntry {
  const entry = { path, viewBox }
  iconPathRegistry.set(id, entry)
  return entry
}

/** The next drawing of each icon fetches its file anew. */
export function resetIconPaths(): void {
  iconPathRegistry.clear()
  setIconPath('default', [TRASH_CAN], DEFAULT_VIEW_BOX)
}
