// `npx vite --open /tests/stage/examples/` shows them all.
import { create_stage } from '#stage/components/createStage.ts'

import { examples } from './examples.ts'

for (const [id, { title, play }] of Object.entries(examples)) {
  const figure = document.createElement('figure')
  const view = document.createElement('canvas')
  const caption = document.createElement('figcaption')
  caption.textContent = title
  figure.append(view, caption)
  document.querySelector('main')?.append(figure)
  const stage = create_stage()
  await stage.init({
    renderer: { width: 320, height: 220, view, resolution: 2, forceCanvas: true },
    id,
  })
  stage.set_background_color(0xffffff)
  await stage.stage_animation.init()
  await play(stage)
  stage.start_rendering()
}
