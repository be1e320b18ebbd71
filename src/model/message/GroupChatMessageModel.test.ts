/*
 * Checks how a message reacts to edits, what it serializes and what it derives from its fields.
 * Each message is built directly from back-end fields, without a conversation around it. A user is
 * signed in before each test, because `mentionMe` compares ids with that user's. The timeout test
 * replaces the clock, so real timers are restored after each test.
 */
import { autorun } from 'mobx'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { GroupChatMessageModel } from './GroupChatMessageModel'

beforeEach(() => signInTestUser('ana'))
afterEach(() => vi.useRealTimers())

test('an edit only notifies observers of the changed field', () => {
  const fields = {
    content: 'Once',
    sender_user: { id: '0', username: 'Zorvi' },
    votes: [{ vote_type: '1', count: 1 }],
    parent: { id: 'question', content: 'A story?' },
  }
  const message = new GroupChatMessageModel(fields)
  const notified: string[] = []
  autorun(() => notified.push(`name ${message.sender_user?.username}`))
  autorun(() => notified.push(`text ${message.content}`))
  autorun(() => notified.push(`votes ${message.votes?.length}`))
  autorun(() => notified.push(`quote ${message.parent?.content}`))
  // `autorun` also runs once when it is created, so those first entries are dropped.
  notified.length = 0

  // The clone holds equal values in new objects, so a comparison by identity would notify all four
  // observers.
  message.updateFrom(new GroupChatMessageModel({ ...structuredClone(fields), content: 'Once upon' }))
  expect(notified).toEqual(['text Once upon'])
  message.updateFrom(new GroupChatMessageModel({ ...fields, content: 'Once upon', votes: [] }))
  expect(notified.slice(1)).toEqual(['votes 0'])
})

test('serializes all fields that the app may send, but none that only the back end may set', () => {
  const json = new GroupChatMessageModel({
    id: 'm',
    content: 'Hi',
    translation: { key: 'game_error' },
    loading_status: 1,
    time: 3,
    attachments: [{ attachment_url: 'a', mode: '4' }],
    payload: { title: 'T', web_links: [], output_params: { generated_images: [] } },
    parent: { content: 'Quote', timezone: 'utc' },
  }).toJson()
  // Unset fields such as `lang` are written as null and count too.
  expect(Object.keys(json)).toHaveLength(30)
  expect(Object.keys(json).slice(0, 4)).toEqual(['attachments', 'mention_users', 'votes', 'content'])
  expect(json).toMatchObject({ id: 'm', lang: null, parent: { content: 'Quote', id: null } })
  expect(json.attachments).toEqual([expect.not.objectContaining({ mode: '4' })])
  expect(json.payload).toMatchObject({ title: 'T', output_params: { generated_images: [] }, id: null })
})

// `mention_user` takes precedence over the list, so the fourth case is false although the list
// contains the signed-in user.
test.each([
  [5, { mention_users: [{ id: 'ben' }, { id: 'ana' }] }, true],
  [6, { mention_user: { id: 'ana' } }, true],
  [2, { mention_users: [{ id: 'ana' }] }, true],
  [5, { mention_user: { id: 'ben' }, mention_users: [{ id: 'ana' }] }, false],
  [1, { mention_users: [{ id: 'ana' }] }, false],
  [5, {}, false],
])('a message of type %i with %o mentions me: %s', (message_type, mentions, expected) => {
  expect(new GroupChatMessageModel({ message_type, ...mentions }).mentionMe).toBe(expected)
})

test('the loading indicator times out after five minutes', () => {
  vi.useFakeTimers({ now: Date.parse('2030-01-01T10:05:00Z') })
  const isTimeout = (created_at?: string, timezone?: string) =>
    new GroupChatMessageModel({ created_at, timezone }).zorviLoadingStatusIsTimeout
  expect(isTimeout('2030-01-01T10:00:00Z')).toBe(true)
  // Minutes are truncated, so 4:59 counts as 4 and stays below the limit of 5.
  expect(isTimeout('2030-01-01T10:00:01Z')).toBe(false)
  // Text without a zone is read as UTC if `timezone` says so, in upper or lower case. As local
  // time in a zone ahead of UTC, it would seem hours old.
  expect(isTimeout('2030-01-01T10:00:01', 'UTC')).toBe(false)
  expect([isTimeout(), isTimeout('soon')]).toEqual([false, false])
})

test('measures the time since the previous message by the service’s clock, or else by the senders’', () => {
  const messageAt = (imServerTime: number | undefined, created_at: string) =>
    Object.assign(new GroupChatMessageModel({ created_at }), { imServerTime })
  const first = messageAt(1_000_000, '2030-01-02T10:00:00Z')
  const gap = (message: GroupChatMessageModel, previous?: GroupChatMessageModel) => {
    message.updateTimeGap(previous)
    return message.timeGapMinutes
  }
  expect(gap(first)).toBe(5)
  // The service's times win although the senders' are a day apart, and 4.9 minutes truncate to 4.
  expect(gap(messageAt(1_000_000 + 4.9 * 60_000, '2030-01-01T10:00:00Z'), first)).toBe(4)
  // One message lacks the service's time, so both use `created_at` rather than mixing two clocks:
  // 7.5 minutes give 7.
  expect(gap(messageAt(undefined, '2030-01-02T10:07:30Z'), first)).toBe(7)
  expect(gap(messageAt(undefined, 'unreadable'), first)).toBe(0)
})
