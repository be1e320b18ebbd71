import { expect, test, vi } from 'vitest'
import { Answers } from './answers'
import { Expectations } from './Expectations'
import { yes } from './languages/yes'
import type { Next } from './Saying'
import type { Question } from './Scene'

const asked = { group: { id: '1' }, asker: { id: 'ana' } } as Question
const play = () => {}

test.each([
  ['yes please!', true],
  ['ja, danke', true],
  ['Claro, por favor', true],
  ['👍🏽', true],
  ['はい、お願いします', true],
  ['네, 부탁해요', true],
  ['ได้เลยครับ', true],
  ['เอาๆ', true],
  ['Sounds good, let’s do it', true],
  ['vale, adelante', true],
  ['좋아요, 만들어 주세요', true],
  ['Yes, that would be nice, thanks', true],
  ['That would be nice, please', true],
  ['That would be nice', false],
  ['That would be great, thanks', false],
  ['Das wäre toll!', false],
  ['yesterday was great', false],
  ['yes, but did you book the flights?', false],
  ['Great, I will bring the wine', false],
  ['Great, thanks!', false],
  ['Perfect!', false],
  ['Ja, ich bin gleich da', false],
  ['好，我带酒来', false],
  ['…', false],
])('right after its question "%s" is a yes to the assistant: %s', (text, isAnswer) => {
  const expectations = new Expectations()
  expectations.expect(asked, [{ words: yes, play }])
  expect(expectations.isAnswer('1', 'ana', text)).toBe(isAnswer)
})

test.each([
  [[['ana', 'volcanoes']], {}, true],
  [[['ana', 'No, thanks']], {}, false],
  [[['ana', 'stop']], {}, false],
  [[['ana', 'haha']], {}, false],
  [[['ana', 'My cat']], {}, true],
  [[['ben', 'My train is ten minutes late']], {}, false],
  [
    [
      ['ben', 'lol'],
      ['ana', 'volcanoes'],
    ],
    {},
    false,
  ],
  [[['ben', 'volcanoes']], { isForAll: true }, true],
] as const)('of %j the last is the answer to a question to Ana (%j): %s', (said, more, isAnswer) => {
  const expectations = new Expectations()
  expectations.expect(asked, [{ isOpen: true, play, ...more }])
  expect(said.map(([id, text]) => expectations.isAnswer('1', id, text)).at(-1)).toBe(isAnswer)
})

test.each([
  ['Slides please', true],
  ['Presentation on Monday', false],
])('after "Say *slides*" the message "%s" is meant for the assistant: %s', (text, isAnswer) => {
  const expectations = new Expectations<Next>()
  const { next = [] } = new Answers().to({ text: 'I met Ben today', language: 'en', quoted: '' })
  expectations.expect(asked, next)
  expect(expectations.isAnswer('1', 'ana', text)).toBe(isAnswer)
})

test('a question from somebody who wasn’t asked is one of their own', () => {
  const expectations = new Expectations()
  const taken = (id: string) => {
    expectations.expect(asked, [{ isOpen: true, play }])
    return expectations.take({ ...asked, asker: { id }, text: 'what time is it' } as Question).expectation
  }
  expect([taken('ana'), taken('ben')]).toEqual([expect.anything(), undefined])
})

test('what others say to a question may be its answer, but stays a command', () => {
  const expectations = new Expectations()
  const taken = (id: string) => {
    expectations.expect(asked, [{ isOpen: true, play }])
    return expectations.take({ ...asked, asker: { id }, text: 'rename to Picnic' } as Question).isOpen
  }
  expect([taken('ana'), taken('ben')]).toEqual([true, false])
})

test('an hour later nobody answers without a mention', () => {
  vi.useFakeTimers()
  const expectations = new Expectations()
  expectations.expect(asked, [{ words: yes, play }])
  vi.advanceTimersByTime(3_600_000)
  expect(expectations.isAnswer('1', 'ana', 'ok')).toBe(false)
  vi.useRealTimers()
})

test('a question can be quoted and answered later, once', () => {
  const expectations = new Expectations()
  const take = (text: string, quotedId = '') =>
    expectations.take({ ...asked, text, quotedId } as Question).expectation !== undefined
  expectations.expect({ ...asked, answerIds: ['shall I?'] }, [{ words: yes, play }])
  expectations.expect({ ...asked, answerIds: ['look!'] }, [])
  expect([take('yes'), take('yes', 'look!'), take('yes', 'shall I?'), take('yes', 'shall I?')]).toEqual([
    ...[false, false, true, false],
  ])
})

test('a long answer that ends late makes nobody forget what was asked below it', () => {
  const expectations = new Expectations()
  expectations.expect({ ...asked, answerOrder: 2 }, [{ isOpen: true, play }])
  expectations.expect({ ...asked, answerOrder: 1 }, [])
  expect(expectations.isAnswer('1', 'ana', 'volcanoes')).toBe(true)
  expect(expectations.take({ ...asked, text: 'volcanoes' }).expectation).toBeDefined()
})
