import type { Device } from './Device'

// Chromium has these, the types of the DOM don't.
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
