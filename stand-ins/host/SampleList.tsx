import { useEffect, useRef } from 'react'

import type { Choice } from './useChoice.ts'

export interface SampleListProps {
  choices: Choice[]
  chosen: Choice
  choose: (choice: Choice) => void
}

export function SampleList({ choices, chosen, choose }: SampleListProps) {
  const chosenButton = useRef<HTMLButtonElement>(null)
  // The page's address may name one far down.
  useEffect(() => {
    chosenButton.current?.scrollIntoView({ block: 'nearest' })
  }, [chosen.name])
  return (
    <nav className="samples">
      {choices.map((choice) => (
        <button
          key={choice.name}
          ref={choice === chosen ? chosenButton : undefined}
          type="button"
          aria-current={choice === chosen}
          onClick={() => choose(choice)}
        >
          <strong>{choice.title}</strong>
          <span>{choice.about}</span>
        </button>
      ))}
    </nav>
  )
}
