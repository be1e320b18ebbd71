/*
 * Looks up a regional locale tag on each call, so a changed `S.language` counts from the next
 * call.
 */
import type { Language } from '../../l10n/languages'
import { S } from '../../l10n/S'

/**
 * `Record<Language, string>` makes a language without an entry a type error.
 */
const speechLocales: Record<Language, string> = {
  en: 'en-US',
  es: 'es-ES',
  fil: 'fil-PH',
  fr: 'fr-FR',
  id: 'id-ID',
  ja: 'ja-JP',
  ko: 'ko-KR',
  ms: 'ms-MY',
  pt: 'pt-BR',
  th: 'th-TH',
  vi: 'vi-VN',
  zh: 'zh-CN',
}

/** The speech recognition locale for the UI language. */
export const speechLocale = (): string => speechLocales[S.language]
