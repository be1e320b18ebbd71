/*
 * Cuts a serialized object at each length and parses the completed text, then compares a few fixed
 * inputs with their exact outputs.
 */
import { expect, test } from 'vitest'
import { completePartialJson } from './completePartialJson'

test('makes every prefix of a JSON text valid', () => {
  const whole = {
    title: 'A "trip", by\\train\u0007',
    steps: [{ title: 'ü{', note: '' }, ['b']],
    days: { count: 2 },
  }
  const text = JSON.stringify(whole, undefined, 1)
  // Starts at 1, because an empty text stays empty and `JSON.parse` would throw on it.
  for (let length = 1; length < text.length; length++) {
    const { title = '' } = JSON.parse(completePartialJson(text.slice(0, length)))
    expect(whole.title.startsWith(title)).toBe(true)
  }
  expect(completePartialJson(text)).toBe(text)
})

test.each([
  ['{"a": ["b", "c', '{"a": ["b", "c"]}'],
  ['{"a": "b", "c": ', '{"a": "b"}'],
  ['[{"a": 1}, {"b": tr', '[{"a": 1}, {}]'],
  ['', ''],
])('%s → %s', (partialJson, completed) => {
  expect(completePartialJson(partialJson)).toBe(completed)
})
