import { inAppLogUtil } from '../core/inAppLogUtil'
import { allowedAccessories } from '../platform/bluetooth/allowedAccessories'

/** The headset with a button. A phone whose owner has none loads no more of it than this. */
export class BlueToothManager {
  private readonly handlers: (() => void)[] = []
  private isFollowing = false

  /** A double click goes to whoever came last and is still there. Returns the way to leave. */
  onDoubleClick(handler: () => void): () => void {
    this.handlers.push(handler)
    void this.initializeBluetooth()
    return () => {
      this.handlers.splice(this.handlers.indexOf(handler), 1)
    }
  }

  private async initializeBluetooth(): Promise<void> {
    if (this.isFollowing) return
    this.isFollowing = true
    try {
      const accessories = await allowedAccessories()
      if (!accessories) {
        inAppLogUtil.logInfo('This browser remembers no Bluetooth accessories: there are no double clicks.')
        return
      }
      if (accessories.length > 0) {
        const { followAccessory } = await import('./accessory/followAccessory')
        await Promise.all(
          accessories.map((accessory) => followAccessory(accessory, () => this.handlers.at(-1)?.())),
        )
      }
    } catch (error) {
      inAppLogUtil.logError(`初始化蓝牙管理器出错: ${error}`)
    }
    // Whoever comes next tries again.
    this.isFollowing = false
  }
}
