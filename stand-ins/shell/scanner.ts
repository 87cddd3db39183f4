import { install, later } from './install.ts'
import { isRefused } from './permissions.ts'

/** What is switched on behind the page. */
export const scanner = { isCameraOn: false, isLightOn: false }

let answer: ((error: { code: number } | null, text?: string) => void) | undefined

const setLight = (isLightOn: boolean) => (answered?: (error: null) => void) => {
  scanner.isLightOn = isLightOn
  if (answered) later(answered, null)
}

install('QRScanner', {
  prepare(answered) {
    if (isRefused('CAMERA')) return later(answered, { code: 1 })
    scanner.isCameraOn = true
    later(answered, null)
  },
  scan(answered) {
    answer = answered
  },
  show() {},
  destroy() {
    answer = undefined
    Object.assign(scanner, { isCameraOn: false, isLightOn: false })
  },
  getStatus: (answered) => later(answered, { lightEnabled: scanner.isLightOn }),
  enableLight: setLight(true),
  disableLight: setLight(false),
})

/** The user holds a code before the camera; or the scan breaks off, with one of the plugin's codes. */
export const showCode = (text: string) => answer?.(null, text)
export const breakScan = (code: number) => answer?.({ code })
