import { readFileSync } from 'node:fs'
import { isLanguage } from '../../src/l10n/languages'

const textsByLanguage = new Map<string, Record<string, string>>()

/** A text of the app, for where the app is not there to say it; English for a language that it doesn't speak. */
export function translateAppText(code: string, key: string, ...values: (string | number)[]): string {
  const language = isLanguage(code) ? code : 'en'
  const file = new URL(`../../src/l10n/messages/${language}.json`, import.meta.url)
  const texts =
    textsByLanguage.get(language) ?? (JSON.parse(readFileSync(file, 'utf8')) as Record<string, string>)
  textsByLanguage.set(language, texts)
  return texts[key]!.replace(/\{(\d)\}/g, (_, number) => String(values[Number(number) - 1]))
}
