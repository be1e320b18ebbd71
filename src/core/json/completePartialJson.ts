/**
 * Closes JSON that is still streaming: `{"a": ["b", "c` → `{"a": ["b", "c"]}`. Leaves out a key whose value is missing.
 */
export function completePartialJson(partialJson: string): string {
  // Remove half an escape sequence.
  const text = partialJson.replace(/(^|[^\\])((?:\\\\)*)\\(?:u[\da-f]{0,3})?$/i, '$1$2')
  const closingBrackets: string[] = []
  let completed = ''
  let isKey = false
  for (const { 0: token, index } of text.matchAll(/"(?:[^"\\]|\\.)*("|$)|[{}[\],:]|[^\s"{}[\],:]+/gs)) {
    const end = index + token.length
    if (token === '{') closingBrackets.unshift('}')
    if (token === '[') closingBrackets.unshift(']')
    if (token === '}' || token === ']') closingBrackets.shift()
    if (/^[{[,:]$/.test(token)) isKey = token !== ':' && closingBrackets[0] === '}'
    const isString = token.startsWith('"')
    const isPartialLiteral = end === text.length && /^[\w.+-]/.test(token)
    const isSeparator = token === ':' || token === ','
    const isKeyWithoutValue = isKey && isString
    if (isSeparator || isPartialLiteral || isKeyWithoutValue) continue
    const isUnfinished = isString && !/^"(?:[^"\\]|\\.)*"$/s.test(token)
    completed = text.slice(0, end) + (isUnfinished ? '"' : '') + closingBrackets.join('')
  }
  return completed
}
