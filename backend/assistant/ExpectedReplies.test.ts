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
])('right after a yes-no question, "%s" answers it without a mention: %s', (text, isAnswer) => {
  const expectedReplies = new ExpectedReplies()
  expectedReplies.expect(question, [{ pattern: yes, run: noop }])
  expect(expectedReplies.consumeUnmentionedAnswer('1', 'ana', text)).toBe(isAnswer)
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
] as const)(
  'after a question to Ana, the last message of %j answers it (%j): %s',
  (messages, options, isAnswer) => {
    const expectedReplies = new ExpectedReplies()
    expectedReplies.expect(question, [{ acceptsAnything: true, run: noop, ...options }])
    expect(messages.map(([id, text]) => expectedReplies.consumeUnmentionedAnswer('1', id, text)).at(-1)).toBe(
      isAnswer,
    )
  },
)

test.each([
  ['Slides please', true],
  ['Presentation on Monday', false],
])('after “Say *slides*”, the message "%s" is meant for the assistant: %s', (text, isAnswer) => {
  const expectedReplies = new ExpectedReplies<ExpectedReply>()
  const { expectedReplies: possibleReplies = [] } = new CannedAnswers().answer({
    text: 'I met Ben today',
    language: 'en',
    quoted: '',
  })
  expectedReplies.expect(question, possibleReplies)
  expect(expectedReplies.consumeUnmentionedAnswer('1', 'ana', text)).toBe(isAnswer)
})

test('takes a question as the answer only from the user who was asked', () => {
  const expectedReplies = new ExpectedReplies()
  const match = (id: string) => {
    expectedReplies.expect(question, [{ acceptsAnything: true, run: noop }])
    return expectedReplies.matchAndClear({ ...question, asker: { id }, text: 'what time is it' } as Question)
      .expectedReply
  }
  expect([match('ana'), match('ben')]).toEqual([expect.anything(), undefined])
})

test('takes a command as the answer only from the user who was asked', () => {
  const expectedReplies = new ExpectedReplies()
  const match = (id: string) => {
    expectedReplies.expect(question, [{ acceptsAnything: true, run: noop }])
    return expectedReplies.matchAndClear({ ...question, asker: { id }, text: 'rename to Picnic' } as Question)
      .acceptsAnyText
  }
  expect([match('ana'), match('ben')]).toEqual([true, false])
})

test('ignores an “ok” without a mention an hour after the question', () => {
  vi.useFakeTimers()
  const expectedReplies = new ExpectedReplies()
  expectedReplies.expect(question, [{ pattern: yes, run: noop }])
  vi.advanceTimersByTime(3_600_000)
  expect(expectedReplies.consumeUnmentionedAnswer('1', 'ana', 'ok')).toBe(false)
  vi.useRealTimers()
})

test('lets users answer an earlier question by quoting it, but only once', () => {
  const expectedReplies = new ExpectedReplies()
  const isAnswered = (text: string, quotedId = '') =>
    expectedReplies.matchAndClear({ ...question, text, quotedId } as Question).expectedReply !== undefined
  expectedReplies.expect({ ...question, answerIds: ['shall I?'] }, [{ pattern: yes, run: noop }])
  expectedReplies.expect({ ...question, answerIds: ['look!'] }, [])
  expect([
    isAnswered('yes'),
    isAnswered('yes', 'look!'),
    isAnswered('yes', 'shall I?'),
    isAnswered('yes', 'shall I?'),
  ]).toEqual([false, false, true, false])
})

test('keeps a question that was posted below a long answer while it was still streaming', () => {
  const expectedReplies = new ExpectedReplies()
  expectedReplies.expect({ ...question, answerOrder: 2 }, [{ acceptsAnything: true, run: noop }])
  expectedReplies.expect({ ...question, answerOrder: 1 }, [])
  expect(expectedReplies.consumeUnmentionedAnswer('1', 'ana', 'volcanoes')).toBe(true)
  expect(expectedReplies.matchAndClear({ ...question, text: 'volcanoes' }).expectedReply).toBeDefined()
})
