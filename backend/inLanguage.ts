import texts from './translations.json'

/** By the English text, then by language. */
const translations = new Map<unknown, Map<unknown, string>>(
  Object.entries(texts).map(([english, others]) => [english, new Map(Object.entries(others))]),
)

/** What a reply says to a person, it says in the language of their app; in English where there is no translation. */
export function inLanguage(language: unknown, reply: unknown): unknown {
  if (typeof reply !== 'object' || reply === null || !('message' in reply)) return reply
  const text = translations.get(reply.message)?.get(language)
  return text ? { ...reply, message: text, ...('detail' in reply && { detail: text }) } : reply
}
