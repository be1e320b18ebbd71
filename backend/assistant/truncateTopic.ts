const maxLength = 80

/** Shortens a long request to its first line, and cuts that after a whole word. */
export function truncateTopic(topic: string): string {
  const [line = ''] = topic.split('\n')
  const characters = [...line]
  if (characters.length <= maxLength) return line
  return `${characters
    .slice(0, maxLength)
    .join('')
    .replace(/\s+\S*$/, '')}…`
}
