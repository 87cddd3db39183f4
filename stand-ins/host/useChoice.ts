import { useEffect, useState } from 'react'

import { samples } from '../../samples/list.ts'

export interface Choice {
  /** Stands in the page's address, so that a reload plays the same work. */
  name: string
  address: string
  title: string
  about: string
}

const sampleChoices: Choice[] = samples.map(({ file, title, about }) => ({
  name: file.replace('.json', ''),
  address: `/samples/${file}`,
  title,
  about,
}))

/** `ownWorks` are the names of the packaged works that the server was started with. */
export function useChoice(ownWorks: string[]) {
  const ownChoices: Choice[] = ownWorks.map((title, index) => ({
    name: `own-${index}`,
    address: `/own-works/${index}`,
    title,
    about: '你的作品',
  }))
  const choices = [...ownChoices, ...sampleChoices]
  const [name, setName] = useState(nameInAddress)
  useEffect(() => {
    const follow = () => setName(nameInAddress)
    window.addEventListener('hashchange', follow)
    return () => window.removeEventListener('hashchange', follow)
  }, [])
  const chosen = choices.find((choice) => choice.name === name) ?? choices[0]!
  return { choices, chosen, choose: (choice: Choice) => void (location.hash = choice.name) }
}

const nameInAddress = () => location.hash.slice(1)
