import { readFileSync } from 'node:fs'
import type { Subject } from '../products/subjects'
import type en from './en.json'

/** The app's own languages, and German. */
export const languages = [
  'en',
  'es',
  'pt',
  'fr',
  'de',
  'id',
  'ms',
  'fil',
  'vi',
  'th',
  'ja',
  'ko',
  'zh',
] as const
export type Language = (typeof languages)[number]

export type PhraseKey = keyof (typeof en)['words']
export type WordListName = keyof (typeof en)['wordLists']

/** The assistant's texts in a language. English has many more answers, see `CannedAnswers`. */
interface Translations {
  /** With placeholders such as `{topic}`. */
  words: Record<PhraseKey, string>
  /** Lists are used in turn. `{name}` stands for the asker's name. */
  answers: (typeof en)['answers']
  subject: Omit<Subject, 'about' | 'scenes'>
  /** Phrases that the assistant understands, separated by commas. */
  wordLists: Record<WordListName, string>
}

const translationsByLanguage = new Map(
  languages.map((language) => {
    const text = readFileSync(new URL(`./${language}.json`, import.meta.url), 'utf8')
    return [language, JSON.parse(text) as Translations]
  }),
)

export const translationsFor = (language: Language): Translations => translationsByLanguage.get(language)!

export function translate(
  language: Language,
  phrase: PhraseKey,
  values: Record<string, string> = {},
): string {
  return translationsFor(language).words[phrase].replace(
    /\{(\w+)\}/g,
    (placeholder, name) => values[name] ?? placeholder,
  )
}

export const parseLanguageCode = (code: unknown): Language =>
  languages.find((language) => language === String(code).split('-')[0]) ?? 'en'
