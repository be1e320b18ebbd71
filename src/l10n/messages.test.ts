import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { type Language, languages } from './languages'

type Table = Record<string, string>

/** What is agreed for a language: texts word for word, and the plain texts that stay as they are in English. */
interface AgreedTexts {
  plain: Table
  args: Table
  asEnglish: string[]
}

const read = <T>(path: string): T => JSON.parse(readFileSync(new URL(path, import.meta.url), 'utf8'))

const english = read<Table>('./messages/en.json')

/** What every text that isn't agreed looks like; the Chinese plans keep their names. */
const expectedScripts: Partial<Record<Language, RegExp>> = {
  id: /^[\p{Script=Latin}\p{Script=Common}]+$/u,
  ja: /[\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Han}]/u,
  ko: /\p{Script=Hangul}/u,
  th: /\p{Script=Thai}/u,
  zh: /\p{Script=Han}|^(Plus|Pro)$/u,
}
/** Here only the agreed texts may read as in English. */
const languagesWithoutLoanwords = new Set(['id', 'ja', 'ko', 'pt', 'th'])

const placeholders = (text: string) => [...new Set(text.match(/\{.*?\}/g))].sort()
const lineBreaks = (text: string) => text.split('\n').length - 1
const outerWhitespace = (text: string) => [text.match(/^\s*/)![0], text.match(/\s*$/)![0]]

test.each(Object.keys(languages) as Language[])('the texts of %s are complete and sound', (language) => {
  const table = read<Table>(`./messages/${language}.json`)
  const { plain, args, asEnglish } = read<AgreedTexts>(`./settled/${language}.json`)
  const keys = Object.keys(table)
  const faulty = (isFaulty: (key: string, text: string) => boolean) =>
    keys.filter((key) => isFaulty(key, table[key]!))

  expect(keys).toEqual(Object.keys(english).sort())
  expect(faulty((_, text) => !text.trim())).toEqual([])
  expect(table).toMatchObject({ ...plain, ...args })
  expect(asEnglish.filter((key) => table[key] !== english[key])).toEqual([])
  expect(
    faulty((key, text) => String(placeholders(text)) !== String(placeholders(english[key]!))),
    'placeholders',
  ).toEqual([])

  const agreed = new Set([...Object.keys(plain), ...Object.keys(args), ...asEnglish])
  const faultyOwn = (isFaulty: (text: string, original: string) => boolean) =>
    faulty((key, text) => !agreed.has(key) && isFaulty(text, english[key]!))

  expect(
    faultyOwn((text, original) => lineBreaks(text) !== lineBreaks(original)),
    'line breaks',
  ).toEqual([])
  expect(
    faultyOwn((text, original) => String(outerWhitespace(text)) !== String(outerWhitespace(original))),
    'blanks at the ends',
  ).toEqual([])
  expect(
    faultyOwn((text) => expectedScripts[language]?.test(text) === false),
    'script',
  ).toEqual([])
  if (languagesWithoutLoanwords.has(language)) {
    expect(
      faultyOwn((text, original) => text === original),
      'left in English',
    ).toEqual([])
  }
})
