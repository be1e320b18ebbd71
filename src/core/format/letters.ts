const segmenter = new Intl.Segmenter()

/** The first of a text's letters, as people count them: a family of four is one. */
export function firstLetters(text: string, count: number): string {
  // No letter has less than one unit.
  if (text.length <= count) return text
  const letters = [...segmenter.segment(text)]
  return letters.length <= count
    ? text
    : letters
        .slice(0, count)
        .map(({ segment }) => segment)
        .join('')
}
