export interface Position {
  latitude: number
  longitude: number
}

/** The device's location. */
export interface LocationProvider {
  /** Never prompts the user. */
  permission(): Promise<PermissionState>
  isEnabled(): Promise<boolean>
  /** Resolves to false if a web page can't open the location settings. */
  openSettings(): Promise<boolean>
  /** Rejects with a `DOMException` named "TimeoutError" when no position is found in time. */
  position(options: { timeout: number }): Promise<Position>
}
