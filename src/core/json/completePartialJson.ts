/**
 * JSON of which only the beginning has arrived, closed where that is possible: `{"a": ["b", "c` reads as
 * `{"a": ["b", "c"]}`, and a key whose value is missing is left out.
 */
export function completePartialJson(beginning: string): string {
  // Half an escaped character.
  const text = beginning.replace(/(^|[^\\])((?:\\\\)*)\\(?:u[\da-f]{0,3})?$/i, '$1$2')
  const open: string[] = []
  let completed = ''
  let isKey = false
  for (const { 0: token, index } of text.matchAll(/"(?:[^"\\]|\\.)*("|$)|[{}[\],:]|[^\s"{}[\],:]+/gs)) {
    const end = index + token.length
    if (token === '{') open.unshift('}')
    if (token === '[') open.unshift(']')
    if (token === '}' || token === ']') open.shift()
    if (/^[{[,:]$/.test(token)) isKey = token !== ':' && open[0] === '}'
    const isString = token.startsWith('"')
    const isCut = end === text.length && /^[\w.+-]/.test(token)
    if (token === ':' || token === ',' || isCut || (isKey && isString)) continue
    const isUnfinished = isString && !/^"(?:[^"\\]|\\.)*"$/s.test(token)
    completed = text.slice(0, end) + (isUnfinished ? '"' : '') + open.join('')
  }
  return completed
}
