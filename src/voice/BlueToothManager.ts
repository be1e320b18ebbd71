import { makeObservable, observable, runInAction } from 'mobx'
import { showFailToast } from '../core/feedback/toastUtil'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { S } from '../l10n/S'
import { type Accessory, getPermittedAccessories } from '../platform/bluetooth/getPermittedAccessories'

/** Lazy-loaded, so that users without a headset only load this class. */
const loadAccessoryCode = () => import('./accessory/keepHeadsetConnected')

/** The Bluetooth headset with a button. */
export class BlueToothManager {
  isConnected = false
  private readonly doubleClickHandlers: (() => void)[] = []
  private isConnectingKnownHeadsets = false

  constructor() {
    makeObservable(this, { isConnected: observable })
  }

  /** Only the latest handler gets double clicks. Returns a function that removes the handler. */
  onDoubleClick(handler: () => void): () => void {
    this.doubleClickHandlers.push(handler)
    void this.connectKnownHeadsets()
    return () => {
      this.doubleClickHandlers.splice(this.doubleClickHandlers.indexOf(handler), 1)
    }
  }

  /** Connects headsets that the user has picked before, as soon as they're nearby. */
  async connectKnownHeadsets(): Promise<void> {
    if (this.isConnectingKnownHeadsets) return
    this.isConnectingKnownHeadsets = true
    try {
      const accessories = await getPermittedAccessories()
      if (!accessories) inAppLogUtil.logInfo("This browser doesn't remember Bluetooth devices.")
      await Promise.all((accessories ?? []).map((accessory) => this.keepConnected(accessory)))
    } catch (error) {
      inAppLogUtil.logError(`Getting the known headsets failed: ${error}`)
    }
    // Only reached if there are no known headsets or connecting to them has failed. Allow another attempt.
    this.isConnectingKnownHeadsets = false
  }

  /** Lets the user pick their headset. Browsers require a user gesture for this. */
  async pickHeadset(): Promise<void> {
    try {
      const { showHeadsetPicker } = await loadAccessoryCode()
      const accessory = await showHeadsetPicker()
      if (accessory) void this.keepConnected(accessory, true)
    } catch (error) {
      inAppLogUtil.logError(`Picking a headset failed: ${error}`)
      showFailToast(S.current.weNeedToUseBluetoothToConnectToYourHeadsetForVoiceInteraction)
    }
  }

  private async keepConnected(accessory: Accessory, wasJustPicked = false): Promise<void> {
    const { keepHeadsetConnected } = await loadAccessoryCode()
    const listener = {
      onDoubleClick: () => this.doubleClickHandlers.at(-1)?.(),
      onConnectionChange: (isConnected: boolean) =>
        runInAction(() => {
          this.isConnected = isConnected
        }),
    }
    await keepHeadsetConnected(accessory, listener, wasJustPicked)
  }
}
