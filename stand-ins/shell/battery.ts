import { later } from './install.ts'

interface BatteryStatus {
  level: number
  isPlugged: boolean
}

let status: BatteryStatus = { level: 80, isPlugged: false }
let told: BatteryStatus | undefined

let listenerCount = 0

// The shell looks at the battery while somebody listens, and tells only what is new.
const listen = window.addEventListener.bind(window) as typeof window.addEventListener
window.addEventListener = (...args: Parameters<typeof listen>) => {
  listen(...args)
  if (args[0] !== 'batterystatus') return
  listenerCount++
  later(tell)
}
const stopListening = window.removeEventListener.bind(window) as typeof window.removeEventListener
window.removeEventListener = (...args: Parameters<typeof stopListening>) => {
  stopListening(...args)
  if (args[0] === 'batterystatus') listenerCount--
}

function tell(): void {
  if (!listenerCount) return
  if (told?.level === status.level && told.isPlugged === status.isPlugged) return
  told = status
  window.dispatchEvent(Object.assign(new Event('batterystatus'), status))
}

export function charge(level: number, isPlugged = true): void {
  status = { level, isPlugged }
  tell()
}
