import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { ApiProvider } from '../../core/ApiProvider'
import { eventBus } from '../../core/EventBus'
import { NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { locator } from '../../core/ServiceLocator'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { openTestDatabase } from '../../database/testing/testDatabase'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { getOwnReactions, getReactions, toggleReaction } from '../../model/message/messageCalls'
import type { Vote } from '../../model/message/Vote'
import { EmojiHelper, type EmojiKey } from './EmojiHelper'
import { MessageLikeController } from './MessageLikeController'
import { unsentReactions } from './unsentReactions'

let reactions: MessageLikeController
let message: GroupChatMessageModel
let lastId = 0
/** The user's faces by message, as the back end has them; it toggles. */
const held = new Map<string, number>()
let sent: string[]
/** What the next votes are answered with; "lost" arrives, but its answer doesn't. */
let troubles: (number | 'lost')[]

const ownVotes = () => ({
  data: [...held].map(([message_id, face]) => ({ message_id, vote_type: String(face) })),
})

function vote({ third_message_id: id, vote_type }: { third_message_id: string; vote_type: string }) {
  const trouble = troubles.shift()
  if (typeof trouble === 'number') return new ErrorResponse(trouble)
  sent.push(vote_type)
  if (held.get(id) === Number(vote_type)) held.delete(id)
  else held.set(id, Number(vote_type))
  return trouble === 'lost' ? new ErrorResponse() : { success: true }
}

const voters = [{ username: 'Ana', vote_type: 1 }, { username: 'Ben', vote_type: -1 }, { vote_type: '2' }]

beforeAll(async () => {
  await openTestDatabase()
  fakeBackend(
    [getOwnReactions, ownVotes],
    [getReactions, () => ({ data: { message_votes: voters } })],
    [toggleReaction, vote],
  )
})
beforeEach(() => {
  signInTestUser('ana')
  for (const [id] of unsentReactions.all()) unsentReactions.remove(id)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  reactions = new MessageLikeController()
  reactions.onInit()
  held.clear()
  sent = []
  troubles = []
  show()
})
afterEach(() => {
  reactions.onClose()
  vi.useRealTimers()
})

function show(votes?: Vote[]) {
  message = new GroupChatMessageModel({ votes })
  message.imMessageId = `m${++lastId}`
}

const settle = () => new Promise((resolve) => setImmediate(() => setImmediate(resolve)))
const tap = async (...faces: EmojiKey[]) => {
  for (const face of faces) await reactions.messageVote(message, 'g', face)
}
/** So long that the back end knows, or so long that the message is free again. */
const wait = async (time: number) => {
  for (let passed = 0; passed < time; passed += 100) {
    await vi.advanceTimersByTimeAsync(100)
    await settle()
  }
}
const counts = () => message.votes?.map(({ vote_type, count }) => `${vote_type}x${count}`).join(' ')
const stored = () => EmojiHelper.getSelectedIndexFromIsar(message.imMessageId!, 'g')

test.each<[string, EmojiKey[], string[], string]>([
  ['one face', ['love'], ['1'], '1x1'],
  ['a change of mind', ['love', 'likes'], ['0'], '0x1'],
  ['nothing in the end', ['love', 'love'], [], ''],
])('%s: the back end is told once', async (_, taps, expected, shown) => {
  await tap(...taps)
  expect(counts()).toBe(shown)
  await wait(700)
  expect(sent).toEqual(expected)
})

test('taking back a face after trying another leaves none, here and there', async () => {
  show([{ vote_type: 'love', count: 2 }])
  held.set(message.imMessageId!, 1)
  await EmojiHelper.saveReaction(1, message.imMessageId!, 'g')
  await tap('likes', 'likes')
  expect(counts()).toBe('1x1')
  await wait(700)
  expect([sent, held.size, await stored()]).toEqual([['1'], 0, undefined])
})

test('a face that was taken back on another phone does not count', async () => {
  show([{ vote_type: '0', count: 1 }])
  await EmojiHelper.saveReaction(1, message.imMessageId!, 'g')
  await tap('love')
  expect(counts()).toBe('0x1 1x1')
})

test('a tap while the last one is on its way is sent after it', async () => {
  await tap('love')
  await vi.advanceTimersByTimeAsync(600)
  await tap('were_sad')
  await wait(700)
  expect([sent, counts()]).toEqual([['1', '4'], '4x1'])
})

test.each<[string, number | 'lost']>([
  ['did not arrive', 500],
  ['arrived without an answer', 'lost'],
])('a reaction that %s is sorted out with the next one', async (_, trouble) => {
  troubles = [trouble]
  const [first, next] = [message, new GroupChatMessageModel({})]
  next.imMessageId = 'next'
  await tap('love')
  await wait(4000)
  await reactions.messageVote(next, 'g', 'likes')
  await wait(1500)
  expect([...held].sort()).toEqual([
    [first.imMessageId, 1],
    ['next', 0],
  ])
})

test('a reaction that arrives after its repetition is known again, and each change of mind is new', async () => {
  const request = vi.spyOn(locator.find(ApiProvider), 'request')
  troubles = [500]
  await tap('love')
  await wait(4000)
  for (const _ of [1, 2]) {
    await tap('love')
    await wait(700)
  }
  const votes = request.mock.calls.filter(([, path]) => path === toggleReaction.path)
  const [first, repeated, ...others] = votes.map(([, , , options]) => options?.idempotencyKey)
  expect(first).toEqual(expect.any(String))
  expect([repeated, new Set([first, ...others]).size]).toEqual([first, 3])
})

test('a reaction that did not arrive is tried again after some seconds, and as soon as there is a network', async () => {
  troubles = [500, 0, 0]
  await tap('love')
  await wait(5000)
  expect([sent, troubles]).toEqual([[], [0]])
  // Whoever opens the conversation again sees it, too.
  message = new GroupChatMessageModel({ votes: [{ vote_type: '1', count: 1 }] })
  message.imMessageId = `m${lastId}`
  reactions.applyPendingReaction(message)
  expect(counts()).toBe('1x2')
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await wait(100)
  expect([sent, troubles]).toEqual([[], []])
  await wait(6500)
  expect([sent, counts()]).toEqual([['1'], '1x2'])
})

test.each<[string, number | undefined, EmojiKey[], string, [sent: string[], shown: string]]>([
  ['given', undefined, ['love'], '1x1', [['1'], '1x1']],
  ['given and taken back', undefined, ['love', 'love'], '', [[], '']],
  ['changed', 1, ['were_sad'], '4x1', [['4'], '4x1']],
  ['taken back and given again', 1, ['love', 'love'], '1x1', [[], '1x1']],
  ['taken back', 1, ['love'], '', [['1'], '']],
])('a reaction that was %s without a network outlives the app', async (_, before, taps, waiting, after) => {
  const votes = before === undefined ? [] : [{ vote_type: String(before), count: 1 }]
  show(votes)
  const id = message.imMessageId!
  if (before !== undefined) held.set(id, before)
  await EmojiHelper.saveReaction(before, id, 'g')
  troubles = [0, 0]
  for (const face of taps) {
    await tap(face)
    await wait(700)
  }
  reactions.onClose()

  troubles = [0]
  reactions = new MessageLikeController()
  reactions.onInit()
  message = new GroupChatMessageModel({ votes })
  message.imMessageId = id
  reactions.applyPendingReaction(message)
  expect(counts()).toBe(waiting)
  await wait(1000)
  troubles = []
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await wait(4000)
  expect([sent, counts()]).toEqual(after)
  expect(unsentReactions.all()).toEqual([])
})

test('a reaction that the back end goes on refusing is taken back', async () => {
  show([{ vote_type: '0', count: 1 }])
  held.set(message.imMessageId!, 0)
  await EmojiHelper.saveReaction(0, message.imMessageId!, 'g')
  troubles = [403, 403, 403, 403]
  await tap('love')
  expect(counts()).toBe('1x1')
  await wait(30_000)
  expect([sent, troubles, counts(), await stored()]).toEqual([[], [], '0x1', 0])
})

test('taking back a reaction that never arrived leaves none', async () => {
  troubles = [500]
  await tap('love')
  await wait(700)
  await tap('love')
  await wait(700)
  expect([sent, counts()]).toEqual([[], ''])
})

test('counts that arrive after a tap wait until they are sure to include it', async () => {
  await tap('love')
  expect(reactions.votesAfterEdit(message, [])).toEqual([{ vote_type: '1', count: 1 }])
  await wait(700)
  const both = [{ vote_type: '1', count: 2 }]
  expect(reactions.votesAfterEdit(message, both)).toEqual([{ vote_type: '1', count: 1 }])
  await wait(3100)
  expect(message.votes).toEqual(both)
  expect(reactions.votesAfterEdit(message, undefined)).toBeUndefined()
})

test('tells who has reacted, and remembers what the user did on another phone', async () => {
  await reactions.getUserVote('g', 'm')
  expect(reactions.messageVotes).toEqual([{ username: 'Ana', vote_type: 1 }])
  const late = reactions.getUserVote('g', 'm')
  reactions.clearVoters()
  await late
  expect(reactions.messageVotes).toBeUndefined()
  held.set(message.imMessageId!, 3)
  await reactions.syncGroupVotes('g')
  expect(await stored()).toBe(3)

  held.clear()
  const noAnswer = { statusText: '', headers: new Headers(), text: '' }
  vi.spyOn(locator.find(ApiProvider), 'request').mockResolvedValueOnce(noAnswer)
  await reactions.syncGroupVotes('g')
  expect(await stored()).toBe(3)
  await reactions.syncGroupVotes('g')
  expect(await stored()).toBeUndefined()
})
