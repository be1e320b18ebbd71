/** The part of the browser's `BluetoothDevice` that the app uses. */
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

/** Accessories that the user has picked for this app before. Undefined if the browser doesn't remember them. */
export async function getPermittedAccessories(): Promise<Accessory[] | undefined> {
  const { bluetooth } = navigator as { bluetooth?: { getDevices?(): Promise<Accessory[]> } }
  return bluetooth?.getDevices?.()
}
