/** Returns a pseudorandom number generator, which always produces the same numbers from 0 to 1 for the same seed. */
export function seededRandom(seed: string): () => number {
  let state = 2166136261
  for (const char of seed) state = Math.imul(state ^ char.codePointAt(0)!, 16777619)
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let value = Math.imul(state ^ (state >>> 15), 1 | state)
    value ^= value + Math.imul(value ^ (value >>> 7), 61 | value)
    return ((value ^ (value >>> 14)) >>> 0) / 2 ** 32
  }
}

export const pickRandom = <T>(list: readonly T[], random: () => number): T =>
  list[Math.floor(random() * list.length)]!

export function shuffle<T>(list: readonly T[], random: () => number): T[] {
  const remaining = [...list]
  return list.map(() => remaining.splice(Math.floor(random() * remaining.length), 1)[0]!)
}
