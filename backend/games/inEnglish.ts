import { asLanguage, type Language, languageOf } from '../assistant/languages/speech'
import vocabulary from './vocabulary.json'

/** Their words stand between blanks; those of the other languages are found anywhere. */
const spaced: readonly Language[] = ['es', 'fil', 'fr', 'id', 'pt', 'vi']
const known = new Map<Language, { english: string; words: RegExp }[]>()

/**
 * What a player says, and before it what the stories know of it in English: they wait for English words only. `usual`
 * is the language of the player's app.
 */
export function inEnglish(text: string, usual: unknown): string {
  const said = text.toLowerCase()
  const [own, app] = [languageOf(text, asLanguage(usual)), asLanguage(usual)]
  // A short text may be taken for a language next to it.
  const heard = own === 'en' ? [] : [...wordsOf(own), ...(own === app ? [] : wordsOf(app))]
  const found = heard.flatMap(({ english, words }) =>
    [...said.matchAll(words)].map(({ index, 0: { length }, groups }) => {
      return { english, start: index, end: index + length, isDenial: groups?.after !== undefined }
    }),
  )
  found.sort((one, other) => one.start - other.start || other.end - one.end)
  let clause: string[] = []
  const clauses = [clause]
  let end = 0
  for (const { english, start, end: last, isDenial } of found) {
    // The longer one of two that overlap.
    if (start < end) continue
    if (/[,.;:!?…，。、；：！？]/.test(said.slice(end, start))) {
      clause = []
      clauses.push(clause)
    }
    end = last
    // Some languages deny a deed after it, and what it is done to stands before.
    clause.splice(isDenial ? -2 : clause.length, 0, english)
  }
  const told = clauses.filter(({ length }) => length > 0).map((words) => words.join(' '))
  return [...told, text.replaceAll('？', '?')].join(', ')
}

/** In the vocabulary "_" is the end of a word. */
function wordsOf(language: Language): { english: string; words: RegExp }[] {
  // Malay and Indonesian share most of these words, and one column.
  const column = language === 'ms' ? 'id' : language
  const ready = known.get(column)
  if (ready) return ready
  const start = spaced.includes(column) ? '(?<!\\p{L})' : ''
  const read = Object.entries(vocabulary).flatMap(([english, others]) => {
    const words = others[column as keyof typeof others]?.replaceAll('_', '(?![\\p{L}\\p{M}])')
    return words ? { english, words: new RegExp(`${start}(?:${words})`, 'gu') } : []
  })
  known.set(column, read)
  return read
}
