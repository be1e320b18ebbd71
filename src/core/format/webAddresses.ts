import { joins } from './joins'

/**
 * The name of a host holds letters of any script, and what follows it nearly everything, but no emoji, quotation marks
 * or full-width punctuation: those belong to the sentence around it.
 */
const written =
  /(?:https?:\/\/(?:[\w.~%:+-]+@)?|www\.)[\p{L}\p{N}][\p{L}\p{M}\p{N}_.-]*(?::\d+)?(?:[/?#][^\s<>"“”«»‹›`…—\p{Cf}\p{ExtPict}\p{RI}\u3001-\u3004\u3008-\u3020\u3030\uff01-\uff0f\uff1a-\uff20\uff3b-\uff40\uff5b-\uff65]*)?/giu

/**
 * As far as "https://example.com" where "에서" follows, or ".../docs" where "看看" does. Only names of hosts and files
 * go on that way, up to their next dot.
 */
const beforeWords = new RegExp(
  `^.*?(?:[a-z\\d]|/(?!${joins.source}))[,:;!?'’)\\]}]*(?=${joins.source}(?![^./?#]{0,60}\\.\\p{L}))`,
  'iu',
)

const closing: Record<string, string> = { '(': ')', '[': ']', '{': '}' }

interface WebAddress {
  start: number
  /** As it is written. */
  address: string
  href: string
}

/** What somebody has written into a text to lead into the web, from the first to the last. */
export function* webAddresses(text: string): Generator<WebAddress> {
  const search = new RegExp(written)
  for (let match = search.exec(text); match; match = search.exec(text)) {
    const { 0: run, index: start } = match
    const address = withoutSentence(beforeWords.exec(run)?.[0] ?? run)
    search.lastIndex = start + address.length
    yield { start, address, href: /^www\./i.test(address) ? `https://${address}` : address }
  }
}

/** Without the full stop or bracket that ends a sentence; a bracket that was opened within the address belongs to it. */
function withoutSentence(address: string): string {
  const open: string[] = []
  let length = 0
  for (const [place, sign] of address.split('').entries()) {
    if (sign in closing) open.push(closing[sign]!)
    const closes = sign === open.at(-1)
    if (closes) open.pop()
    if (closes || !/[.,:;!?'’)\]}،؛؟۔।]/.test(sign)) length = place + 1
  }
  return address.slice(0, length)
}
