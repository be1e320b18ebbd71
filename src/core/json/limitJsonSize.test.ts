/*
 * Feeds `limitJsonSize` parsed JSON, because `JSON.parse` makes `__proto__` an ordinary key, and
 * expects only `a` to survive.
 */
import { expect, test } from 'vitest'
import { limitJsonSize } from './limitJsonSize'

test('removes keys that would break string conversion, and halves of emoji', () => {
  const json = JSON.parse('{"title":{"toString":1,"valueOf":2,"__proto__":{"toString":3},"a":["b\\ud83d"]}}')
  const { title } = limitJsonSize(json)
  expect([String(title), title]).toEqual(['[object Object]', { a: ['b�'] }])
})
