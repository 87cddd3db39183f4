import { later } from './install.ts'

interface BatteryStatus {
  level: number
  isPlugged: boolean
}

let status: BatteryStatus = { level: 80, isPlugged: false }
let told: BatteryStatus | undefined

// The shell looks at the battery when somebody begins to listen, and tells only what is new.
const listen = window.addEventListener.bind(window) as typeof window.addEventListener
window.addEventListener = (...args: Parameters<typeof listen>) => {
  listen(...args)
  if (args[0] === 'batterystatus') later(tell)
}

function tell(): void {
  if (told?.level === status.level && told.isPlugged === status.isPlugged) return
  told = status
  window.dispatchEvent(Object.assign(new Event('batterystatus'), status))
}

export function charge(level: number, isPlugged = true): void {
  status = { level, isPlugged }
  tell()
}
