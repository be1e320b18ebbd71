import { joins } from './joins'

const inHost = '\\p{L}\\p{M}\\p{N}_-'
/** Nearly everything, but no emoji, quotation marks or full-width punctuation: those belong to the sentence around it. */
const notInPath =
  '\\s<>"“”«»‹›‘‚`…—\\p{Cf}\\p{ExtPict}\\p{RI}\\u3001-\\u3004\\u3008-\\u3020\\u3030\\uff01-\\uff0f\\uff1a-\\uff20\\uff3b-\\uff40\\uff5b-\\uff65'

const sign = "[,:;!?'’)\\]}]"
const word = joins.source

/** In "/wiki/C言語" the letters go on with the name of the page. */
const inTitle = '/wiki/[a-z]{0,2}\\d{0,4}'
/** Brackets that aren't closed within the address are the sentence's, as in "https://example.com/a(see below)". */
const openBracket = `[([{](?![^)\\]}${notInPath}]{0,500}[)\\]}])`

/**
 * So many of these letters as come before words: as far as "https://example.com" where "에서" follows, or ".../docs" where
 * "看看" does. Only names of hosts and files go on that way, up to their next dot. Each letter is looked at once: somebody
 * may have sent 200,000 without a blank.
 */
const beforeWords = (letters: string, untilDot: string) =>
  `(?:(?!${word}(?<=(?:[a-z\\d]${sign}*|/${sign}+).)(?<!${inTitle}.)(?!${untilDot}{0,60}\\.\\p{L})` +
  // Persian and Malayalam words join their letters by signs that nobody sees.
  `|(?<=${word})['’]${word}|${openBracket})(?:${letters}|(?<!\\w)\\p{Join_C}))*`

/** Right behind a host begin words, as in "https://example.com/을", unless more of a path follows. */
const wordBehindHost = `(?<=/)${word}(?![${inHost}]{0,60}(?:/|\\.\\p{L}|\\?\\w+=))`

const path = `[/?#](?:(?!${wordBehindHost})${beforeWords(`[^${notInPath}]`, `[^./?#${notInPath}]`)})?`

const written = new RegExp(
  `(?:https?://(?:[\\w.~%:+-]+@)?|(?<![a-z])www\\.)[\\p{L}\\p{N}]${beforeWords(`[.${inHost}]`, `[${inHost}]`)}` +
    `(?::\\d+)?(?:${path})?`,
  'giu',
)

const atStart = new RegExp(`^(?:${written.source})`, 'iu')

const closing: Record<string, string> = { '(': ')', '[': ']', '{': '}' }

interface WebAddress {
  /** As it is written. */
  address: string
  href: string
}

/** What somebody has written into a text to lead into the web, from the first to the last. */
export function* webAddresses(text: string): Generator<WebAddress & { start: number }> {
  const search = new RegExp(written)
  for (let match = search.exec(text); match; match = search.exec(text)) {
    const { 0: run, index: start } = match
    const found = addressIn(run)
    search.lastIndex = start + found.address.length
    yield { start, ...found }
  }
}

/** The one with which a text begins; the rest of it isn't searched. */
export function webAddressAtStart(text: string): WebAddress | undefined {
  const [run] = atStart.exec(text) ?? []
  return run ? addressIn(run) : undefined
}

function addressIn(run: string): WebAddress {
  const address = withoutSentence(run)
  return { address, href: /^www\./i.test(address) ? `https://${address}` : address }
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
