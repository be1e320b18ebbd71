/**
 * The time by the back end's clock, to be compared with the times that it writes: phones are minutes off, and people set
 * them as they like.
 */
export const serverClock = {
  /** What it is ahead of this device's, in milliseconds; 0 until the messaging service has told the time. */
  offsetMs: 0,
  now: (): number => Date.now() + serverClock.offsetMs,
}
