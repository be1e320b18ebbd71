/*
 * Compares the message table of each language with the English one and with the agreed texts in
 * the `settled` folder. The checks on single texts collect the keys of faulty ones and expect an
 * empty list, so a failure shows which texts to look at. Agreed texts must match word for word,
 * but skip the later checks for line breaks, outer spaces, script and leftover English.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { type Language, languages } from './languages'

type Table = Record<string, string>

/** Agreed texts of a language, word for word, and the keys of texts that stay in English. */
interface AgreedTexts {
  plain: Table
  args: Table
  asEnglish: string[]
}

const read = <T>(path: string): T => JSON.parse(readFileSync(new URL(path, import.meta.url), 'utf8'))

const english = read<Table>('./messages/en.json')

/** The script of all other texts. Plan names stay in English in Chinese, too. */
const expectedScripts: Partial<Record<Language, RegExp>> = {
  id: /^[\p{Script=Latin}\p{Script=Common}]+$/u,
  ja: /[\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Han}]/u,
  ko: /\p{Script=Hangul}/u,
  th: /\p{Script=Thai}/u,
  zh: /\p{Script=Han}|^(Plus|Pro)$/u,
}
/** In these languages, only agreed texts may be the same as in English. */
const languagesWithoutLoanwords = new Set(['id', 'ja', 'ko', 'pt', 'th'])

/**
 * Sorted and without duplicates, because a translation may reorder or repeat them: "{2}, {1}, {1}"
 * gives {1} and {2}. A text without placeholders gives an empty list.
 */
const placeholders = (text: string) => [...new Set(text.match(/\{.*?\}/g))].sort()
const lineBreaks = (text: string) => text.split('\n').length - 1
/**
 * Both patterns also match an empty string, so `match` doesn't return null here.
 */
const outerWhitespace = (text: string) => [text.match(/^\s*/)![0], text.match(/\s*$/)![0]]

test.each(Object.keys(languages) as Language[])('the texts in %s are complete and valid', (language) => {
  const table = read<Table>(`./messages/${language}.json`)
  const { plain, args, asEnglish } = read<AgreedTexts>(`./settled/${language}.json`)
  const keys = Object.keys(table)
  const findFaulty = (isFaulty: (key: string, text: string) => boolean) =>
    keys.filter((key) => isFaulty(key, table[key]!))

  // Only the English keys are sorted here, so each file must already list its own keys in sorted
  // order.
  expect(keys).toEqual(Object.keys(english).sort())
  expect(findFaulty((_, text) => !text.trim())).toEqual([])
  expect(table).toMatchObject({ ...plain, ...args })
  expect(asEnglish.filter((key) => table[key] !== english[key])).toEqual([])
  // Arrays are compared by identity, so `String` turns them into comparable text. Agreed texts
  // aren't exempt from this check.
  expect(
    findFaulty((key, text) => String(placeholders(text)) !== String(placeholders(english[key]!))),
    'placeholders',
  ).toEqual([])

  const agreed = new Set([...Object.keys(plain), ...Object.keys(args), ...asEnglish])
  const findFaultyOthers = (isFaulty: (text: string, original: string) => boolean) =>
    findFaulty((key, text) => !agreed.has(key) && isFaulty(text, english[key]!))

  expect(
    findFaultyOthers((text, original) => lineBreaks(text) !== lineBreaks(original)),
    'line breaks',
  ).toEqual([])
  expect(
    findFaultyOthers((text, original) => String(outerWhitespace(text)) !== String(outerWhitespace(original))),
    'spaces at the ends',
  ).toEqual([])
  // Languages without an expected script give undefined, not false, and pass.
  expect(
    findFaultyOthers((text) => expectedScripts[language]?.test(text) === false),
    'script',
  ).toEqual([])
  if (languagesWithoutLoanwords.has(language)) {
    expect(
      findFaultyOthers((text, original) => text === original),
      'left in English',
    ).toEqual([])
  }
})
