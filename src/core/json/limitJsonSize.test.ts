import { expect, test } from 'vitest'
import { limitJsonSize } from './limitJsonSize'

test('whatever somebody wrote can be taken for a text', () => {
  const written = JSON.parse(
    '{"title":{"toString":1,"valueOf":2,"__proto__":{"toString":3},"a":["b\\ud83d"]}}',
  )
  const { title } = limitJsonSize(written)
  expect([String(title), title]).toEqual(['[object Object]', { a: ['b�'] }])
})
