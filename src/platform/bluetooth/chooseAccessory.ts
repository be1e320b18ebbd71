import type { Accessory } from './getPermittedAccessories'

/** How an accessory announces itself. */
export interface AccessoryAdvertisement {
  /** Of its maker. */
  companyIdentifier: number
  /** The bytes after that, as far as they matter; undefined for any. */
  data: readonly (number | undefined)[]
  service: number
}

interface RequestDeviceOptions {
  filters: { manufacturerData: { companyIdentifier: number; dataPrefix: Uint8Array; mask: Uint8Array }[] }[]
  optionalServices: number[]
}

export const canChooseAccessory = () => 'bluetooth' in navigator

/**
 * Lets the user pick one of those nearby in a window of the browser; only a tap may open it. Undefined when they
 * picked none.
 */
export async function chooseAccessory(announcement: AccessoryAdvertisement): Promise<Accessory | undefined> {
  const { companyIdentifier, data, service } = announcement
  const { bluetooth } = navigator as unknown as {
    bluetooth: { requestDevice(choice: RequestDeviceOptions): Promise<Accessory> }
  }
  const dataPrefix = Uint8Array.from(data, (byte) => byte ?? 0)
  const mask = Uint8Array.from(data, (byte) => (byte === undefined ? 0 : 0xff))
  try {
    return await bluetooth.requestDevice({
      filters: [{ manufacturerData: [{ companyIdentifier, dataPrefix, mask }] }],
      optionalServices: [service],
    })
  } catch (error) {
    // Without Bluetooth, or the right to use it, the error has the same name.
    if (error instanceof DOMException && /cancel/i.test(error.message)) return undefined
    throw error
  }
}
