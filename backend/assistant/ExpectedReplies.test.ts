import { expect, test, vi } from 'vitest'
import type { ExpectedReply } from './AssistantReply'
import { CannedAnswers } from './CannedAnswers'
import { ExpectedReplies } from './ExpectedReplies'
import { yes } from './languages/yesNo'
import type { Question } from './ReplyContext'

const question = { group: { id: '1' }, asker: { id: 'ana' } } as Question
const noop = () => {}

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
  const expectations = new ExpectedReplies()
  expectations.expect(question, [{ pattern: yes, run: noop }])
  expect(expectations.isUnmentionedAnswer('1', 'ana', text)).toBe(isAnswer)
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
  [[['ben', 'volcanoes']], { anyoneCanAnswer: true }, true],
] as const)('of %j the last is the answer to a question to Ana (%j): %s', (said, more, isAnswer) => {
  const expectations = new ExpectedReplies()
  expectations.expect(question, [{ acceptsAnything: true, run: noop, ...more }])
  expect(said.map(([id, text]) => expectations.isUnmentionedAnswer('1', id, text)).at(-1)).toBe(isAnswer)
})

test.each([
  ['Slides please', true],
  ['Presentation on Monday', false],
])('after "Say *slides*" the message "%s" is meant for the assistant: %s', (text, isAnswer) => {
  const expectations = new ExpectedReplies<ExpectedReply>()
  const { expectedReplies = [] } = new CannedAnswers().answer({
    text: 'I met Ben today',
    language: 'en',
    quoted: '',
  })
  expectations.expect(question, expectedReplies)
  expect(expectations.isUnmentionedAnswer('1', 'ana', text)).toBe(isAnswer)
})

test('a question from somebody who wasn’t asked is one of their own', () => {
  const expectations = new ExpectedReplies()
  const taken = (id: string) => {
    expectations.expect(question, [{ acceptsAnything: true, run: noop }])
    return expectations.matchAndClear({ ...question, asker: { id }, text: 'what time is it' } as Question)
      .expectation
  }
  expect([taken('ana'), taken('ben')]).toEqual([expect.anything(), undefined])
})

test('what others say to a question may be its answer, but stays a command', () => {
  const expectations = new ExpectedReplies()
  const taken = (id: string) => {
    expectations.expect(question, [{ acceptsAnything: true, run: noop }])
    return expectations.matchAndClear({ ...question, asker: { id }, text: 'rename to Picnic' } as Question)
      .isOpen
  }
  expect([taken('ana'), taken('ben')]).toEqual([true, false])
})

test('an hour later nobody answers without a mention', () => {
  vi.useFakeTimers()
  const expectations = new ExpectedReplies()
  expectations.expect(question, [{ pattern: yes, run: noop }])
  vi.advanceTimersByTime(3_600_000)
  expect(expectations.isUnmentionedAnswer('1', 'ana', 'ok')).toBe(false)
  vi.useRealTimers()
})

test('a question can be quoted and answered later, once', () => {
  const expectations = new ExpectedReplies()
  const take = (text: string, quotedId = '') =>
    expectations.matchAndClear({ ...question, text, quotedId } as Question).expectation !== undefined
  expectations.expect({ ...question, answerIds: ['shall I?'] }, [{ pattern: yes, run: noop }])
  expectations.expect({ ...question, answerIds: ['look!'] }, [])
  expect([take('yes'), take('yes', 'look!'), take('yes', 'shall I?'), take('yes', 'shall I?')]).toEqual([
    ...[false, false, true, false],
  ])
})

test('a long answer that ends late makes nobody forget what was asked below it', () => {
  const expectations = new ExpectedReplies()
  expectations.expect({ ...question, answerOrder: 2 }, [{ acceptsAnything: true, run: noop }])
  expectations.expect({ ...question, answerOrder: 1 }, [])
  expect(expectations.isUnmentionedAnswer('1', 'ana', 'volcanoes')).toBe(true)
  expect(expectations.matchAndClear({ ...question, text: 'volcanoes' }).expectation).toBeDefined()
})
