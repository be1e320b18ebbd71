import { type Language, languages, translationsFor } from './translations'

/** Characters that identify a language. Kana come before Han, because Japanese uses both. */
const uniqueScripts: [RegExp, Language][] = [
  [/[\u3040-\u30ff]/, 'ja'],
  [/[\u3131-\u318e\uac00-\ud7af]/, 'ko'],
  [/[\u0e00-\u0e7f]/, 'th'],
  [/\p{Script=Han}/u, 'zh'],
  [/[ăđơưạảấầẩẫậắằẳẵặẹẻẽếềểễệỉịọỏốồổỗộớờởỡợụủứừửữựỳỵỷỹ]/i, 'vi'],
]

/** Without accents, which many people leave out. */
const latinWords = (text: string) =>
  text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .match(/\p{sc=Latin}+/gu) ?? []

/** All words in the lists of each language. */
const vocabularies = languages.map(
  (language) =>
    [language, new Set(Object.values(translationsFor(language).wordLists).flatMap(latinWords))] as const,
)

const linkPattern = /(?:https?:\/\/|www\.)\S+|(?<![\w.@-])[\w.@-]+\.(?:com|org|net|[a-z]{2})(?!\w)\S*/gi

/**
 * Detects the language of a message. `fallback` is the language of the user's app, for messages that are too short to
 * tell.
 */
export function detectLanguage(message: string, fallback: Language = 'en'): Language {
  // The words in URLs don't tell anything about the message.
  const text = message.replace(linkPattern, '')
  const script = uniqueScripts.find(([letters]) => letters.test(text))
  if (script) {
    // A few words of Japanese may contain no kana.
    const mayBeJapanese = script[1] === 'zh' && fallback === 'ja' && text.length < 9
    return mayBeJapanese ? 'ja' : script[1]
  }
  // The assistant's name is on the lists, but tells nothing about the language.
  const words = latinWords(text).filter((word) => word !== 'zorvi')
  // Single letters may be the answers to a quiz.
  if (words.every((word) => word.length === 1)) return fallback
  const counts = vocabularies.map(([language, vocabulary]) => {
    const count = words.filter((word) => vocabulary.has(word)).length
    // Another language needs two more words than the fallback.
    return [language, count + (language === fallback && count ? 1.5 : 0)] as const
  })
  const [language, count] = counts.reduce((best, next) => (next[1] > best[1] ? next : best))
  return count ? language : fallback
}
