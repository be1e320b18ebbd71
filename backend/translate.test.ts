/*
 * Checks the translations against the pages and code that use them, in both directions: no English
 * text may remain on a translated page, and no translation may outlive its text. It also tests how
 * a language is chosen from the headers.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { languages } from '../src/l10n/languages'
import { languageFromHeaders, translate, translatePage } from './translate'
import translations from './translations.json'

test.each(['store/sheet/sheet.html', 'accounts/google/chooser.html'])(
  '%s is translated into every language',
  (name) => {
    const page = readFileSync(new URL(name, import.meta.url), 'utf8')
    const textsOf = (html: string) =>
      [...html.matchAll(/>\s*([^<>{]*[a-z][^<>{]*)</g)].map(([, text]) => text)
    const english = textsOf(page).filter((text) => text !== 'Store')
    // Without this, a pattern that finds no texts would let the comparisons below pass on an empty
    // list.
    expect(english.length).toBeGreaterThan(5)
    for (const language of Object.keys(languages).filter((code) => code !== 'en')) {
      const translated = textsOf(translatePage(language, page))
      expect(english.filter((text) => translated.includes(text))).toEqual([])
    }
  },
)

test('prefers the app’s language to the browser’s, and falls back to English', () => {
  const headers = { 'accept-language': 'fr-CA,fr;q=0.9' }
  expect(languageFromHeaders({ ...headers, 'x-user-language': 'fil' })).toBe('fil')
  expect([languageFromHeaders(headers), languageFromHeaders({ 'accept-language': '*' })]).toEqual([
    'fr',
    'en',
  ])
  expect(translate('es', '{1} joined', 'Ana')).toBe('Ana se unió')
})

test('has no translations of texts that are no longer in the code', () => {
  const names = readdirSync(import.meta.dirname, { recursive: true, encoding: 'utf8' })
  // Leaves out tests, where a quoted text doesn't count as used, and JSON, because the
  // translations would otherwise find themselves.
  const code = names
    .filter((name) => /(?<!\.test)\.(ts|html)$/.test(name))
    .map((name) => readFileSync(`${import.meta.dirname}/${name}`, 'utf8'))
    .join('\n')
  expect(Object.keys(translations).filter((text) => !code.includes(text))).toEqual([])
})
