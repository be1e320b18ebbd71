import type { Accessory } from './getPermittedAccessories'

/** The numbers by which an accessory knows what it offers. */
export interface AccessoryServiceIds {
  service: number
  writeCharacteristic: number
  notifyCharacteristic: number
}

/** Settled when the accessory has come near, however long that takes. */
export async function waitForAccessory(accessory: Accessory): Promise<void> {
  const waiting = new AbortController()
  const isNear = new Promise((resolve) =>
    accessory.addEventListener('advertisementreceived', resolve, { once: true }),
  )
  await accessory.watchAdvertisements({ signal: waiting.signal })
  await isNear
  waiting.abort()
}

/** What this resolves to has `lost`, which is settled when the accessory is switched off or too far away. */
export async function connectAccessory(
  accessory: Accessory,
  { service: serviceId, writeCharacteristic, notifyCharacteristic }: AccessoryServiceIds,
  onNotified: (bytes: Uint8Array, answer: (bytes: Uint8Array) => Promise<void>) => void,
): Promise<{ lost: Promise<unknown> }> {
  const lost = new Promise((resolve) =>
    accessory.addEventListener('gattserverdisconnected', resolve, { once: true }),
  )
  const server = await accessory.gatt.connect()
  const service = await server.getPrimaryService(serviceId)
  const output = await service.getCharacteristic(writeCharacteristic)
  const input = await service.getCharacteristic(notifyCharacteristic)
  input.addEventListener('characteristicvaluechanged', () => {
    const { buffer, byteOffset, byteLength } = input.value!
    onNotified(new Uint8Array(buffer, byteOffset, byteLength), (bytes) =>
      output.writeValueWithResponse(bytes),
    )
  })
  await input.startNotifications()
  return { lost }
}
