import { makeObservable, observable, runInAction } from 'mobx'
import { showFailToast } from '../core/feedback/toastUtil'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { S } from '../l10n/S'
import { type Accessory, getPermittedAccessories } from '../platform/bluetooth/getPermittedAccessories'

/** A phone whose owner has no headset loads no more of it than this class. */
const loadAccessoryCode = () => import('./accessory/keepAccessoryConnected')

/** The headset with a button. */
export class BlueToothManager {
  isConnected = false
  private readonly doubleClickHandlers: (() => void)[] = []
  private isConnectingKnown = false

  constructor() {
    makeObservable(this, { isConnected: observable })
  }

  /** A double click goes to whoever came last and is still there. Returns the way to leave. */
  onDoubleClick(handler: () => void): () => void {
    this.doubleClickHandlers.push(handler)
    void this.initializeBluetooth()
    return () => {
      this.doubleClickHandlers.splice(this.doubleClickHandlers.indexOf(handler), 1)
    }
  }

  /** Connects the headsets that the user has picked before, as soon as they are near. */
  async initializeBluetooth(): Promise<void> {
    if (this.isConnectingKnown) return
    this.isConnectingKnown = true
    try {
      const accessories = await getPermittedAccessories()
      if (!accessories) inAppLogUtil.logInfo('This browser remembers no Bluetooth accessories.')
      await Promise.all((accessories ?? []).map((accessory) => this.keepConnected(accessory)))
    } catch (error) {
      inAppLogUtil.logError(`The headsets of before can't be had: ${error}`)
    }
    // Whoever comes next tries again.
    this.isConnectingKnown = false
  }

  /** Lets the user pick their headset, once; only a tap may ask for it. */
  async pickHeadset(): Promise<void> {
    try {
      const { pickAccessory } = await loadAccessoryCode()
      const accessory = await pickAccessory()
      if (accessory) void this.keepConnected(accessory, true)
    } catch (error) {
      inAppLogUtil.logError(`The search for a headset has failed: ${error}`)
      showFailToast(S.current.weNeedToUseBluetoothToConnectToYourHeadsetForVoiceInteraction)
    }
  }

  private async keepConnected(accessory: Accessory, isNear = false): Promise<void> {
    const { keepAccessoryConnected } = await loadAccessoryCode()
    const listener = {
      onDoubleClick: () => this.doubleClickHandlers.at(-1)?.(),
      onConnectionChange: (isConnected: boolean) =>
        runInAction(() => {
          this.isConnected = isConnected
        }),
    }
    await keepAccessoryConnected(accessory, listener, isNear)
  }
}
