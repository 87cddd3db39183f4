import { useEffect, useRef, useState } from 'react'

import { listWorks, type SavedVersion } from '../versions/savedVersions.ts'
import { VersionLook } from '../versions/VersionLook.tsx'
import { findWorkId } from '../work/openWork.ts'

import './savedWorks.css'

/** Links to all works that the service keeps but the open one, latest first. */
export function SavedWorks() {
  const section = useRef<HTMLElement>(null)
  const [works, setWorks] = useState<SavedVersion[]>([])
  useEffect(() => {
    const load = () => void listWorks().then(setWorks, console.error)
    // Each time that the menu opens: one goes on saving meanwhile.
    const sight = new IntersectionObserver(([entry]) => entry?.isIntersecting && load())
    sight.observe(section.current!)
    // The browser's "back" shows a page as it was left.
    const reload = ({ persisted }: PageTransitionEvent) => persisted && load()
    window.addEventListener('pageshow', reload)
    return () => {
      sight.disconnect()
      window.removeEventListener('pageshow', reload)
    }
  }, [])
  const openId = findWorkId()
  const others = works.filter(({ id }) => id !== openId)
  return (
    <section ref={section} className="saved-works" aria-label="我的作品">
      {others.map((work) => (
        <a key={work.id} href={`/editor/?workId=${work.id}`}>
          <VersionLook {...work} />
        </a>
      ))}
    </section>
  )
}
