import { joins } from './joins'

const word = joins.source
const inHost = '\\p{L}\\p{M}\\p{N}_-'
/** Nearly everything, but no emoji, quotation marks or full-width punctuation: those belong to the sentence around it. */
const notInPath =
  '\\s<>"“”«»‹›‘‚`…—\\p{Cf}\\p{ExtPict}\\p{RI}\\u3001-\\u3004\\u3008-\\u3020\\u3030\\uff01-\\uff0f\\uff1a-\\uff20\\uff3b-\\uff40\\uff5b-\\uff65'

const sign = "[,:;!?'’)\\]}]"

/** What ends the name of a host: words behind "https://example.com". Names go on up to their next dot. */
const endsHost = `${word}(?<=[a-z\\d].)(?![${inHost}]{0,60}\\.\\p{L})`

/** A path ends before these, though it may hold their letters. Looking back comes behind the letter: it takes long. */
const endsPath = [
  // Words behind ".../docs", with signs between them or not.
  `${word}(?<=(?:[a-z\\d]${sign}*|/${sign}+).)`,
  // Words right behind "https://example.com/", unless another slash follows.
  `${word}(?<=(?:://|www\\.)[^/?#]+/.)(?![^/:${notInPath}]*/)`,
  // The end of a quotation, as in "‘.../wiki/서울’은".
  `(?<=${word})['’]${word}`,
  // A bracket that isn't closed before the next blank.
  `[([{](?![^)\\]}${notInPath}]{0,500}[)\\]}])`,
].join('|')

/** Persian and Malayalam words join their letters by signs that nobody sees. */
const upTo = (ends: string, letters: string) => `(?:(?!${ends})(?:${letters}|(?<!\\w)\\p{Join_C}))*`

const written = new RegExp(
  `(?:https?://(?:[\\w.~%:+-]+@)?|(?<![a-z])www\\.)[\\p{L}\\p{N}]${upTo(endsHost, `[.${inHost}]`)}` +
    `(?::\\d+)?(?:[/?#]${upTo(endsPath, `[^${notInPath}]`)})?`,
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
