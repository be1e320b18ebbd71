/** As much of the browser's Bluetooth devices as is used here. */
export interface Accessory extends EventTarget {
  readonly name?: string
  readonly gatt: { connect(): Promise<{ getPrimaryService(id: number): Promise<AccessoryService> }> }
  watchAdvertisements(options: { signal: AbortSignal }): Promise<void>
}

interface AccessoryService {
  getCharacteristic(id: number): Promise<Characteristic>
}

interface Characteristic extends EventTarget {
  readonly value?: DataView
  startNotifications(): Promise<unknown>
  writeValueWithResponse(bytes: Uint8Array): Promise<void>
}

/** The accessories that the user has chosen for this app before; undefined when the browser doesn't remember any. */
export async function getPermittedAccessories(): Promise<Accessory[] | undefined> {
  const { bluetooth } = navigator as { bluetooth?: { getDevices?(): Promise<Accessory[]> } }
  return bluetooth?.getDevices?.()
}
