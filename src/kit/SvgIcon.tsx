import { useEffect, useState } from 'react'

import { BUTTON_DEFAULT_ICON } from './defaultIcon.ts'
import {
  DEFAULT_VIEW_BOX,
  getIconPath,
  setIconPath,
  type IconPathEntry,
  type IconRecord,
} from './iconPaths.ts'

/** Draws an icon of the work as large as the text around it and in its colour. */
export function SvgIcon({ icon = BUTTON_DEFAULT_ICON }: { icon?: IconRecord }) {
  const { path, viewBox } = useIconPath(icon.id, icon.cdnUrl || icon.source)
  return (
    <svg
      viewBox={viewBox}
      width="1em"
      height="1em"
      fill="currentColor"
      aria-hidden="true"
      focusable="false"
    >
      {path.map((outline, index) => (
        <path key={index} d={outline} />
      ))}
    </svg>
  )
}

/** Keeps what was drawn last until the icon is there. */
function useIconPath(id: string, address: string | undefined): IconPathEntry {
  const [drawn, draw] = useState<IconPathEntry>({ path: [], viewBox: DEFAULT_VIEW_BOX })
  const known = getIconPath(id)
  if (known && known !== drawn) draw(known)
  useEffect(() => {
    if (getIconPath(id) || !address) return
    let isWanted = true
    // A failure goes to the page's own handlers, where crashes are reported.
    void fetchIconPath(address).then(({ path, viewBox }) => {
      const entry = setIconPath(id, path, viewBox)
      if (isWanted) draw(entry)
    })
    return () => {
      isWanted = false
    }
  }, [id, address])
  return drawn
}

/** The file's paths alone: their fills, groups and transforms are left out. */
async function fetchIconPath(address: string): Promise<IconPathEntry> {
  // The random part keeps caches from answering with an older file.
  const response = await fetch(
    address.startsWith('http') ? `${address}?_=${Math.random()}` : address,
  )
  if (!response.ok) throw new Error(`icon: ${response.status} from ${address}`)
  const file = new DOMParser().parseFromString(await response.text(), 'image/svg+xml')
  return {
    path: [...file.querySelectorAll('path')].map((path) => path.getAttribute('d') ?? ''),
    viewBox: file.querySelector('svg')?.getAttribute('viewBox') ?? DEFAULT_VIEW_BOX,
  }
}
