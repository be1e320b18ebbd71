import type { IncomingHttpHeaders } from 'node:http'
import texts from './translations.json'

/** By English text, then by language. */
const translations = new Map<unknown, Map<unknown, string>>(
  Object.entries(texts).map(([english, others]) => [english, new Map(Object.entries(others))]),
)

/** The app's language, or the browser's if the request doesn't come from the app. */
export function languageFromHeaders(headers: IncomingHttpHeaders): string {
  const acceptedLanguages = headers['x-user-language'] || headers['accept-language'] || 'en'
  return /^[a-z]{2,3}\b/.exec(String(acceptedLanguages))?.[0] ?? 'en'
}

/** Falls back to the English text. `values` replace the placeholders {1} and {2}. */
export function translate(language: unknown, english: string, ...values: string[]): string {
  const text = translations.get(english)?.get(language) ?? english
  return text.replace(/\{(\d)\}/g, (_, number) => values[Number(number) - 1] ?? '')
}

/** Translates every text between the tags of an English HTML page. */
export function translatePage(language: string, page: string): string {
  return page
    .replace(/>([^<>{]+)</g, (_, text) => `>${translate(language, text)}<`)
    .replace('lang="en"', `lang="${language}"`)
}

/** Translates the `message` of a response, and the `detail` that repeats it, if there is a translation. */
export function translateResponseMessage(language: unknown, reply: unknown): unknown {
  if (typeof reply !== 'object' || reply === null || !('message' in reply)) return reply
  const text = translations.get(reply.message)?.get(language)
  return text ? { ...reply, message: text, ...('detail' in reply && { detail: text }) } : reply
}
