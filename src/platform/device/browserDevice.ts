import type { Device } from './Device'

// Supported by Chromium, but missing in the DOM types.
interface Hints {
  deviceMemory?: number
  userAgentData?: { getHighEntropyValues(hints: string[]): Promise<{ model?: string }> }
}

export const browserDevice: Device = {
  async info() {
    const { deviceMemory, userAgentData } = navigator as Hints
    const hints = await userAgentData?.getHighEntropyValues(['model'])
    return { model: hints?.model ?? '', memoryInGiB: deviceMemory }
  },
}
