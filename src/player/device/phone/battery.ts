import { getBatteryInfo } from './batteryInfo.ts'

export async function getBatteryLevel(): Promise<number> {
  const { level } = await getBatteryInfo()
  return level
}

export const device = { getBatteryLevel }
