import { inAppLogUtil } from '../../core/inAppLogUtil'
import { chooseAccessory } from '../../platform/bluetooth/chooseAccessory'
import { connectAccessory, waitForAccessory } from '../../platform/bluetooth/connectAccessory'
import type { Accessory } from '../../platform/bluetooth/getPermittedAccessories'
import { acknowledgementFrame, isDoubleClick } from './frames'

const gattIds = { service: 0xff01, writeCharacteristic: 0xff16, notifyCharacteristic: 0xff18 }

/** Matches the Bluetooth advertisements of our headsets. */
const advertisementFilter = {
  companyIdentifier: 0x22ee,
  data: [...Array.from({ length: 10 }, () => undefined), 0, 0, 1],
  service: gattIds.service,
}

interface AccessoryListener {
  onConnectionChange(isConnected: boolean): void
  onDoubleClick(): void
}

/** Lets the user pick a headset that is switched on. Undefined if they don't pick one. */
export const showHeadsetPicker = () => chooseAccessory(advertisementFilter)

/** Connects to the headset, and again whenever it comes back into range. Resolves if connecting fails. */
export async function keepHeadsetConnected(
  accessory: Accessory,
  listener: AccessoryListener,
  wasJustPicked = false,
): Promise<void> {
  const name = accessory.name ?? ''
  try {
    for (let isNearby = wasJustPicked; ; isNearby = false) {
      if (!isNearby) await waitForAccessory(accessory)
      const { disconnected } = await connectAccessory(accessory, gattIds, (frame, respond) => {
        if (!isDoubleClick(frame)) return
        respond(acknowledgementFrame).catch((error) =>
          inAppLogUtil.logWarning(`Acknowledging a double click failed: ${error}`),
        )
        listener.onDoubleClick()
      })
      inAppLogUtil.logInfo(`Connected to the headset ${name}`)
      listener.onConnectionChange(true)
      await disconnected
      listener.onConnectionChange(false)
      inAppLogUtil.logInfo('Disconnected from the headset')
    }
  } catch (error) {
    inAppLogUtil.logError(`Connecting to the headset ${name} failed: ${error}`)
  }
}
