/**
 * Returns the letter at a vertical position within an index of this height. Rounds to the nearest letter, so the first
 * one's area is half a letter high, and the last one's one and a half.
 */
export function letterAt(y: number, height: number, letters: readonly string[]): string | undefined {
  const position = Math.min(Math.max(y, 0), height - 1) / (height / letters.length)
  return letters[Math.min(Math.round(position), letters.length - 1)]
}
