export interface Vibration {
  /** Nothing happens on a device that can't. */
  vibrate(milliseconds: number): void
}

export const vibration: Vibration = {
  vibrate(milliseconds) {
    navigator.vibrate?.(milliseconds)
  },
}
