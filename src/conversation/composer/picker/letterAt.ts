/** The letter next to which a finger touches a strip of this height. */
export function letterAt(y: number, height: number, letters: readonly string[]): string | undefined {
  const place = Math.min(Math.max(y, 0), height - 1) / (height / letters.length)
  return letters[Math.min(Math.round(place), letters.length - 1)]
}
