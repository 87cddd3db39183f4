// `npx vite --open /tests/editor/examples/` opens works to write programs for, and plays them.
import { DEFAULT_LOCALE, translateMessageKey } from '#base/messages.ts'
import { toolboxManager } from '#editor/blocklang/toolbox/toolboxManager.ts'
import { startBlockEditor } from '#editor/startBlockEditor.ts'
import { editorStore } from '#editor/store/editorStore.ts'
import { selectCurrentScreen, selectGlobalWidgetIds } from '#editor/store/selectors.ts'
import type { RuntimeLogRecord } from '#player/core/runtimeLog.ts'
import type { PackagedWork } from '#work/records.ts'
import { createElement } from 'react'
import { createRoot } from 'react-dom/client'

import { openWorkInEditor, packWithBlocks } from '../openWorkInEditor.ts'
import { createExampleWork } from './exampleWork.ts'
import { PopUps } from './PopUps.tsx'

startBlockEditor(document.querySelector('main')!)
createRoot(document.querySelector('section')!).render(createElement(PopUps))

const works: Record<string, PackagedWork> = {
  练习: createExampleWork(),
  深呼吸: await readSample('breathing'),
  今天吃什么: await readSample('wheel'),
}
const choice = document.querySelector('select')!
choice.append(...Object.keys(works).map((name) => new Option(name)))
const phone = document.querySelector('iframe')!
const log = document.querySelector('ol')!

async function readSample(name: string): Promise<PackagedWork> {
  return (await fetch(`/samples/${name}.json`)).json()
}

const tell = (text: string) => {
  const line = document.createElement('li')
  line.textContent = text
  log.append(line)
}

async function open(): Promise<void> {
  await openWorkInEditor(works[choice.value]!)
  const state = editorStore.getState()
  toolboxManager.update(selectCurrentScreen(state))
  toolboxManager.updateGlobalWidget(selectGlobalWidgetIds(state))
}

function play(): void {
  log.textContent = ''
  try {
    const options = packWithBlocks(works[choice.value]!)
    const start = () => phone.contentWindow!.postMessage({ type: 'run', options }, '/')
    phone.addEventListener('load', start, { once: true })
    phone.src = '/editor-player.html'
  } catch (error) {
    tell(String(error))
  }
}

choice.addEventListener('change', () => void open())
document.querySelector('button')!.addEventListener('click', play)
window.addEventListener('message', ({ data }) => {
  if (data?.type !== 'RUNTIME_LOG') return
  const { message, values } = data.data as RuntimeLogRecord
  tell(translateMessageKey(DEFAULT_LOCALE, message, values) ?? message)
})
await open()
