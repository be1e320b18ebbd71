export interface Vibration {
  /** Does nothing on devices that can't vibrate. */
  vibrate(milliseconds: number): void
}

export const vibration: Vibration = {
  vibrate(milliseconds) {
    navigator.vibrate?.(milliseconds)
  },
}
