/** Hues that look good on a dark background: from, to, weight. */
const weightedHueRanges = [
  [0, 15, 0.9],
  [15, 40, 1.2],
  [40, 80, 1],
  [80, 150, 0.8],
  [150, 210, 0.4],
  [210, 260, 0.6],
  [260, 330, 0.5],
  [330, 360, 0.7],
] as const

export const MutedColors = {
  /** A pseudorandom muted color, with `time` as the seed. */
  mutedColor(time = Date.now()): string {
    const [segment, position, saturation, value, shift] = [0, 1, 2, 3, 4].map((index) =>
      seededRandom(index ? (time + index) % 2 ** 31 : time),
    ) as [number, number, number, number, number]
    const [from, to] = pickHueRange(segment)
    const hue = from + position * (to - from) + (shift - 0.5) * 6
    return hsvToHex(hue, (0.25 + saturation * 0.3) ** 1.1, 0.35 + value * 0.3)
  },
}

/** Returns a pseudorandom number from 0 to 1, by one step of a linear congruential generator. */
const seededRandom = (seed: number): number =>
  ((Math.imul(seed % 2 ** 32, 1284865837) - 144211633) >>> 0) / 2 ** 32

function pickHueRange(random: number): readonly [number, number, number] {
  let remaining = random * weightedHueRanges.reduce((sum, [, , weight]) => sum + weight, 0)
  return (
    weightedHueRanges.find(([, , weight]) => {
      remaining -= weight
      return remaining <= 0
    }) ?? weightedHueRanges[0]
  )
}

function hsvToHex(hue: number, saturation: number, value: number): string {
  const channel = (offset: number) => {
    const k = (((offset + hue / 60) % 6) + 6) % 6
    const intensity = value - value * saturation * Math.max(0, Math.min(k, 4 - k, 1))
    return Math.round(intensity * 255)
      .toString(16)
      .padStart(2, '0')
  }
  return `#${channel(5)}${channel(3)}${channel(1)}`
}
