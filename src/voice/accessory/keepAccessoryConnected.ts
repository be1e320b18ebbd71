import { inAppLogUtil } from '../../core/inAppLogUtil'
import { chooseAccessory } from '../../platform/bluetooth/chooseAccessory'
import { connectAccessory, waitForAccessory } from '../../platform/bluetooth/connectAccessory'
import type { Accessory } from '../../platform/bluetooth/getPermittedAccessories'
import { acknowledgement, isDoubleClick } from './frames'

const gattIds = { service: 0xff01, writeCharacteristic: 0xff16, notifyCharacteristic: 0xff18 }

/** As our headsets announce themselves. */
const advertisementFilter = {
  companyIdentifier: 0x22ee,
  data: [...Array.from({ length: 10 }, () => undefined), 0, 0, 1],
  service: gattIds.service,
}

interface AccessoryListener {
  onConnectionChange(isConnected: boolean): void
  onDoubleClick(): void
}

/** Lets the user pick a headset that is switched on. Undefined when they picked none. */
export const pickAccessory = () => chooseAccessory(advertisementFilter)

/** Connects whenever the accessory is near, as one is that was just picked. Settled when it can't be talked to. */
export async function keepAccessoryConnected(
  accessory: Accessory,
  listener: AccessoryListener,
  isNear = false,
): Promise<void> {
  const name = accessory.name ?? ''
  try {
    for (let isFirst = isNear; ; isFirst = false) {
      if (!isFirst) await waitForAccessory(accessory)
      const { lost } = await connectAccessory(accessory, gattIds, (frame, answer) => {
        if (!isDoubleClick(frame)) return
        answer(acknowledgement).catch((error) =>
          inAppLogUtil.logWarning(`The headset takes no answer: ${error}`),
        )
        listener.onDoubleClick()
      })
      inAppLogUtil.logInfo(`Connected to the headset ${name}`)
      listener.onConnectionChange(true)
      await lost
      listener.onConnectionChange(false)
      inAppLogUtil.logInfo('The headset is gone.')
    }
  } catch (error) {
    inAppLogUtil.logError(`The headset ${name} can't be connected: ${error}`)
  }
}
