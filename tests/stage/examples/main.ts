// `npx vite --open /tests/stage/examples/` shows them.
import { create_stage } from '#stage/components/createStage.ts'

import { type Example, examples } from './examples.ts'

/**
 * Must be set before the awaited play below, because list may read it while the module is still
 * waiting there.
 */
const LISTED_EVENTS = 30

const asked = new URLSearchParams(location.search)
const name = asked.get('example') ?? 'drags'
const example = examples[name]
if (!example) throw new Error(`no example ${name}`)

const find = (selector: string) => document.querySelector<HTMLElement>(selector)!

for (const [id, { renderers = ['canvas'] }] of Object.entries(examples)) {
  const item = document.createElement('li')
  // An example that names no renderers gets a single link, for the canvas.
  item.append(id, ...renderers.map((renderer) => linkTo(id, renderer)))
  find('ul').append(item)
}
find('figcaption').textContent = example.title
// The address decides on the renderer first, then the example's own first choice, then the canvas.
await play(example, asked.get('renderer') ?? example.renderers?.[0] ?? 'canvas')

function linkTo(id: string, renderer: string): HTMLAnchorElement {
  const link = document.createElement('a')
  link.href = `?example=${id}&renderer=${renderer}`
  link.textContent = renderer
  return link
}

async function play(shown: Example, renderer: string): Promise<void> {
  const [width, height] = shown.size ?? [320, 220]
  const view = document.querySelector('canvas')!
  view.style.width = `${width}px`
  view.style.height = `${height}px`
  const stage = create_stage(shown.makers)
  const forceCanvas = renderer === 'canvas'
  await stage.init({ renderer: { width, height, view, resolution: 2, forceCanvas }, id: name })
  stage.set_background_color(0xffffff)
  await stage.stage_animation.init()
  // Listeners are added before the example plays, so events sent during its setup are listed too.
  for (const event of shown.events ?? []) {
    stage.events.add_listener(event, (payload) => list(event, payload))
  }
  await shown.play(stage)
  // Rendering starts only after play has resolved, when the example has set up its scene.
  stage.start_rendering()
}

function list(event: string, payload: unknown): void {
  const log = find('pre')
  // Some events carry the object itself.
  const { id = payload } = (payload ?? {}) as { id?: unknown }
  // Newest comes first. A payload with an id is shown by that id, one without is shown whole, and
  // an undefined one leaves just the event name.
  const lines = [`${event} ${JSON.stringify(id) ?? ''}`, ...log.textContent.split('\n')]
  log.textContent = lines.slice(0, LISTED_EVENTS).join('\n')
}
