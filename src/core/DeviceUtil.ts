import { browserDevice } from '../platform/device/browserDevice'
import type { Device, DeviceInfo } from '../platform/device/Device'
import { inAppLogUtil } from './inAppLogUtil'

const lowRamThresholdInGiB = 6

/** The phone's model and memory. Until `init` has finished, and if it fails, assumes a phone with enough memory. */
class DeviceTool {
  private info: DeviceInfo = { model: '', memoryInGiB: undefined }

  async init(device: Device = browserDevice): Promise<void> {
    try {
      this.info = await device.info()
    } catch (error) {
      inAppLogUtil.logWarning(`Reading the device info failed: ${error}`)
    }
  }

  getDeviceModel(): string {
    return this.info.model
  }

  getDeviceTotalPhysicalMemory(): number {
    return Math.floor(this.info.memoryInGiB ?? lowRamThresholdInGiB)
  }

  /**
   * True if the app should do without extras that need memory, such as videos in games, animated covers, page blur and
   * preloaded photos.
   */
  isLowRamDevice(): boolean {
    return this.getDeviceTotalPhysicalMemory() < lowRamThresholdInGiB
  }
}

export const DeviceUtil = new DeviceTool()
