export interface DeviceInfo {
  /** As the maker names it, such as "Pixel 9"; empty when the browser keeps it to itself. */
  model: string
  /** Rounded by the browser to a power of two; undefined when it doesn't tell. */
  memoryInGiB: number | undefined
}

/** The phone that the app runs on. */
export interface Device {
  info(): Promise<DeviceInfo>
}
