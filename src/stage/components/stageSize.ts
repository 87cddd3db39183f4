import type { Size } from '#stage/geometry.ts'
import type { StageApp } from '#stage/stageApp.ts'
import type { StageEventPayload } from '#stage/stageEvents.ts'

/** Tells each new size of that stage, until the answer is called. */
export function onStageResize(app: StageApp, callback: (size: Size) => void): () => void {
  const listener = ({ target_id, data }: StageEventPayload<Size>) => {
    if (target_id === app.name && data) callback(data)
  }
  app.events.add_listener('stage:resize', listener)
  return () => app.events.remove_listener('stage:resize', listener)
}
