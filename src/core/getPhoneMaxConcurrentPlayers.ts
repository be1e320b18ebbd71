import { DeviceUtil } from './DeviceUtil'

/** How many animated game covers can play at the same time with this phone's memory. */
export function getPhoneMaxConcurrentPlayers(): number {
  const memoryInGiB = DeviceUtil.getDeviceTotalPhysicalMemory()
  if (memoryInGiB < 4) return 1
  if (memoryInGiB < 6) return 2
  return memoryInGiB < 8 ? 3 : 6
}
