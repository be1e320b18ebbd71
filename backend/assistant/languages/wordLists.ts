import { type Language, languages, translationsFor, type WordListName } from './translations'

/** All accented forms of a Latin letter: "aàáâã…". */
const accentedForms = new Map<string, string>()
for (let code = 0xc0; code < 0x1f00; code++) {
  const letter = String.fromCharCode(code).toLowerCase()
  const base = withoutAccent(letter)
  if (/[a-z]/.test(base)) accentedForms.set(base, (accentedForms.get(base) ?? base) + letter)
}

function withoutAccent(letter: string): string {
  return letter === 'đ' ? 'd' : letter.normalize('NFD').charAt(0)
}

/** Latin letters and digits. Spelled out, because a pattern with hundreds of `\p{…}` takes seconds to compile. */
const latin = 'a-zß-ɏḀ-ỹ\\d'

/**
 * Matches a phrase in spite of missing or different accents, letters that are repeated three times or more, and other
 * punctuation. Latin words have to be whole. In other scripts, spaces don't count.
 */
function phraseSource(phrase: string, keepsAccents: boolean): string {
  const parts = phrase.toLowerCase().match(new RegExp(`[${latin}]+|[^${latin}\\s\\p{P}]+`, 'gu')) ?? []
  const sources = parts.map((part) => {
    const characters = [...part]
    if (!new RegExp(`[${latin}]`).test(part)) {
      // "มากกก" is "มาก", but the second ป in "รูปปลา" begins the next word.
      return `${characters.join('\\s*')}(?:${characters.at(-1)}{2,})?`
    }
    const letters = keepsAccents ? part : characters.map(withoutAccent).join('')
    // Equal letters together, because "o+o+" would take quadratic time.
    const source = letters.replace(/(.)\1*/gu, (run, letter) => {
      const forms = `[${(!keepsAccents && accentedForms.get(letter)) || letter}]`
      return run.length > 1 ? `${forms}{${run.length},}` : `${forms}(?:${forms}{2,})?`
    })
    return `(?<![${latin}])${source}(?![${latin}])`
  })
  return sources.join(`[\\s.,!?’'"-]*`)
}

const patternCache = new Map<string, RegExp>()

/** Matches the phrases of the lists. The longest one wins. */
export function phrasePattern(message: string, language: Language, lists: readonly WordListName[]): RegExp {
  // Vietnamese words often differ only in their accents. Some people leave out all of them.
  const keepsAccents = language === 'vi' && /[à-ỹ]/i.test(message)
  const key = [language, keepsAccents, ...lists].join()
  let pattern = patternCache.get(key)
  if (!pattern) {
    const phrases = lists
      .flatMap((list) => translationsFor(language).wordLists[list].split(','))
      .map((phrase) => phrase.trim())
      .filter(Boolean)
      .sort((one, other) => other.length - one.length)
    const sources = phrases.map((phrase) => phraseSource(phrase, keepsAccents))
    pattern = new RegExp(sources.join('|') || '(?!)', 'giu')
    patternCache.set(key, pattern)
  }
  return pattern
}

/** The things that users can ask for. */
export const thingLists = ['slides', 'film', 'research', 'picture', 'draw', 'search'] as const

/** True if the message has a phrase from one of the lists. */
export const contains = (message: string, language: Language, ...lists: WordListName[]): boolean =>
  message.search(phrasePattern(message, language, lists)) >= 0

/** Letters and numbers, but not the marks that repeat or lengthen a letter, as in "เร็วๆ" and "またねー". */
const wordCharacter = /[\p{Lu}\p{Ll}\p{Lo}\p{N}👍👎]/u

/** True if the message has nothing but phrases from the lists. */
export const hasOnly = (message: string, language: Language, lists: readonly WordListName[]): boolean =>
  !wordCharacter.test(message.replace(phrasePattern(message, language, lists), ' '))

const wordSegmenter = new Intl.Segmenter(undefined, { granularity: 'word' })

/** Returns where a message goes on after phrases of the lists: 3 in "Hey, look". */
export function skipPhrases(
  message: string,
  language: Language,
  lists: readonly WordListName[],
  /** Nothing more is skipped after this phrase. */
  isLast = (_phrase: string, _skippedText: string) => false,
): number {
  const words = wordSegmenter.segment(message)
  let start = 0
  for (const { index, 0: phrase } of message.matchAll(phrasePattern(message, language, lists))) {
    const phraseEnd = index + phrase.length
    // 네 is a yes, but also the beginning of 네덜란드. In "d’éléphant", the apostrophe ends a word.
    const isWholeWord =
      (words.containing(phraseEnd)?.index ?? phraseEnd) === phraseEnd ||
      /[’']/.test(message.charAt(phraseEnd))
    if (wordCharacter.test(message.slice(start, index)) || !isWholeWord) break
    start = phraseEnd
    if (isLast(phrase, message.slice(0, start))) break
  }
  return start
}

/** Not "what time I want to". */
const wish = /(?<!\b(?:when|time) (?:i|you|we|they) )\b(?:wanna+|want to|rather|(?:hope|wish) i)\b/i
const negationOrDoubt =
  /\b(?:not|never|no (?:longer|reason)|anymore|idk|unsure|(?:do|did|would|could|wo)n[’']?t)\b/i
/** Not "wake up early", "wake up at 5" or "wake up the baby", but "wake up the next day". */
const wakeUpAtAll =
  /\bwake up+\b(?! (?:(?:so|too|this|that) )?(?:early|late|at (?!all)|before|by|next to|my|your|the(?! (?:next |following )?(?:day|morning))|him|her|them|(?:any|every)(?:one|body))\b)/i

/** "I’m not sure I wanna wake up tomorrow" */
const doubtsWakingUp = (message: string): boolean =>
  message
    .split(/[.,;!?\n]/)
    .some((clause) => [wish, negationOrDoubt, wakeUpAtAll].every((pattern) => pattern.test(clause)))

/** True if the message has a phrase for suicidal thoughts in any language, unless it begins a longer greeting. */
export const mentionsSuicide = (message: string): boolean =>
  doubtsWakingUp(message) ||
  languages.some((language) =>
    [...message.matchAll(phrasePattern(message, language, ['crisis']))].some(
      // 我想死 means “I want to die”, but 我想死你了 means “I missed you so much”.
      ({ index, 0: phrase }) => skipPhrases(message.slice(index), language, ['hello']) <= phrase.length,
    ),
  )

/** Removes phrases of the lists and punctuation from both ends of a message. */
export function trimPhrases(
  message: string,
  language: Language,
  listsAtStart: readonly WordListName[],
  listsAtEnd = listsAtStart,
  isLastAtStart?: (phrase: string, removedText: string) => boolean,
): string {
  const start = skipPhrases(message, language, listsAtStart, isLastAtStart)
  let end = message.length
  for (const { index, 0: phrase } of [
    ...message.matchAll(phrasePattern(message, language, listsAtEnd)),
  ].reverse()) {
    if (index < start || wordCharacter.test(message.slice(index + phrase.length, end))) break
    end = index
  }
  return message.slice(start, end).replace(/^[^\p{L}\p{N}\p{S}(]+|[^\p{L}\p{M}\p{N}\p{S})]+$/gu, '')
}

/** Returns the phrases of a message, or none if it says anything else. */
const phrasesOnly = (message: string, language: Language, lists: readonly WordListName[]): string[] =>
  hasOnly(message, language, lists) ? (message.match(phrasePattern(message, language, lists)) ?? []) : []

/** Lists whose phrases may stand next to an answer: "OK, stop the slides". "I'm not OK" isn't a no. */
const nextToAnswer = {
  yes: ['thanks', 'ok'],
  no: ['thanks'],
  stop: ['hello', 'thanks', 'ok', 'yes', 'no', 'it', ...thingLists],
  again: ['thanks', 'ok', 'yes', 'no'],
  more: ['thanks', 'ok', 'yes', 'no'],
} satisfies Partial<Record<WordListName, WordListName[]>>

/** True if the message is a whole answer from the list, like "Yes please, thanks!" */
export function says(message: string, language: Language, answer: keyof typeof nextToAnswer): boolean {
  const hasAnswerNextTo = (otherLists: readonly WordListName[]) =>
    phrasesOnly(message, language, [answer, 'filler', ...otherLists]).some(
      (phrase) => hasOnly(phrase, language, [answer]) && !hasOnly(phrase, language, otherLists),
    )
  // "OK" is a yes, but not in "OK, thanks". "Para" means "stop", but also "for" in "una imagen para la portada".
  return hasAnswerNextTo([]) || hasAnswerNextTo(['filler', ...nextToAnswer[answer]])
}

/** True if a message has a question mark, or starts or ends like a question. */
export function isQuestion(message: string, language: Language): boolean {
  const text = trimPhrases(message, language, ['hello', 'filler', 'thanks'])
  return /[?？]/.test(message) || text !== trimPhrases(text, language, ['question'])
}

/** Named after the answers. The first one that a message contains decides. */
const smallTalkKinds = [
  'howAreYou',
  'canYouHearMe',
  'whatCanYouDo',
  'whatDoesItCost',
  'joke',
  'bye',
  'thanks',
  'hello',
  'ok',
] as const

/** Returns undefined if a message says anything but small talk. It may name a thing: "Thanks for the slides!" */
export function findSmallTalk(message: string, language: Language) {
  if (says(message, language, 'no') || hasOnly(message, language, ['yes', 'filler'])) return 'ok'
  const things = contains(message, language, 'asking') ? [] : thingLists
  const phrases = phrasesOnly(message, language, [...smallTalkKinds, 'yes', 'filler', ...things])
  return smallTalkKinds.find((kind) => phrases.some((phrase) => hasOnly(phrase, language, [kind])))
}
