// `npx vite --open /tests/kit/examples/` shows them all.
import { createRoot } from 'react-dom/client'

import { KitIconSprite } from '#kit/KitIconSprite.tsx'
import { PlayerIconSprite } from '#kit/PlayerIconSprite.tsx'

import { examples } from './examples.ts'

// Throws if the page has no `main`, since `!` checks nothing at run time. Titles serve as keys, so
// no two may be alike.
createRoot(document.querySelector('main')!).render(
  <>
    <PlayerIconSprite />
    <KitIconSprite />
    {examples.map(([title, Example]) => (
      <figure key={title}>
        <figcaption>{title}</figcaption>
        <Example />
      </figure>
    ))}
  </>,
)
