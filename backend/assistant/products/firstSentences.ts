/**
 * Returns the first sentences, without bold marks. Uses `Intl.Segmenter`, because not every language ends sentences
 * with a period and a space.
 */
export const firstSentences = (text: string, count = 1): string =>
  [...new Intl.Segmenter(undefined, { granularity: 'sentence' }).segment(text.replaceAll('\n\n', ' '))]
    .slice(0, count)
    .map(({ segment }) => segment)
    .join('')
    .replaceAll('**', '')
    .trim()
