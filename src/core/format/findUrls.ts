import { unspacedScriptLetter } from './unspacedScriptLetter'

const unspacedLetter = unspacedScriptLetter.source
const hostChars = '\\p{L}\\p{M}\\p{N}_-'
/** Nearly everything, but no emoji, quotation marks or full-width punctuation: those belong to the sentence around it. */
const nonPathChars =
  '\\s<>"“”«»‹›‘‚`…—\\p{Cf}\\p{ExtPict}\\p{RI}\\u3001-\\u3004\\u3008-\\u3020\\u3030\\uff01-\\uff0f\\uff1a-\\uff20\\uff3b-\\uff40\\uff5b-\\uff65'

const closingPunctuation = "[,:;!?'’)\\]}]"

/** What ends the name of a host: words behind "https://example.com". Names go on up to their next dot. */
const hostEnd = `${unspacedLetter}(?<=[a-z\\d].)(?![${hostChars}]{0,60}\\.\\p{L})`

/** A path ends before these, though it may hold their letters. Looking back comes behind the letter: it takes long. */
const pathEnd = [
  // Words behind ".../docs", with signs between them or not.
  `${unspacedLetter}(?<=(?:[a-z\\d]${closingPunctuation}*|/${closingPunctuation}+).)`,
  // Words right behind "https://example.com/", unless another slash follows.
  `${unspacedLetter}(?<=(?:://|www\\.)[^/?#]+/.)(?![^/:${nonPathChars}]*/)`,
  // The end of a quotation, as in "‘.../wiki/서울’은".
  `(?<=${unspacedLetter})['’]${unspacedLetter}`,
  // A bracket that isn't closed before the next blank.
  `[([{](?![^)\\]}${nonPathChars}]{0,500}[)\\]}])`,
].join('|')

/** Persian and Malayalam words join their letters by signs that nobody sees. */
const charsUntil = (ends: string, letters: string) => `(?:(?!${ends})(?:${letters}|(?<!\\w)\\p{Join_C}))*`

const urlPattern = new RegExp(
  `(?:https?://(?:[\\w.~%:+-]+@)?|(?<![a-z])www\\.)[\\p{L}\\p{N}]${charsUntil(hostEnd, `[.${hostChars}]`)}` +
    `(?::\\d+)?(?:[/?#]${charsUntil(pathEnd, `[^${nonPathChars}]`)})?`,
  'giu',
)

const leadingUrlPattern = new RegExp(`^(?:${urlPattern.source})`, 'iu')

const closingBrackets: Record<string, string> = { '(': ')', '[': ']', '{': '}' }

interface UrlMatch {
  /** As it is written. */
  text: string
  href: string
}

/** What somebody has written into a text to lead into the web, from the first to the last. */
export function* findUrls(text: string): Generator<UrlMatch & { start: number }> {
  const search = new RegExp(urlPattern)
  for (let match = search.exec(text); match; match = search.exec(text)) {
    const { 0: run, index: start } = match
    const found = toUrlMatch(run)
    search.lastIndex = start + found.text.length
    yield { start, ...found }
  }
}

/** The one with which a text begins; the rest of it isn't searched. */
export function findLeadingUrl(text: string): UrlMatch | undefined {
  const [run] = leadingUrlPattern.exec(text) ?? []
  return run ? toUrlMatch(run) : undefined
}

function toUrlMatch(run: string): UrlMatch {
  const text = trimSentencePunctuation(run)
  return { text, href: /^www\./i.test(text) ? `https://${text}` : text }
}

/** Without the full stop or bracket that ends a sentence; a bracket that was opened within the address belongs to it. */
function trimSentencePunctuation(address: string): string {
  const open: string[] = []
  let length = 0
  for (const [place, sign] of address.split('').entries()) {
    if (sign in closingBrackets) open.push(closingBrackets[sign]!)
    const closes = sign === open.at(-1)
    if (closes) open.pop()
    if (closes || !/[.,:;!?'’)\]}،؛؟۔।]/.test(sign)) length = place + 1
  }
  return address.slice(0, length)
}
