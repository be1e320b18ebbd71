/** The back end's clock, for comparing with its timestamps. Phone clocks can be minutes off. */
export const serverClock = {
  /** How far the back end's clock is ahead of this device's. 0 until the messaging service has sent its time. */
  offsetMs: 0,
  now: (): number => Date.now() + serverClock.offsetMs,
}
