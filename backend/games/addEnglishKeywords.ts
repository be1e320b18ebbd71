import { detectLanguage } from '../assistant/languages/detectLanguage'
import { type Language, parseLanguageCode } from '../assistant/languages/translations'
import vocabulary from './vocabulary.json'

/** In these languages, words only match at the start of a word. In all others, they match anywhere. */
const spacedLanguages: readonly Language[] = ['es', 'fil', 'fr', 'id', 'pt', 'vi']
const vocabularyCache = new Map<Language, { english: string; words: RegExp }[]>()

/** Puts the English keywords for a player's message in front of it, because stories only react to English words. */
export function addEnglishKeywords(text: string, appLanguageCode: unknown): string {
  const lowerCaseText = text.toLowerCase()
  const [detectedLanguage, appLanguage] = [
    detectLanguage(text, parseLanguageCode(appLanguageCode)),
    parseLanguageCode(appLanguageCode),
  ]
  // Short texts can be mistaken for a similar language, so search for words of the app's language as well.
  const entries =
    detectedLanguage === 'en'
      ? []
      : [
          ...vocabularyFor(detectedLanguage),
          ...(detectedLanguage === appLanguage ? [] : vocabularyFor(appLanguage)),
        ]
  const matches = entries.flatMap(({ english, words }) =>
    [...lowerCaseText.matchAll(words)].map(({ index, 0: word }) => ({ english, index, word })),
  )
  matches.sort((one, other) => one.index - other.index || other.word.length - one.word.length)
  let keywords = ''
  let end = 0
  for (const { english, index, word } of matches) {
    // Skip matches that overlap with the previous one, which is longer or starts earlier.
    if (index < end) continue
    const isNextClause = keywords && /[,.;:!?…，。、；：！？]/.test(lowerCaseText.slice(end, index))
    keywords += `${isNextClause ? ', ' : ' '}${english}`
    end = index + word.length
  }
  return [keywords.trim(), text.replaceAll('？', '?')].filter(Boolean).join(', ')
}

/** Returns the patterns for all keywords in a language. In the vocabulary, "_" marks the end of a word. */
function vocabularyFor(language: Language): { english: string; words: RegExp }[] {
  // Malay and Indonesian share most of these words, so they use the same column.
  const column = language === 'ms' ? 'id' : language
  const cached = vocabularyCache.get(column)
  if (cached) return cached
  const wordStart = spacedLanguages.includes(column) ? '(?<!\\p{L})' : ''
  const entries = Object.entries(vocabulary).flatMap(([english, others]) => {
    const words = others[column as keyof typeof others]?.replaceAll('_', '(?![\\p{L}\\p{M}])')
    return words ? { english, words: new RegExp(`${wordStart}(?:${words})`, 'gu') } : []
  })
  vocabularyCache.set(column, entries)
  return entries
}
