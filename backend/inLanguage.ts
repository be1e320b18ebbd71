import refusals from './refusals.json'

/** By the English text, then by language. */
const translations = new Map<string, Partial<Record<string, string>>>(Object.entries(refusals))

/** What the back end says to a person, in the language of their app; English where it has no translation. */
export function inLanguage(language: unknown, text: string): string {
  const known = translations.get(text) ?? {}
  return typeof language === 'string' && Object.hasOwn(known, language) ? known[language]! : text
}
