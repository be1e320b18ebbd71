import { expect, test } from 'vitest'
import { Expectations, yes } from './Expectations'

test.each([
  [['yes please!'], true],
  [['ja, gerne'], true],
  [['はい、お願いします'], true],
  [['yesterday was great'], false],
  [['yes, but did you book the flights?'], false],
  [['lol', 'yes'], false],
])('right after its question, a group says %j: the last one is an answer is %s', (said, isAnswer) => {
  const expectations = new Expectations()
  expectations.expect('1', [{ words: yes, play: () => {} }])
  expect(said.map((text) => expectations.isAnswer('1', text)).at(-1)).toBe(isAnswer)
})
