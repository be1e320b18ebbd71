import { unspacedScriptLetter } from './unspacedScriptLetter'

const unspacedLetter = unspacedScriptLetter.source
const hostChars = '\\p{L}\\p{M}\\p{N}_-'
/**
 * A path can contain nearly everything except these. Emoji, quotation marks and full-width punctuation belong to the
 * sentence around the URL.
 */
const nonPathChars =
  '\\s<>"“”«»‹›‘‚`…—\\p{Cf}\\p{ExtPict}\\p{RI}\\u3001-\\u3004\\u3008-\\u3020\\u3030\\uff01-\\uff0f\\uff1a-\\uff20\\uff3b-\\uff40\\uff5b-\\uff65'

const closingPunctuation = "[,:;!?'’)\\]}]"

/**
 * A host name ends before words in a script without spaces, as in "https://example.com看". If a dot follows them,
 * they're part of the name.
 */
const hostEnd = `${unspacedLetter}(?<=[a-z\\d].)(?![${hostChars}]{0,60}\\.\\p{L})`

/**
 * A path ends before these, although they match its allowed characters. The lookbehinds come after the letter because
 * they're slow.
 */
const pathEnd = [
  // Words after ".../docs", even with punctuation in between.
  `${unspacedLetter}(?<=(?:[a-z\\d]${closingPunctuation}*|/${closingPunctuation}+).)`,
  // Words right after "https://example.com/", unless another slash follows.
  `${unspacedLetter}(?<=(?:://|www\\.)[^/?#]+/.)(?![^/:${nonPathChars}]*/)`,
  // A closing quotation mark, as in "‘.../wiki/서울’은".
  `(?<=${unspacedLetter})['’]${unspacedLetter}`,
  // An opening bracket that isn't closed before the next space.
  `[([{](?![^)\\]}${nonPathChars}]{0,500}[)\\]}])`,
].join('|')

/** Also matches the invisible joiners within Persian and Malayalam words. */
const charsUntil = (ends: string, letters: string) => `(?:(?!${ends})(?:${letters}|(?<!\\w)\\p{Join_C}))*`

const urlPattern = new RegExp(
  `(?:https?://(?:[\\w.~%:+-]+@)?|(?<![a-z])www\\.)[\\p{L}\\p{N}]${charsUntil(hostEnd, `[.${hostChars}]`)}` +
    `(?::\\d+)?(?:[/?#]${charsUntil(pathEnd, `[^${nonPathChars}]`)})?`,
  'giu',
)

const leadingUrlPattern = new RegExp(`^(?:${urlPattern.source})`, 'iu')

const closingBrackets: Record<string, string> = { '(': ')', '[': ']', '{': '}' }

interface UrlMatch {
  /** As written, so "https://" may be missing. */
  text: string
  href: string
}

/** Finds the URLs in a text, in order. */
export function* findUrls(text: string): Generator<UrlMatch & { start: number }> {
  const search = new RegExp(urlPattern)
  for (let match = search.exec(text); match; match = search.exec(text)) {
    const { 0: rawUrl, index: start } = match
    const urlMatch = toUrlMatch(rawUrl)
    search.lastIndex = start + urlMatch.text.length
    yield { start, ...urlMatch }
  }
}

/** Finds a URL at the start of the text, without searching the rest. */
export function findLeadingUrl(text: string): UrlMatch | undefined {
  const [rawUrl] = leadingUrlPattern.exec(text) ?? []
  return rawUrl ? toUrlMatch(rawUrl) : undefined
}

function toUrlMatch(rawUrl: string): UrlMatch {
  const text = trimSentencePunctuation(rawUrl)
  return { text, href: /^www\./i.test(text) ? `https://${text}` : text }
}

/** Removes punctuation that ends a sentence, but keeps a closing bracket if it was opened within the URL. */
function trimSentencePunctuation(url: string): string {
  const expectedClosings: string[] = []
  let length = 0
  for (const [index, char] of url.split('').entries()) {
    if (char in closingBrackets) expectedClosings.push(closingBrackets[char]!)
    const isExpectedClosing = char === expectedClosings.at(-1)
    if (isExpectedClosing) expectedClosings.pop()
    const isPunctuation = /[.,:;!?'’)\]}،؛؟۔।]/.test(char)
    if (isExpectedClosing || !isPunctuation) length = index + 1
  }
  return url.slice(0, length)
}
