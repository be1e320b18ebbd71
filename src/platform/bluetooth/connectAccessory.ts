import type { Accessory } from './getPermittedAccessories'

/** GATT ids of the accessory's service and its characteristics. */
export interface AccessoryServiceIds {
  service: number
  writeCharacteristic: number
  notifyCharacteristic: number
}

/** Resolves once the accessory is in range. Never times out. */
export async function waitForAccessory(accessory: Accessory): Promise<void> {
  const abortController = new AbortController()
  const advertisement = new Promise((resolve) =>
    accessory.addEventListener('advertisementreceived', resolve, { once: true }),
  )
  await accessory.watchAdvertisements({ signal: abortController.signal })
  await advertisement
  abortController.abort()
}

/** Connects and subscribes to notifications. `disconnected` resolves when the accessory is switched off or out of range. */
export async function connectAccessory(
  accessory: Accessory,
  { service: serviceId, writeCharacteristic, notifyCharacteristic }: AccessoryServiceIds,
  onNotification: (bytes: Uint8Array, reply: (bytes: Uint8Array) => Promise<void>) => void,
): Promise<{ disconnected: Promise<unknown> }> {
  const disconnected = new Promise((resolve) =>
    accessory.addEventListener('gattserverdisconnected', resolve, { once: true }),
  )
  const server = await accessory.gatt.connect()
  const service = await server.getPrimaryService(serviceId)
  const output = await service.getCharacteristic(writeCharacteristic)
  const input = await service.getCharacteristic(notifyCharacteristic)
  input.addEventListener('characteristicvaluechanged', () => {
    const { buffer, byteOffset, byteLength } = input.value!
    onNotification(new Uint8Array(buffer, byteOffset, byteLength), (bytes) =>
      output.writeValueWithResponse(bytes),
    )
  })
  await input.startNotifications()
  return { disconnected }
}
