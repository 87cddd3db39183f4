import { isNativeShell } from '#base/platform.ts'

interface BatteryInfo {
  /** In percent, or -1 when nobody knows. */
  level: number
  charging: boolean
}

const LONGEST_WAIT_MS = 1000

export async function getBatteryInfo(): Promise<BatteryInfo> {
  console.log('getBatteryInfo')
  const info = isNativeShell() ? await readFromShell() : await readFromPage()
  if (info) return info
  console.log('无法获取电量值，返回 -1')
  return { level: -1, charging: false }
}

let lastSeen: BatteryInfo | undefined

/** The plugin speaks only when something has changed since it spoke last. */
const readFromShell = () =>
  new Promise<BatteryInfo | undefined>((resolve) => {
    const answer = () => {
      clearTimeout(timer)
      window.removeEventListener('batterystatus', read)
      resolve(lastSeen)
    }
    const read = (event: Event) => {
      const { level, isPlugged } = event as BatteryStatusEvent
      lastSeen = { level, charging: isPlugged }
      answer()
    }
    const timer = setTimeout(answer, LONGEST_WAIT_MS)
    window.addEventListener('batterystatus', read)
  })

interface BatteryStatusEvent extends Event {
  level: number
  isPlugged: boolean
}

interface BatteryManager {
  /** From 0 to 1. */
  level: number
  charging: boolean
}

async function readFromPage(): Promise<BatteryInfo | undefined> {
  const { getBattery } = navigator as { getBattery?: () => Promise<BatteryManager> }
  const battery = await getBattery?.call(navigator)
  return battery && { level: battery.level * 100, charging: battery.charging }
}
