export interface Position {
  latitude: number
  longitude: number
}

export type LocationPermission = 'granted' | 'denied' | 'deniedForever'

/** Where the phone is. */
export interface Location {
  /** Never asks the user. */
  permission(): Promise<LocationPermission>
  isEnabled(): Promise<boolean>
  /** False when the phone's location settings can't be opened from here. */
  openSettings(): Promise<boolean>
  /** Rejects with a `DOMException` named "TimeoutError" when no position was found in time. */
  position(options: { timeout: number }): Promise<Position>
}
