import type { Choice } from './useChoice.ts'

export interface SampleListProps {
  choices: Choice[]
  chosen: Choice
  choose: (choice: Choice) => void
}

export const SampleList = ({ choices, chosen, choose }: SampleListProps) => (
  <nav className="samples">
    {choices.map((choice) => (
      <button
        key={choice.name}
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
