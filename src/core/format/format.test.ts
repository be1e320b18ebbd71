/*
 * Checks the small text helpers with tables of inputs and results, then the country list, random
 * picks and URL search with tests of their own. The first table holds finished results, computed
 * while the file loads, so a helper that throws there stops the whole file and not just its row.
 * The search table instead normalizes name and query within each test.
 */
import { expect, test } from 'vitest'
import { ChatWasteFilterUtils } from './ChatWasteFilterUtils'
import { convertToAlpha3 } from './convertToAlpha3'
import { countryList, getLocalCountryCode } from './countryList'
import { extractNumbers } from './extractNumbers'
import { findUrls } from './findUrls'
import { firstLetterBig } from './firstLetterBig'
import { formatShort } from './formatShort'
import { getFileKeyFromImageUrl } from './getFileKeyFromImageUrl'
import { getRandomPick } from './getRandomPick'
import { isValidNumber } from './isValidNumber'
import { isVideo } from './isVideo'
import { normalizeForSearch } from './normalizeForSearch'

// The unit is chosen before rounding: 999,950 is below 1e6, so it's divided by 1000 and rounds to
// "1000.0", which keeps its K and gets a grouping comma.
test.each([
  [firstLetterBig('pro  max'), 'Pro  Max'],
  [extractNumbers('a1b22c'), '122'],
  [isValidNumber('0123'), true],
  [isValidNumber('12a4'), false],
  [isValidNumber('12345'), false],
  [isVideo('clip.MOV'), true],
  [isVideo('a.mp4?t=1'), true],
  [isVideo('photo.JPG'), false],
  [getFileKeyFromImageUrl('https://files.zorvi.test/bucket/a/my%20%C3%BC.png?x=1'), 'a/my ü.png'],
  [getFileKeyFromImageUrl('/bucket/100%.png'), '100%.png'],
  [getFileKeyFromImageUrl('/b.png'), ''],
  [ChatWasteFilterUtils.isFilter('handoff_to_chat()'), true],
  [ChatWasteFilterUtils.isFilter('Here is the plan'), false],
  [formatShort(999), '999'],
  [formatShort(-1500), '-1.5K'],
  [formatShort(999_950), '1,000.0K'],
  [formatShort(1e12), '1.0T'],
  [convertToAlpha3('us'), 'USA'],
  [convertToAlpha3('usa'), 'USA'],
  [convertToAlpha3('xk'), 'xk'],
  [convertToAlpha3(''), ''],
  [getLocalCountryCode('zh_Hans_CN'), '86'],
  [getLocalCountryCode('es'), '34'],
  [getLocalCountryCode('en-AQ'), undefined],
])('formatters return %s (expected: %s)', (result, expected) => expect(result).toBe(expected))

// 갃 matches 각시 because its final splits into ㄱ and ㅅ, the letters that 각시 has there, too. 까치
// becomes ㄱㄲㅏ…, so the extra ㄱ makes ㄱ match but not 가, whose ㅏ must follow directly.
test.each([
  ['İrem', 'irem', true],
  ['Işık', 'ışik', true],
  ['Grünen', 'GRUNEN', true],
  ['Nguyễn Łukasz', 'nguyen lukasz', true],
  ['ＡＮＮＡ', 'anna', true],
  ['가나'.normalize('NFD'), '가', true],
  // Intermediate states while typing on a Korean keyboard.
  ['김민수', '김ㅁ', true],
  ['김민수', '김미', true],
  ['각시', '갃', true],
  ['가구', '각', true],
  ['아까', '앆', true],
  ['최수빈', '초', true],
  ['까치', '가', false],
  ['강인', '아', false],
  ['ひが', 'か', false],
  ['ก้าว', 'กาว', false],
  ['Йода', 'ио', false],
])('searching "%s" for "%s" finds a match: %s', (name, query, isFound) => {
  expect(normalizeForSearch(name).includes(normalizeForSearch(query))).toBe(isFound)
})

test('countryList contains each country once, with its English name', () => {
  expect(new Set(countryList.map(({ code }) => code)).size).toBe(244)
  expect(countryList.find(({ code }) => code === 'jp')).toEqual({
    country: 'Japan',
    code: 'jp',
    number: '81',
  })
})

test('getRandomPick() never repeats an item, and returns all items if there are too few', () => {
  // The picks come in random order, so they're sorted first.
  expect(getRandomPick([1, 2, 3], 9).sort()).toEqual([1, 2, 3])
  expect(getRandomPick([1, 2, 3], 2)).toHaveLength(2)
})

test('findUrls() ignores "www." within a word and email addresses', () => {
  // The array must match in length, too, so a second URL would fail here.
  expect([...findUrls('Awww.so cute, 看www.example.com/a或ana@example.com')]).toMatchObject([
    { text: 'www.example.com/a' },
  ])
})

test('findUrls() handles thousands of URLs without spaces between them in under 5 s', () => {
  const start = performance.now()
  expect([...findUrls('https://a/b看'.repeat(16_000))]).toHaveLength(16_000)
  // The exclamation marks are trimmed as sentence punctuation, and the search resumes right after
  // "b".
  expect([...findUrls(`https://a/b${'!'.repeat(200_000)}看`)]).toMatchObject([{ text: 'https://a/b' }])
  // No bracket is ever closed, so each one after "b" costs a lookahead of up to 500 characters
  // before it ends the path.
  expect([...findUrls('(https://a/b('.repeat(16_000))]).toHaveLength(16_000)
  expect(performance.now() - start).toBeLessThan(5000)
})
