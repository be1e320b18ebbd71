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
  expect(calculate(question)).toBe(result)
})
