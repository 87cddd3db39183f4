// The same first screen with the view library alone.
import { createRoot } from 'react-dom/client'

import { buttons } from './buttons.ts'

createRoot(document.getElementById('root')!).render(
  <>
    {buttons.map(({ id, position, size, attributes }) => (
      <button
        key={id}
        id={id}
        type="button"
        style={{
          position: 'absolute',
          left: position.x,
          top: position.y,
          ...size,
          padding: 0,
          fontSize: 16,
          color: '#fff',
          background: String(attributes.color),
          border: '1px solid transparent',
          borderRadius: 10,
        }}
      >
        <span>{String(attributes.text)}</span>
      </button>
    ))}
  </>,
)
