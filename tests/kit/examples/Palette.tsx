/*
 * Shows the palette with its colour in local state, and turns toast actions sent to a small Redux
 * store into an alert below it.
 */
import { useState } from 'react'
import { Provider } from 'react-redux'
import { legacy_createStore, type UnknownAction } from 'redux'

import { ToviPalette } from '#kit/colour/ToviPalette.tsx'
import { ToviAlert } from '#kit/surfaces/ToviAlert.tsx'

export function Palette() {
  const [color, setColor] = useState('#2699FFFF')
  const [message, setMessage] = useState('')
  // Made once, on the first draw. Redux sends an action of its own on creation, which the check of
  // the type lets pass without setting state.
  const [store] = useState(() =>
    // Stands in for the editor's store, which shows toasts.
    legacy_createStore((_, { type, payload }: UnknownAction) => {
      if (type === 'SHOW_COMMON_TOAST_INFO') setMessage((payload as { message: string }).message)
      return {}
    }),
  )
  return (
    <Provider store={store}>
      <ToviPalette value={color} onChange={setColor} />
      <p>{color}</p>
      <ToviAlert type="error" visible={message !== ''} message={message} />
    </Provider>
  )
}
