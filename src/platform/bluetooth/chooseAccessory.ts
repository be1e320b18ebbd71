import type { Accessory } from './getPermittedAccessories'

/** Advertisement that identifies a kind of accessory. */
export interface AdvertisementFilter {
  /** The manufacturer's Bluetooth company ID. */
  companyIdentifier: number
  /** First bytes of the manufacturer data. Undefined matches any byte. */
  data: readonly (number | undefined)[]
  service: number
}

interface RequestDeviceOptions {
  filters: { manufacturerData: { companyIdentifier: number; dataPrefix: Uint8Array; mask: Uint8Array }[] }[]
  optionalServices: number[]
}

export const canChooseAccessory = () => 'bluetooth' in navigator

/** Opens the browser's device picker, which needs a user gesture. Resolves to undefined if the user cancels. */
export async function chooseAccessory(filter: AdvertisementFilter): Promise<Accessory | undefined> {
  const { companyIdentifier, data, service } = filter
  const { bluetooth } = navigator as unknown as {
    bluetooth: { requestDevice(options: RequestDeviceOptions): Promise<Accessory> }
  }
  const dataPrefix = Uint8Array.from(data, (byte) => byte ?? 0)
  const mask = Uint8Array.from(data, (byte) => (byte === undefined ? 0 : 0xff))
  try {
    return await bluetooth.requestDevice({
      filters: [{ manufacturerData: [{ companyIdentifier, dataPrefix, mask }] }],
      optionalServices: [service],
    })
  } catch (error) {
    // The error has the same name when Bluetooth is off or not allowed, so check the message.
    if (error instanceof DOMException && /cancel/i.test(error.message)) return undefined
    throw error
  }
}
