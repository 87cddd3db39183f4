// The same first screen with the view library alone.
import { createRoot } from 'react-dom/client'

import { buttons } from './buttons.ts'

// Places every entry of `buttons` by hand, in pixels: `at` gives left and top, `size` gives width
// and height. The `!` rests on the page having an element with the id `root`.
createRoot(document.getElementById('root')!).render(
  <>
    {buttons.map(({ id, text, at: [left, top], size: [width, height] }) => (
      <button
        key={id}
        id={id}
        type="button"
        style={{
          position: 'absolute',
          left,
          top,
          width,
          height,
          padding: 0,
          fontSize: 16,
          color: '#fff',
          background: '#5DC5FBFF',
          border: '1px solid transparent',
          borderRadius: 10,
        }}
      >
        <span>{text}</span>
      </button>
    ))}
  </>,
)
