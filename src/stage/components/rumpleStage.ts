import { Stage } from '#stage/stage.ts'
import { type ComponentMakers, Components } from './components.ts'

/** A stage with what lies on and beside its scenes: bubbles, dialogs, monitors and the like. */
export class RumpleStage extends Stage {
  readonly components: Components

  constructor(makers: ComponentMakers) {
    super()
    this.components = new Components(this.app, this.data, this.events, makers)
  }
}
