import { expect, test, vi } from 'vitest'
import { ExpectedReplies } from './ExpectedReplies'
import { detectLanguage } from './languages/detectLanguage'
import type { Question } from './ReplyContext'

const question = { group: { id: '1' }, asker: { id: 'ana' } } as Question
const messageFrom = (id: string, text: string) =>
  ({ ...question, asker: { id }, text, language: detectLanguage(text) }) as Question
const run = () => {}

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
  ['Yes, that sounds good', true],
  ['vale, adelante', true],
  ['좋아요, 만들어 주세요', true],
  ['Yes, that would be nice, thanks', true],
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
  expectedReplies.expect(question, [{ pattern: 'yes', run }])
  expect(expectedReplies.consumeUnmentionedAnswer(messageFrom('ana', text))).toBe(isAnswer)
})

test.each([
  [[['ana', 'volcanoes']], true],
  [[['ana', 'No, thanks']], false],
  [[['ana', 'stop']], false],
  [[['ana', 'haha']], false],
  [[['ana', 'why volcanoes']], false],
  [[['ben', 'volcanoes']], false],
  [
    [
      ['ben', 'lol'],
      ['ana', 'volcanoes'],
    ],
    false,
  ],
] as const)('after an open question to Ana, the last message of %j answers it: %s', (messages, isAnswer) => {
  const expectedReplies = new ExpectedReplies()
  expectedReplies.expect(question, [{ run }])
  expect(
    messages.map(([id, text]) => expectedReplies.consumeUnmentionedAnswer(messageFrom(id, text))).at(-1),
  ).toBe(isAnswer)
})

test('takes any text as the answer only from the user who was asked', () => {
  const expectedReplies = new ExpectedReplies()
  const match = (id: string) => {
    expectedReplies.expect(question, [{ run }])
    return expectedReplies.matchAndClear(messageFrom(id, 'what time is it')).expectedReply
  }
  expect([match('ana'), match('ben')]).toEqual([expect.anything(), undefined])
})

test('ignores an “ok” without a mention an hour after the question', () => {
  vi.useFakeTimers()
  const expectedReplies = new ExpectedReplies()
  expectedReplies.expect(question, [{ pattern: 'yes', run }])
  vi.advanceTimersByTime(3_600_000)
  expect(expectedReplies.consumeUnmentionedAnswer(messageFrom('ana', 'ok'))).toBe(false)
  vi.useRealTimers()
})

test('lets users answer an earlier question by quoting it, but only once', () => {
  const expectedReplies = new ExpectedReplies()
  const isAnswered = (text: string, quotedId = '') =>
    expectedReplies.matchAndClear({ ...messageFrom('ana', text), quotedId }).expectedReply !== undefined
  expectedReplies.expect({ ...question, answerIds: ['shall I?'] }, [{ pattern: 'yes', run }])
  expectedReplies.expect({ ...question, answerIds: ['look!'] }, [])
  expect([
    isAnswered('yes'),
    isAnswered('yes', 'look!'),
    isAnswered('yes', 'shall I?'),
    isAnswered('yes', 'shall I?'),
  ]).toEqual([false, false, true, false])
})

test('forgets the topic of a recalled request, also if a “yes” came after it', () => {
  const expectedReplies = new ExpectedReplies()
  const replies = [{ pattern: 'yes' as const, run }]
  expectedReplies.expect({ ...question, messageId: 'search', answerIds: ['report?'] }, replies, 'My divorce')
  expectedReplies.matchAndClear({ ...messageFrom('ana', 'yes'), messageId: 'yes' })
  expectedReplies.expect({ ...question, messageId: 'yes' }, [], 'My divorce')
  expect(expectedReplies.forget('search')).toEqual(['search', 'yes'])
  expect(expectedReplies.matchAndClear(messageFrom('ben', 'make slides of it')).currentTopic).toBe('')
})

test('lets all members answer a quiz for a day, no matter what is said in between', () => {
  vi.useFakeTimers()
  const expectedReplies = new ExpectedReplies()
  const quiz = { pattern: /^[a-d]{5}$/, anyoneCanAnswer: true as const, run }
  expectedReplies.expect(question, [quiz])
  const isAnswer = (id: string, text: string) => {
    const message = messageFrom(id, text)
    const isUnmentionedAnswer = expectedReplies.consumeUnmentionedAnswer(message)
    const { expectedReply } = isUnmentionedAnswer ? expectedReplies.matchAndClear(message) : {}
    return expectedReply === quiz
  }
  const results = [isAnswer('ben', 'Hard one!'), isAnswer('ben', 'abcda')]
  // A comment to the assistant, which asks something itself.
  expectedReplies.matchAndClear(messageFrom('ana', 'make slides'))
  expectedReplies.expect(question, [{ run }])
  results.push(isAnswer('ana', 'bbcda'), isAnswer('ben', 'ddcda'))
  vi.advanceTimersByTime(25 * 3_600_000)
  results.push(isAnswer('ben', 'abcda'))
  expect(results).toEqual([false, true, true, true, false])
  vi.useRealTimers()
})

test.each([
  [{ isSpoken: false }, ['says “nice”', 'types “yes”'], true],
  [{ isSpoken: false }, ['says “yes”'], false],
  [{ isSpoken: false }, ['types “nice”', 'types “yes”'], false],
  [{ isSpoken: true }, ['says “yes”'], true],
  [{ isSpoken: true }, ['types “yes”'], true],
  [{ isSpoken: true }, ['says “nice”', 'says “yes”'], false],
])('after the question %j, Ana %j. The last one answers it: %s', (details, messages, isAnswer) => {
  const expectedReplies = new ExpectedReplies()
  expectedReplies.expect({ ...question, ...details }, [{ pattern: 'yes', run }])
  const results = messages.map((action) => {
    const message = { ...messageFrom('ana', action.slice(6, -1)), isSpoken: action.startsWith('says') }
    return (
      expectedReplies.consumeUnmentionedAnswer(message) &&
      expectedReplies.matchAndClear(message).expectedReply !== undefined
    )
  })
  expect(results.at(-1)).toBe(isAnswer)
})

test('a “yes” answers the question to its sender, even if the assistant has just asked somebody else in a call', () => {
  const expectedReplies = new ExpectedReplies()
  const [toAna, toBen] = [
    { pattern: 'yes' as const, run },
    { pattern: 'yes' as const, run },
  ]
  expectedReplies.expect(question, [toAna])
  expectedReplies.matchAndClear({ ...messageFrom('ben', 'Zorvi, make slides'), isSpoken: true })
  expectedReplies.expect({ ...messageFrom('ben', ''), isSpoken: true }, [toBen])
  expect(expectedReplies.matchAndClear(messageFrom('ana', 'yes')).expectedReply).toBe(toAna)
})

test('keeps a question that was posted below a long answer while it was still streaming', () => {
  const expectedReplies = new ExpectedReplies()
  expectedReplies.expect({ ...question, answerOrder: 2 }, [{ run }])
  expectedReplies.expect({ ...question, answerOrder: 1 }, [])
  expect(expectedReplies.consumeUnmentionedAnswer(messageFrom('ana', 'volcanoes'))).toBe(true)
  expect(expectedReplies.matchAndClear(messageFrom('ana', 'volcanoes')).expectedReply).toBeDefined()
})
