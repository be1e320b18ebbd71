/*
 * Checks that `sanitizeJson` also cleans nested objects: inherited names are deleted, and a lone
 * surrogate becomes U+FFFD.
 */
import { expect, test } from 'vitest'
import { sanitizeJson } from './sanitizeJson'

test('removes keys that would break string conversion, and halves of emoji', () => {
  const json = JSON.parse('{"title":{"toString":1,"valueOf":2,"__proto__":{"toString":3},"a":["b\\ud83d"]}}')
  const { title } = sanitizeJson(json)
  expect([String(title), title]).toEqual(['[object Object]', { a: ['b�'] }])
})
