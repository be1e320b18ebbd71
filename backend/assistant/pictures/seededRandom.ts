/** Numbers from 0 to 1 in an order that looks like chance, and is the same each time for the same text. */
export function seededRandom(text: string): () => number {
  let state = 2166136261
  for (const char of text) state = Math.imul(state ^ char.codePointAt(0)!, 16777619)
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let value = Math.imul(state ^ (state >>> 15), 1 | state)
    value ^= value + Math.imul(value ^ (value >>> 7), 61 | value)
    return ((value ^ (value >>> 14)) >>> 0) / 2 ** 32
  }
}

export const pickRandom = <T>(list: readonly T[], chance: () => number): T =>
  list[Math.floor(chance() * list.length)]!

export function shuffle<T>(list: readonly T[], chance: () => number): T[] {
  const left = [...list]
  return list.map(() => left.splice(Math.floor(chance() * left.length), 1)[0]!)
}
