import type { VerticalFlyout } from '../flyout/verticalFlyout.ts'
import type { ScrollDragger } from './workspaceDragger.ts'

export interface FlyoutDragger extends ScrollDragger {}
export class FlyoutDragger {
  readonly flyout: VerticalFlyout

  constructor(flyout: VerticalFlyout) {
    this.flyout = flyout
  }
}
