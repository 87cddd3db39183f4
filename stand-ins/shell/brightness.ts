import { install, later } from './install.ts'

const screen = { brightness: -1, isKeptOn: false }
let isBroken = false

install('cordova.plugins.brightness', {
  getBrightness: (answered, failed) =>
    isBroken ? later(failed, 'broken') : later(answered, screen.brightness),
  setBrightness(brightness, done, failed) {
    if (isBroken) return later(failed, 'broken')
    screen.brightness = brightness
    later(done)
  },
  setKeepScreenOn(isKeptOn) {
    screen.isKeptOn = isKeptOn
  },
})

export { screen }

export const breakBrightness = (isNowBroken: boolean) => {
  isBroken = isNowBroken
}
