import { useEffect, useRef, useState } from 'react'

import { environmentConfig } from '#base/settings.ts'

import './savedWorks.css'

interface SavedWork {
  id: string
  name: string
  preview_url: string
  saved_at: number
}

/** Links to all works that the service keeps but the open one, latest first. */
export function SavedWorks() {
  const section = useRef<HTMLElement>(null)
  const [works, setWorks] = useState<SavedWork[]>([])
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
  const openId = new URLSearchParams(location.search).get('workId')
  const others = works.filter(({ id }) => id !== openId)
  return (
    <section ref={section} className="saved-works" aria-label="我的作品">
      {others.map(({ id, name, preview_url, saved_at }) => (
        <a key={id} href={`/editor/?workId=${id}`}>
          <img src={preview_url} alt="" loading="lazy" />
          <strong>{name}</strong>
          <time>{timeFormat.format(saved_at)}</time>
        </a>
      ))}
    </section>
  )
}

const timeFormat = new Intl.DateTimeFormat('zh-CN', {
  month: 'long',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
})

async function listWorks(): Promise<SavedWork[]> {
  const response = await fetch(`${environmentConfig.serverHost}/velamin/web/work/list`)
  const { data } = (await response.json()) as { data: SavedWork[] }
  return data
}
