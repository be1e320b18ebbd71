import { browserDevice } from '../platform/device/browserDevice'
import type { Device, DeviceInfo } from '../platform/device/Device'
import { inAppLogUtil } from './inAppLogUtil'

const enoughMemoryInGiB = 6

/** The phone's model and memory. Until `init` is through, and when it failed, it is a good phone without a name. */
class DeviceTool {
  private info: DeviceInfo = { model: '', memoryInGiB: undefined }

  async init(device: Device = browserDevice): Promise<void> {
    try {
      this.info = await device.info()
    } catch (error) {
      inAppLogUtil.logWarning(`The device gives no information about itself: ${error}`)
    }
  }

  getDeviceModel(): string {
    return this.info.model
  }

  getDeviceTotalPhysicalMemory(): number {
    return Math.floor(this.info.memoryInGiB ?? enoughMemoryInGiB)
  }

  /** Pictures are decoded smaller then, and fewer pages and players are kept. */
  isLowRamDevice(): boolean {
    return this.getDeviceTotalPhysicalMemory() < enoughMemoryInGiB
  }

  /** How many moving pictures may play at once. */
  getPhoneMaxConcurrentPlayers(): number {
    const memory = this.getDeviceTotalPhysicalMemory()
    if (memory < 4) return 1
    if (memory < 6) return 2
    return memory < 8 ? 3 : 6
  }
}

export const DeviceUtil = new DeviceTool()
