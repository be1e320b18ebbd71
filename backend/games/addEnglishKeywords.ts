import { detectLanguage, type Language, parseLanguageCode } from '../assistant/languages/translations'
import vocabulary from './vocabulary.json'

/** Their words stand between blanks; those of the other languages are found anywhere. */
const spacedLanguages: readonly Language[] = ['es', 'fil', 'fr', 'id', 'pt', 'vi']
const vocabularyCache = new Map<Language, { english: string; words: RegExp }[]>()

/**
 * What a player says, and before it what the stories know of it in English: they wait for English words only. `usual`
 * is the language of the player's app.
 */
export function addEnglishKeywords(text: string, usual: unknown): string {
  const said = text.toLowerCase()
  const [own, app] = [detectLanguage(text, parseLanguageCode(usual)), parseLanguageCode(usual)]
  // A short text may be taken for a language next to it.
  const heard = own === 'en' ? [] : [...vocabularyFor(own), ...(own === app ? [] : vocabularyFor(app))]
  const found = heard.flatMap(({ english, words }) =>
    [...said.matchAll(words)].map(({ index, 0: word }) => ({ english, index, word })),
  )
  found.sort((one, other) => one.index - other.index || other.word.length - one.word.length)
  let told = ''
  let end = 0
  for (const { english, index, word } of found) {
    // The longer one of two that overlap.
    if (index < end) continue
    const isNextClause = told && /[,.;:!?…，。、；：！？]/.test(said.slice(end, index))
    told += `${isNextClause ? ', ' : ' '}${english}`
    end = index + word.length
  }
  return [told.trim(), text.replaceAll('？', '?')].filter(Boolean).join(', ')
}

/** In the vocabulary "_" is the end of a word. */
function vocabularyFor(language: Language): { english: string; words: RegExp }[] {
  // Malay and Indonesian share most of these words, and one column.
  const column = language === 'ms' ? 'id' : language
  const ready = vocabularyCache.get(column)
  if (ready) return ready
  const start = spacedLanguages.includes(column) ? '(?<!\\p{L})' : ''
  const read = Object.entries(vocabulary).flatMap(([english, others]) => {
    const words = others[column as keyof typeof others]?.replaceAll('_', '(?![\\p{L}\\p{M}])')
    return words ? { english, words: new RegExp(`${start}(?:${words})`, 'gu') } : []
  })
  vocabularyCache.set(column, read)
  return read
}
