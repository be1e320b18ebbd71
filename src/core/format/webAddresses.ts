import { joins } from './joins'

/** Letters of any script, but no full-width punctuation or brackets: those belong to the sentence around it. */
const written =
  /(?:https?:\/\/|www\.)(?=[\p{L}\p{N}])[^\s<>"“”…\u3001-\u3004\u3008-\u3020\u3030\uff01-\uff0f\uff1a-\uff20\uff3b-\uff40\uff5b-\uff65]+/giu

/** "https://example.com" where "에서" or "看看" follows; no name of a host ends in two scripts. */
const hostBeforeWords = new RegExp(
  `^(?:https?://)?(?:[^\\s./?#:]+\\.)+[a-z]{2,}(?=${joins.source})(?![^./?#]*\\.\\p{L})`,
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
  for (const { 0: run, index: start } of text.matchAll(written)) {
    const address = withoutSentence(hostBeforeWords.exec(run)?.[0] ?? run)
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
    if (closes || !/[.,:;!?'’)\]}]/.test(sign)) length = place + 1
  }
  return address.slice(0, length)
}
