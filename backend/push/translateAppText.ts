/*
 * Reads a language's JSON file on first use, keeps the parsed texts for the life of the process,
 * and fills their numbered slots with values.
 */
import { readFileSync } from 'node:fs'
import { isLanguage } from '../../src/l10n/languages'

const textsByLanguage = new Map<string, Record<string, string>>()

/** Translates one of the app's own texts, for notifications. Falls back to English. */
export function translateAppText(language: string, key: string, ...values: (string | number)[]): string {
  const supportedLanguage = isLanguage(language) ? language : 'en'
  const file = new URL(`../../src/l10n/messages/${supportedLanguage}.json`, import.meta.url)
  const texts =
    textsByLanguage.get(supportedLanguage) ??
    (JSON.parse(readFileSync(file, 'utf8')) as Record<string, string>)
  textsByLanguage.set(supportedLanguage, texts)
  // Slots count from 1: with the values `Ana` and 3, `{2} from {1}` becomes `3 from Ana`.
  return texts[key]!.replace(/\{(\d)\}/g, (_, number) => String(values[Number(number) - 1]))
}
