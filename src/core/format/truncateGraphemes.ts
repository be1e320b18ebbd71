const segmenter = new Intl.Segmenter()

/** The first of a text's letters, as people count them: a family of four is one. */
export function truncateGraphemes(text: string, count: number): string {
  // No letter has less than one unit.
  if (text.length <= count) return text
  let letters = 0
  // Not all of them: each brings a copy of the whole text.
  for (const { index } of segmenter.segment(text)) if (letters++ === count) return text.slice(0, index)
  return text
}
