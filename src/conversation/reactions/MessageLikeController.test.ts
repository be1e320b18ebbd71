/*
 * Follows a reaction from the tap to the back end: the counts shown at once, the debounced
 * request, its retries, and what survives a restart. A fake back end toggles reactions and fails
 * as `failures` dictates, while `sent` records the toggles that reached it. Each test gets a new
 * controller and message, but all share one database. Timeouts are faked, so tests tap, advance
 * the clock, and then compare requests, counts and stored reactions.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { ApiProvider } from '../../core/ApiProvider'
import { eventBus } from '../../core/EventBus'
import { NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { locator } from '../../core/ServiceLocator'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { openTestDatabase } from '../../database/testing/testDatabase'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { getOwnReactionsInGroup, getReactions, toggleReaction } from '../../model/message/messageEndpoints'
import type { Vote } from '../../model/message/Vote'
import { EmojiHelper, type ReactionKey } from './EmojiHelper'
import { MessageLikeController } from './MessageLikeController'
import { unsentReactions } from './unsentReactions'

let reactions: MessageLikeController
let message: GroupChatMessageModel
/**
 * Not reset between tests, because they share a database in which reactions are stored by message
 * id.
 */
let lastId = 0
/** The fake back end's reactions of the user, by message id. Sending the same one again removes it. */
const serverReactions = new Map<string, number>()
let sent: string[]
/**
 * How the next requests fail: with this status code, with 0 for no connection, or "lost" if only the response gets
 * lost.
 */
let failures: (number | 'lost')[]

const ownVotes = () => ({
  data: [...serverReactions].map(([message_id, emojiId]) => ({ message_id, vote_type: String(emojiId) })),
})

/**
 * Uses up one entry of `failures` per toggle, and succeeds once none are left. A number fails
 * before anything changes, while "lost" toggles first and then fails. Loading the user's own
 * reactions ignores `failures`, so that works even "offline".
 */
function handleToggle({ third_message_id: id, vote_type }: { third_message_id: string; vote_type: string }) {
  const failure = failures.shift()
  if (typeof failure === 'number') return new ErrorResponse(failure)
  sent.push(vote_type)
  if (serverReactions.get(id) === Number(vote_type)) serverReactions.delete(id)
  else serverReactions.set(id, Number(vote_type))
  return failure === 'lost' ? new ErrorResponse() : { success: true }
}

const voters = [{ username: 'Ana', vote_type: 1 }, { username: 'Ben', vote_type: -1 }, { vote_type: '2' }]

beforeAll(async () => {
  await openTestDatabase()
  fakeBackend(
    [getOwnReactionsInGroup, ownVotes],
    [getReactions, () => ({ data: { message_votes: voters } })],
    [toggleReaction, handleToggle],
  )
})
beforeEach(() => {
  signInTestUser('ana')
  // `onInit` would load reactions left over from the previous test and send them again.
  for (const [id] of unsentReactions.all()) unsentReactions.remove(id)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  reactions = new MessageLikeController()
  reactions.onInit()
  serverReactions.clear()
  sent = []
  failures = []
  createMessage()
})
afterEach(() => {
  // Has to come first, while `clearTimeout` is still the fake one that the pending timeouts belong
  // to.
  reactions.onClose()
  vi.useRealTimers()
})

function createMessage(votes?: Vote[]) {
  message = new GroupChatMessageModel({ votes })
  message.imMessageId = `m${++lastId}`
}

/**
 * Gives requests and database calls real time to finish. This needs `setImmediate`, which is
 * therefore not faked.
 */
const settle = () => new Promise((resolve) => setImmediate(() => setImmediate(resolve)))
const tap = async (...emojis: ReactionKey[]) => {
  for (const emoji of emojis) await reactions.messageVote(message, 'g', emoji)
}
/** 700 ms are enough to send a reaction, and 4000 ms until received counts are shown again. */
const advance = async (time: number) => {
  // Small steps, so that timeouts set after a response start at about the right time. In one jump
  // of 4000 ms, the response to a request sent at 600 ms might be handled only at the end, and a
  // 3000 ms follow-up would be missed.
  for (let elapsed = 0; elapsed < time; elapsed += 100) {
    await vi.advanceTimersByTimeAsync(100)
    await settle()
  }
}
const counts = () => message.votes?.map(({ vote_type, count }) => `${vote_type}x${count}`).join(' ')
const stored = () => EmojiHelper.getSelectedIndexFromIsar(message.imMessageId!, 'g')

test.each<[string, ReactionKey[], string[], string]>([
  ['one emoji', ['love'], ['1'], '1x1'],
  ['a changed choice', ['love', 'likes'], ['0'], '0x1'],
  ['a removed reaction', ['love', 'love'], [], ''],
])('%s: sends only the final choice, $2', async (_, taps, expected, shown) => {
  await tap(...taps)
  expect(counts()).toBe(shown)
  await advance(700)
  expect(sent).toEqual(expected)
})

test('changing a reaction and then removing it leaves none, neither here nor on the back end', async () => {
  createMessage([{ vote_type: 'love', count: 2 }])
  serverReactions.set(message.imMessageId!, 1)
  await EmojiHelper.saveReaction(1, message.imMessageId!, 'g')
  // One of the two votes for 1 is the user's. The first tap moves it to 0, and the second removes
  // it. The back end still has 1, so the only request repeats 1 to toggle it off.
  await tap('likes', 'likes')
  expect(counts()).toBe('1x1')
  await advance(700)
  expect([sent, serverReactions.size, await stored()]).toEqual([['1'], 0, undefined])
})

test('ignores a stored reaction that was removed on another device', async () => {
  createMessage([{ vote_type: '0', count: 1 }])
  await EmojiHelper.saveReaction(1, message.imMessageId!, 'g')
  await tap('love')
  expect(counts()).toBe('0x1 1x1')
})

test('sends a change made during a request once the request is done', async () => {
  await tap('love')
  // Starts the request at 600 ms but doesn't call `settle`, so it is still open during the next
  // tap. `scheduleSend` then does nothing, and `send` schedules the second change afterwards.
  await vi.advanceTimersByTimeAsync(600)
  await tap('were_sad')
  await advance(700)
  expect([sent, counts()]).toEqual([['1', '4'], '4x1'])
})

test.each<[string, number | 'lost']>([
  ['did not arrive', 500],
  ['arrived, but whose response got lost', 'lost'],
])('retries a reaction that %s, without toggling it off', async (_, failure) => {
  failures = [failure]
  const [first, next] = [message, new GroupChatMessageModel({})]
  next.imMessageId = 'next'
  await tap('love')
  // The request fails at 600 ms, and the retry 3000 ms later first asks what the back end has.
  // After the 500 that is nothing, so 1 is sent again. After the lost response it is already 1, so
  // nothing is sent.
  await advance(4000)
  await reactions.messageVote(next, 'g', 'likes')
  await advance(1500)
  expect([...serverReactions].sort()).toEqual([
    [first.imMessageId, 1],
    ['next', 0],
  ])
})

test('retries with the same idempotency key, and uses a new one for each new change', async () => {
  const request = vi.spyOn(locator.find(ApiProvider), 'request')
  failures = [500]
  await tap('love')
  await advance(4000)
  // Removes the reaction and adds it again. The last change equals the first one, but is compared
  // only with the removal before it, so it gets a new key, too.
  for (const _ of [1, 2]) {
    await tap('love')
    await advance(700)
  }
  const votes = request.mock.calls.filter(([, path]) => path === toggleReaction.path)
  const [first, repeated, ...others] = votes.map(([, , , options]) => options?.idempotencyKey)
  expect(first).toEqual(expect.any(String))
  expect([repeated, new Set([first, ...others]).size]).toEqual([first, 3])
})

test('retries a failed reaction after a few seconds, and immediately after a reconnect', async () => {
  failures = [500, 0, 0]
  await tap('love')
  await advance(5000)
  expect([sent, failures]).toEqual([[], [0]])
  // The unsent reaction also shows when the conversation is opened again.
  message = new GroupChatMessageModel({ votes: [{ vote_type: '1', count: 1 }] })
  message.imMessageId = `m${lastId}`
  reactions.applyPendingReaction(message)
  expect(counts()).toBe('1x2')
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await advance(100)
  expect([sent, failures]).toEqual([[], []])
  // The reconnect set the failure count back to 1, and the failed attempt raised it to 2, so the
  // retry comes after 6000 ms. Without the reset, it would take 12,000 ms.
  await advance(6500)
  expect([sent, counts()]).toEqual([['1'], '1x2'])
})

test.each<[string, number | undefined, ReactionKey[], string, [sent: string[], shown: string]]>([
  ['added', undefined, ['love'], '1x1', [['1'], '1x1']],
  ['added and removed', undefined, ['love', 'love'], '', [[], '']],
  ['changed', 1, ['were_sad'], '4x1', [['4'], '4x1']],
  ['removed and added again', 1, ['love', 'love'], '1x1', [[], '1x1']],
  ['removed', 1, ['love'], '', [['1'], '']],
])(
  'remembers across an app restart that a reaction was %s offline',
  async (_, before, taps, shownOffline, expected) => {
    const votes = before === undefined ? [] : [{ vote_type: String(before), count: 1 }]
    createMessage(votes)
    const id = message.imMessageId!
    if (before !== undefined) serverReactions.set(id, before)
    await EmojiHelper.saveReaction(before, id, 'g')
    failures = [0, 0]
    for (const emoji of taps) {
      await tap(emoji)
      await advance(700)
    }
    reactions.onClose()

    // Makes the first attempt after the restart fail, so that the reconnect below has something to
    // retry. If the reaction was already settled before the restart, nothing is sent and this
    // stays unused.
    failures = [0]
    reactions = new MessageLikeController()
    reactions.onInit()
    message = new GroupChatMessageModel({ votes })
    message.imMessageId = id
    reactions.applyPendingReaction(message)
    expect(counts()).toBe(shownOffline)
    await advance(1000)
    failures = []
    eventBus.fire(new NetworkStatusEvent(['wifi']))
    await advance(4000)
    expect([sent, counts()]).toEqual(expected)
    expect(unsentReactions.all()).toEqual([])
  },
)

test('restores the previous reaction after the back end has rejected the new one four times', async () => {
  createMessage([{ vote_type: '0', count: 1 }])
  serverReactions.set(message.imMessageId!, 0)
  await EmojiHelper.saveReaction(0, message.imMessageId!, 'g')
  failures = [403, 403, 403, 403]
  await tap('love')
  expect(counts()).toBe('1x1')
  // The attempts fail after about 0.6, 3.6, 9.6 and 21.6 s, because the delay doubles each time.
  // The fourth failure exceeds `maxRetries`, which triggers the rollback.
  await advance(30_000)
  expect([sent, failures, counts(), await stored()]).toEqual([[], [], '0x1', 0])
})

test('removing a reaction that never arrived sends nothing', async () => {
  failures = [500]
  await tap('love')
  await advance(700)
  await tap('love')
  await advance(700)
  expect([sent, counts()]).toEqual([[], ''])
})

test('after a tap, shows received counts only once they are sure to include it', async () => {
  await tap('love')
  expect(reactions.votesAfterEdit(message, [])).toEqual([{ vote_type: '1', count: 1 }])
  await advance(700)
  const both = [{ vote_type: '1', count: 2 }]
  expect(reactions.votesAfterEdit(message, both)).toEqual([{ vote_type: '1', count: 1 }])
  // The reaction was sent at 600 ms and stays pending for 3000 ms more. At 3800 ms, the counts
  // that were held back have replaced the shown ones.
  await advance(3100)
  expect(message.votes).toEqual(both)
  expect(reactions.votesAfterEdit(message, undefined)).toBeUndefined()
})

test('loads who has reacted, unless the list was closed in the meantime', async () => {
  await reactions.getUserVote('g', 'm')
  expect(reactions.messageVotes).toEqual([{ username: 'Ana', vote_type: 1 }])
  const late = reactions.getUserVote('g', 'm')
  reactions.clearVoters()
  await late
  expect(reactions.messageVotes).toBeUndefined()
})

test('a sync stores reactions changed on another device, and keeps them if there is no response', async () => {
  serverReactions.set(message.imMessageId!, 3)
  await reactions.syncGroupVotes('g')
  expect(await stored()).toBe(3)

  serverReactions.clear()
  // Without data, the sync ends early and changes nothing. An empty list, as in the last sync,
  // means that the user has no reactions, so the stored one is removed.
  const noResponse = { statusText: '', headers: new Headers(), text: '' }
  vi.spyOn(locator.find(ApiProvider), 'request').mockResolvedValueOnce(noResponse)
  await reactions.syncGroupVotes('g')
  expect(await stored()).toBe(3)
  await reactions.syncGroupVotes('g')
  expect(await stored()).toBeUndefined()
})
