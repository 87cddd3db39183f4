import { useEffect, useRef, useState } from 'react'
import { createRoot } from 'react-dom/client'

import type { PublishedWork } from '#work/records.ts'

import '../playing/phone.css'
import { PlayerFrame } from '../playing/PlayerFrame.tsx'
import { useSizeOf } from '../playing/useSizeOf.ts'

import './shownPhone.css'

type Loading = Promise<PublishedWork | undefined>

export function showPhone(loading: Loading): void {
  // Two fingers on the phone make no page small again: something beside it stays in sight.
  document.querySelector<HTMLMetaElement>('meta[name=viewport]')!.content =
    'width=device-width, maximum-scale=1.5'
  createRoot(document.getElementById('root')!).render(<ShownPhone loading={loading} />)
}

function ShownPhone({ loading }: { loading: Loading }) {
  const screen = useRef<HTMLDivElement>(null)
  const size = useSizeOf(screen)
  const [work, setWork] = useState<PublishedWork>()
  useEffect(() => {
    // What goes wrong is told in the phone.
    loading.then(setWork, () => {})
  }, [loading])
  useEffect(() => {
    if (work) document.title = work.title
  }, [work])
  return (
    <main>
      <div className="phone-screen" ref={screen}>
        <PlayerFrame address={location.href} size={size} />
      </div>
      {work && (
        <header>
          <h1>{work.title}</h1>
          <p>{work.description}</p>
          <small>{work.userInfo.name}</small>
        </header>
      )}
    </main>
  )
}
