// `npx vite --open /tests/editor/examples/` opens a work to write programs for, and plays it.
import { registerBlockLanguage } from '#editor/registerBlockLanguage.ts'
import { startBlockEditor } from '#editor/startBlockEditor.ts'

import { createElement } from 'react'
import { createRoot } from 'react-dom/client'

import { openExampleWork, packExampleWork } from './exampleWork.ts'
import { PopUps } from './PopUps.tsx'

registerBlockLanguage()
openExampleWork()
startBlockEditor(document.querySelector('main')!)
createRoot(document.querySelector('section')!).render(createElement(PopUps))

const phone = document.querySelector('iframe')!
const log = document.querySelector('ol')!
const tell = (text: string) => {
  const line = document.createElement('li')
  line.textContent = text
  log.append(line)
}

document.querySelector('button')!.addEventListener('click', () => {
  log.textContent = ''
  try {
    const options = packExampleWork()
    phone.addEventListener(
      'load',
      () => phone.contentWindow!.postMessage({ type: 'run', options }, '/'),
      { once: true },
    )
    phone.src = '/editor-player.html'
  } catch (error) {
    tell(String(error))
  }
})

window.addEventListener('message', ({ data }) => {
  if (data?.type === 'RUNTIME_LOG') tell(data.data.message)
})
