const segmenter = new Intl.Segmenter()

/** Truncates a text to `count` characters as users count them: a family emoji is one. */
export function truncateGraphemes(text: string, count: number): string {
  // A grapheme has at least one UTF-16 code unit.
  if (text.length <= count) return text
  let graphemes = 0
  // Iterates lazily, because each segment contains a copy of the whole text.
  for (const { index } of segmenter.segment(text)) if (graphemes++ === count) return text.slice(0, index)
  return text
}
