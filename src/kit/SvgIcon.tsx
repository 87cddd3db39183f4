import { useEffect, useId, useState } from 'react'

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
  const { path, viewBox, picture } = useIconPath(icon.id, icon.cdnUrl || icon.source)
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
      {picture && <Silhouette address={picture} />}
    </svg>
  )
}

/** All that isn't transparent in the picture, in the colour of the text. */
function Silhouette({ address }: { address: string }) {
  const id = useId()
  return (
    <>
      <filter id={id} colorInterpolationFilters="sRGB">
        <feFlood floodColor="currentColor" />
        <feComposite in2="SourceAlpha" operator="in" />
      </filter>
      <image href={address} width="1024" height="1024" filter={`url("#${id}")`} />
    </>
  )
}

interface Drawn extends IconPathEntry {
  /** In an app opened from a file the browser shows the files beside it, but lets no script read them. */
  picture?: string
}

/** Keeps what was drawn last until the icon is there. */
function useIconPath(id: string, address: string | undefined): Drawn {
  const [drawn, draw] = useState<Drawn>({ path: [], viewBox: DEFAULT_VIEW_BOX })
  const known = getIconPath(id)
  if (known && known !== drawn) draw(known)
  useEffect(() => {
    if (getIconPath(id) || !address) return
    let isWanted = true
    const load = (): Promise<void> =>
      fetchIconPath(address).then(
        ({ path, viewBox }) => {
          const entry = setIconPath(id, path, viewBox)
          if (isWanted) draw(entry)
        },
        (failure: unknown) => {
          if (isWanted) window.addEventListener('online', load, { once: true })
          // On to the page's own handlers, where crashes are reported.
          if (address.startsWith('http')) throw failure
          if (isWanted) draw({ path: [], viewBox: DEFAULT_VIEW_BOX, picture: address })
        },
      )
    void load()
    return () => {
      isWanted = false
      window.removeEventListener('online', load)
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
