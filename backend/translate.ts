import type { IncomingHttpHeaders } from 'node:http'
import texts from './translations.json'

/** By the English text, then by language. */
const translations = new Map<unknown, Map<unknown, string>>(
  Object.entries(texts).map(([english, others]) => [english, new Map(Object.entries(others))]),
)

/** The language of the person's app; of their browser, where no app asks. */
export function requestLanguage(headers: IncomingHttpHeaders): string {
  const wanted = headers['x-user-language'] || headers['accept-language'] || 'en'
  return /^[a-z]{2,3}\b/.exec(String(wanted))?.[0] ?? 'en'
}

/** This English text in a language, as far as it has been translated, with values in place of {1} and {2}. */
export function translate(language: unknown, english: string, ...values: string[]): string {
  const text = translations.get(english)?.get(language) ?? english
  return text.replace(/\{(\d)\}/g, (_, number) => values[Number(number) - 1] ?? '')
}

/** The same for a page that is written in English: for each text between its tags. */
export function translatePage(language: string, page: string): string {
  return page
    .replace(/>([^<>{]+)</g, (_, text) => `>${translate(language, text)}<`)
    .replace('lang="en"', `lang="${language}"`)
}

/** What a reply says to a person, it says in the language of their app; in English where there is no translation. */
export function translateReply(language: unknown, reply: unknown): unknown {
  if (typeof reply !== 'object' || reply === null || !('message' in reply)) return reply
  const text = translations.get(reply.message)?.get(language)
  return text ? { ...reply, message: text, ...('detail' in reply && { detail: text }) } : reply
}
