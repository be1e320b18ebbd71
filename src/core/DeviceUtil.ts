import { browserDevice } from '../platform/device/browserDevice'
import type { Device, DeviceInfo } from '../platform/device/Device'
import { inAppLogUtil } from './inAppLogUtil'

const lowRamThresholdInGiB = 6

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
    return Math.floor(this.info.memoryInGiB ?? lowRamThresholdInGiB)
  }

  /** Pictures are decoded smaller then, and fewer pages and players are kept. */
  isLowRamDevice(): boolean {
    return this.getDeviceTotalPhysicalMemory() < lowRamThresholdInGiB
  }
}

export const DeviceUtil = new DeviceTool()
