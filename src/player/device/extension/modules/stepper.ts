import { shellPlugin, type StepCounterPlugin } from '#player/core/shellPlugins.ts'

const plugin = () => shellPlugin('stepper')

/** The module "stepper". Outside the phone's shell each call fails. */
export const stepper = {
  isStepCountingAvailable: () =>
    answerOf('isStepCountingAvailable', 'Available !', 'Not available :-S'),
  requestPermission: () => answerOf('requestPermission', 'Authorized !', 'Denied :-S'),
  startStepperUpdates: (
    ...[offset, counted, failed]: Parameters<StepCounterPlugin['startStepperUpdates']>
  ) => plugin().startStepperUpdates(offset, counted, failed, {}),
  stopStepperUpdates: () => plugin().stopStepperUpdates(),
}

const answerOf = (
  question: 'isStepCountingAvailable' | 'requestPermission',
  yes: string,
  no: string,
) =>
  new Promise<boolean>((resolve) => {
    plugin()[question](
      (answer) => {
        console.log(`${question} ${answer ? yes : no}`)
        resolve(Boolean(answer))
      },
      (failure) => {
        console.error(`${question} error`, failure)
        resolve(false)
      },
    )
  })
