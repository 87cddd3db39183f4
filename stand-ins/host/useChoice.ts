import { useEffect, useState } from 'react'

import { samples } from '../../samples/list.ts'

export interface Choice {
  /** Stands in the page's address, so that a reload plays the same work. */
  name: string
  address: string
  title: string
  about: string
}

const choices: Choice[] = samples.map(({ file, title, about }) => ({
  name: file.replace('.json', ''),
  address: `/samples/${file}`,
  title,
  about,
}))

const ownWork = document.querySelector<HTMLMetaElement>('meta[name="own-work"]')?.content
if (ownWork) {
  choices.unshift({ name: 'own', address: '/own-work.json', title: ownWork, about: '你的作品' })
}

const chosenInAddress = () =>
  choices.find(({ name }) => name === location.hash.slice(1)) ?? choices[0]!

export function useChoice() {
  const [chosen, setChosen] = useState(chosenInAddress)
  useEffect(() => {
    const follow = () => setChosen(chosenInAddress)
    window.addEventListener('hashchange', follow)
    return () => window.removeEventListener('hashchange', follow)
  }, [])
  return { choices, chosen, choose: ({ name }: Choice) => void (location.hash = name) }
}
