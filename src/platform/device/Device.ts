export interface DeviceInfo {
  /** The manufacturer's name for it, such as "Pixel 9". Empty if the browser doesn't reveal it. */
  model: string
  /** Rounded to a power of two by the browser. Undefined if the browser doesn't reveal it. */
  memoryInGiB: number | undefined
}

/** The device that the app runs on. */
export interface Device {
  info(): Promise<DeviceInfo>
}
