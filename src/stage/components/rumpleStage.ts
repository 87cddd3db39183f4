import { Stage } from '#stage/stage.ts'
import type { StageMakers } from '#stage/stageMakers.ts'

import { type ComponentMakers, Components } from './components.ts'

export type HostMakers = StageMakers & ComponentMakers

/** A stage with what lies on and beside its scenes: bubbles, dialogs, monitors and the like. */
export class RumpleStage extends Stage {
  readonly components: Components

  constructor(makers: HostMakers) {
    super(makers)
    this.components = new Components(this.app, this.data, this.events, makers)
  }

  override destroy(): void {
    this.components.destroy_all()
    super.destroy()
  }
}
