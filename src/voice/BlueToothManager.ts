import { makeObservable, observable, runInAction } from 'mobx'
import { showFailToast } from '../core/feedback/toastUtil'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { S } from '../l10n/S'
import { type Accessory, allowedAccessories } from '../platform/bluetooth/allowedAccessories'

/** A phone whose owner has no headset loads no more of it than this class. */
const loadCode = () => import('./accessory/followAccessory')

/** The headset with a button. */
export class BlueToothManager {
  isConnected = false
  private readonly handlers: (() => void)[] = []
  private isFollowing = false

  constructor() {
    makeObservable(this, { isConnected: observable })
  }

  /** A double click goes to whoever came last and is still there. Returns the way to leave. */
  onDoubleClick(handler: () => void): () => void {
    this.handlers.push(handler)
    void this.initializeBluetooth()
    return () => {
      this.handlers.splice(this.handlers.indexOf(handler), 1)
    }
  }

  /** Connects the headsets that the user has picked before, as soon as they are near. */
  async initializeBluetooth(): Promise<void> {
    if (this.isFollowing) return
    this.isFollowing = true
    try {
      const accessories = await allowedAccessories()
      if (!accessories) inAppLogUtil.logInfo('This browser remembers no Bluetooth accessories.')
      await Promise.all((accessories ?? []).map((accessory) => this.follow(accessory)))
    } catch (error) {
      inAppLogUtil.logError(`The headsets of before can't be had: ${error}`)
    }
    // Whoever comes next tries again.
    this.isFollowing = false
  }

  /** Lets the user pick their headset, once; only a tap may ask for it. */
  async pick(): Promise<void> {
    try {
      const { pickAccessory } = await loadCode()
      const accessory = await pickAccessory()
      if (accessory) void this.follow(accessory, true)
    } catch (error) {
      inAppLogUtil.logError(`The search for a headset has failed: ${error}`)
      showFailToast(S.current.weNeedToUseBluetoothToConnectToYourHeadsetForVoiceInteraction)
    }
  }

  private async follow(accessory: Accessory, isNear = false): Promise<void> {
    const { followAccessory } = await loadCode()
    const listener = {
      doubleClicked: () => this.handlers.at(-1)?.(),
      connected: (isConnected: boolean) =>
        runInAction(() => {
          this.isConnected = isConnected
        }),
    }
    await followAccessory(accessory, listener, isNear)
  }
}
