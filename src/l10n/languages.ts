/** The supported languages, in the order of the language settings, each with its own name. */
export const languages = {
  en: 'English',
  es: 'Español',
  fil: 'Filipino',
  fr: 'Français',
  id: 'Bahasa Indonesia',
  ja: '日本語',
  ko: '한국어',
  ms: 'Bahasa Melayu',
  pt: 'Português',
  th: 'ภาษาไทย',
  vi: 'Tiếng Việt',
  zh: '简体中文',
} as const

export type Language = keyof typeof languages

export const isLanguage = (code: string): code is Language => Object.hasOwn(languages, code)

/**
 * The first supported language among the user's preferred locales. Unless that's the first locale, one without a region
 * right after it takes precedence, because phones use it for "this language, in any region".
 */
export function preferredLanguage(locales: readonly string[]): Language {
  let candidate: Language | undefined
  for (const [index, locale] of locales.entries()) {
    const language = languageFromLocale(locale)
    const isFirstChoice = index === 0
    const hasRegion = locale.includes('-')
    if (language && (isFirstChoice || !hasRegion)) return language
    if (candidate) return candidate
    candidate = language
  }
  return candidate ?? 'en'
}

/** Maps old codes to current ones, such as "in" for Indonesian. Doesn't treat Tagalog as Filipino. */
function languageFromLocale(locale: string): Language | undefined {
  if (/^tl\b/i.test(locale)) return undefined
  try {
    const { language } = new Intl.Locale(locale)
    return isLanguage(language) ? language : undefined
  } catch {
    return undefined
  }
}
