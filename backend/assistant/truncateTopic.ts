const maxLength = 80

/** Of a long request the beginning, up to a whole word. */
export function truncateTopic(topic: string): string {
  const [line = ''] = topic.split('\n')
  const letters = [...line]
  if (letters.length <= maxLength) return line
  return `${letters
    .slice(0, maxLength)
    .join('')
    .replace(/\s+\S*$/, '')}…`
}
