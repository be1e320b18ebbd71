import { inAppLogUtil } from '../../core/inAppLogUtil'
import type { Accessory } from '../../platform/bluetooth/allowedAccessories'
import { chooseAccessory } from '../../platform/bluetooth/chooseAccessory'
import { connectAccessory, waitForAccessory } from '../../platform/bluetooth/connectAccessory'
import { acknowledgement, isDoubleClick } from './frames'

const endpoints = { service: 0xff01, written: 0xff16, notified: 0xff18 }

/** As our headsets announce themselves. */
const announcement = {
  companyIdentifier: 0x22ee,
  data: [...Array.from({ length: 10 }, () => undefined), 0, 0, 1],
  service: endpoints.service,
}

interface Listener {
  connected(isConnected: boolean): void
  doubleClicked(): void
}

/** Lets the user pick a headset that is switched on. Undefined when they picked none. */
export const pickAccessory = () => chooseAccessory(announcement)

/** Connects whenever the accessory is near, as one is that was just picked. Settled when it can't be talked to. */
export async function followAccessory(
  accessory: Accessory,
  listener: Listener,
  isNear = false,
): Promise<void> {
  const name = accessory.name ?? ''
  try {
    for (let isFirst = isNear; ; isFirst = false) {
      if (!isFirst) await waitForAccessory(accessory)
      const { lost } = await connectAccessory(accessory, endpoints, (frame, answer) => {
        if (!isDoubleClick(frame)) return
        answer(acknowledgement).catch((error) =>
          inAppLogUtil.logWarning(`The headset takes no answer: ${error}`),
        )
        listener.doubleClicked()
      })
      inAppLogUtil.logInfo(`Connected to the headset ${name}`)
      listener.connected(true)
      await lost
      listener.connected(false)
      inAppLogUtil.logInfo('The headset is gone.')
    }
  } catch (error) {
    inAppLogUtil.logError(`The headset ${name} can't be connected: ${error}`)
  }
}
