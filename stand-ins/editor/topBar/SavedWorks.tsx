import { useEffect, useState } from 'react'

import { environmentConfig } from '#base/settings.ts'

import './savedWorks.css'

interface SavedWork {
  id: string
  name: string
  preview_url: string
  saved_at: number
}

/** Links to all works that the service keeps but the open one, latest first. Nothing while there are none. */
export function SavedWorks() {
  const [works, setWorks] = useState<SavedWork[]>([])
  useEffect(() => void listWorks().then(setWorks, console.error), [])
  const openId = new URLSearchParams(location.search).get('workId')
  const others = works.filter(({ id }) => id !== openId)
  if (!others.length) return null
  return (
    <section className="saved-works" aria-label="我的作品">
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
