/*
 * Checks `calculate` against tables of questions and formatted results, with undefined for texts
 * that must not be taken for calculations.
 */
import { expect, test } from 'vitest'
import { calculate } from './calculate'

test.each([
  ['What’s 15% of 80?', '12'],
  ['How much is 3 x 24?', '72'],
  ['(12 + 8) / 4 - 1.5', '3.5'],
  ['split 96 € between 4 people', '24'],
  ['1,250 times 3', '3,750'],
  ['1 / 0', undefined],
  ['(1 + 2', undefined],
  ['100-20=', '80'],
  ['555-1234', undefined],
  ['+49 171 / 12 34 56', undefined],
  ['24/7', undefined],
  ['2026', undefined],
  ['', undefined],
])('%j → %s', (question, result) => {
  expect(calculate(question, 'en')).toBe(result)
})

// The language decides what a separator means: "1.200" is 1200 in Spanish, so dividing by 4 gives
// 300, but 1.2 in English, so multiplying by 4 gives 4.8.
test.each([
  ['es', '1.200 / 4', '300'],
  ['es', '1,200 / 4', '300'],
  ['es', '1.5 * 3', '4,5'],
  ['de', '1.200,50 x 10', '12.005'],
  ['de', '0.125 * 8', '1'],
  ['en', '1.200 * 4', '4.8'],
  ['vi', '15% của 80', '12'],
  ['th', '15% ของ 80', '12'],
  ['ms', '15% daripada 80', '12'],
  ['fil', '15% ng 80', '12'],
  ['ja', '80の15％？', '12'],
  ['ko', '80의 15%', '12'],
  ['zh', '1,200的15%', '180'],
  ['en', '15% off 80', undefined],
] as const)('in %s, %j → %s', (language, question, result) => {
  expect(calculate(question, language)).toBe(result)
})
