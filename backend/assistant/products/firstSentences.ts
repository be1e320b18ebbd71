/** Not every language ends a sentence with a full stop, or puts a space after it. */
export const firstSentences = (text: string, count = 1): string =>
  [...new Intl.Segmenter(undefined, { granularity: 'sentence' }).segment(text.replaceAll('\n\n', ' '))]
    .slice(0, count)
    .map(({ segment }) => segment)
    .join('')
    .replaceAll('**', '')
    .trim()
