const longest = 80

/** Of a long request the beginning, up to a whole word. */
export function inBrief(topic: string): string {
  const [line = ''] = topic.split('\n')
  const letters = [...line]
  if (letters.length <= longest) return line
  return `${letters
    .slice(0, longest)
    .join('')
    .replace(/\s+\S*$/, '')}…`
}
