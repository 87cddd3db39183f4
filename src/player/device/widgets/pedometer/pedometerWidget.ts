import { isWebPlatform } from '#base/platform.ts'
import { InvisibleWidget, type WidgetInstanceProps } from '#player/runtime/widgetInstances.ts'

import { pedometer } from './pedometer.ts'

/** Counts the steps since the latest reset. */
export class PedometerWidget extends InvisibleWidget {
  stepCount: number
  #state: 'unset' | 'counting' | 'stopped' = 'unset'
  /** Steps of the day that don't count. */
  #offset = 0

  constructor(props: WidgetInstanceProps) {
    super(props)
    this.stepCount = props.stepCount as number
    this.resetStepCount()
  }

  startStepUpdate(): void {
    if (isWebPlatform()) return
    let readings = 0
    pedometer.start(
      (stepsToday) => {
        // The first reading after a pause may still be an old one: count on from the second.
        if (this.#state === 'stopped' && ++readings % 2 === 0) {
          this.#state = 'counting'
          this.#offset = stepsToday - this.stepCount
        }
        const steps = stepsToday - this.#offset
        if (steps !== this.stepCount) this.#tell(steps)
        if (this.#state === 'unset') this.#state = 'counting'
      },
      () => this.emit('onPedometerNotAvailable'),
      () => this.emit('onPedometerPermissionFail'),
    )
  }

  stopStepUpdate(): void {
    if (isWebPlatform()) return
    pedometer.stop()
    this.#state = 'stopped'
  }

  resetStepCount(): void {
    if (isWebPlatform()) return
    this.#offset = 0
    this.#tell(0)
    pedometer.reset(() => {
      if (this.#state === 'counting') this.startStepUpdate()
    })
  }

  /** Handlers find the new count in the property, too. */
  #tell(steps: number): void {
    this.stepCount = steps
    this.emit('onStepCountChange', steps)
  }
}
