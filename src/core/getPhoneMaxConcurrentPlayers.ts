import { DeviceUtil } from './DeviceUtil'

/** How many films may play at once, by the phone's memory. */
export function getPhoneMaxConcurrentPlayers(): number {
  const memory = DeviceUtil.getDeviceTotalPhysicalMemory()
  if (memory < 4) return 1
  if (memory < 6) return 2
  return memory < 8 ? 3 : 6
}
