/*
 * Checks the one-line preview of a chat's last message, and the time shown beside it. Each message
 * row goes through `testMessage` to `lastedContent`, and `previewOf` folds the two returned fields
 * into one string to compare. The time tests replace the clock, because `formatTimeOrDate`
 * compares its input with the current day. The signed-in user, the English strings and the service
 * locator are shared by all tests here, so a test that changes one of them has to put it back.
 */
import { autorun } from 'mobx'
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { locator } from '../../../core/ServiceLocator'
import { signInTestUser } from '../../../core/testing/signInTestUser'
import { S } from '../../../l10n/S'
import { testMessage } from '../../../model/testing/testMessage'
import { ContactPersonDatabaseController } from '../../../user/ContactPersonDatabaseController'
import { formatTimeOrDate } from './formatTimeOrDate'
import { lastedContent } from './lastedContent'

// The expected texts are English, for example "Image" and "Game Ended", so the strings have to be
// loaded before the first test runs.
beforeAll(async () => {
  signInTestUser('1001')
  await S.load('en')
})
// Runs even when an expectation has failed, so a fixed clock can't leak into the next test.
afterEach(() => void vi.useRealTimers())

/**
 * Has both names, so that "Ann:" in an expected text proves that `usernick` wins over `username`.
 */
const ann = { id: '7', username: 'ann', usernick: 'Ann' }
/**
 * Leaves out an empty field before joining: "Ann:" and "Hi" give "Ann: Hi", while an empty sender
 * gives "Hi" without a space in front.
 */
const previewOf = (message: Parameters<typeof lastedContent>[0]) =>
  Object.values(lastedContent(message)).filter(Boolean).join(' ')
const statusJson = (items: object) => JSON.stringify(items)

// Each row holds a description, the fields that differ from a plain text by Ann, and the expected
// preview. In the title, `$2` counts from zero and so names the expected preview.
test.each([
  ['a text', { content: 'Hi' }, 'Ann: Hi'],
  ['a message without a sender', { content: 'Hi', sender_user: undefined }, 'Hi'],
  ['a sender named "null"', { content: 'Hi', sender_user: { id: '7', username: 'null' } }, 'Hi'],
  [
    'an answer by the assistant',
    { content: '**Hi**', sender_user: { id: '0', username: 'Zorvi' } },
    'Zorvi: Hi',
  ],
  [
    'an answer that is still streaming',
    { content: 'See **[the ma', streaming_type: 0, sender_user: { id: '0', username: 'Zorvi' } },
    'Zorvi: See the ma',
  ],
  ['a message by a game character', { content: 'Hi', sender_npc: { name: 'Nemo' } }, 'Nemo: Hi'],
  [
    'changed tasks',
    { message_type: 4, content: statusJson({ update_task_items: [{ title: 'Book' }, { title: 'Pack' }] }) },
    'Ann: Book',
  ],
  [
    'a list of tasks that can’t be read',
    { message_type: 4, content: '{"add_task_items":1}' },
    'Ann: {"add_task_items":1}',
  ],
  [
    'forwarded tasks',
    {
      message_type: 8,
      assistant_action_type: 3,
      content: statusJson({ add_task_items: [{ title: 'Book' }] }),
    },
    'Ann: Book',
  ],
  [
    'an empty list of tasks',
    { message_type: 4, content: statusJson({ add_task_items: [] }), payload: { title: 'Trip' } },
    'Ann: Trip',
  ],
  ['an answer in JSON', { message_type: 4, content: '{"a":1}' }, 'Ann: {"a":1}'],
  ['a template', { content: 'x', assistant_action_type: 18 }, 'Ann: Filters'],
  ['a forwarded template', { content: 'x', message_type: 8, assistant_action_type: 19 }, 'Ann: Forward'],
  ['a game card', { content: 'x', game_info: { game: { game_name: 'Heist' } } }, 'Ann: Heist'],
  ['a product', { content_type: 2, content: '{"vtype":"video"}' }, 'Ann: Video'],
  ['a report card without a text', { content_type: 6 }, 'Ann: Share'],
  ['a photo', { content_type: 2, attachments: [{ attachment_type: 1 }] }, 'Ann: Image'],
  ['an audio file', { content_type: 2, attachments: [{ attachment_type: 2 }] }, 'Ann: Video'],
  ['a file', { content_type: 2, attachments: [{ attachment_type: 3, file_name: 'a.pdf' }] }, 'Ann: a.pdf'],
  ['a file without a name', { content_type: 2, attachments: [{ attachment_type: 3 }] }, 'Ann: File'],
  ['a task that was confirmed', { content: 'Yes', assistant_action_type: 41 }, ''],
  ['the end of a game', { notification_type: 'game_finished', assistant_action_type: 41 }, 'Game Ended'],
  ['a notice', { message_type: 3, translation: { key: 'voice_call_ended' } }, 'Voice call ended'],
  [
    'a finished report',
    { assistant_action_type: 8, content_type: 2, content: '{"mode":6,"vtype":"file","title":"Trains"}' },
    'Ann: Trains',
  ],
  [
    'a forwarded report',
    { message_type: 8, assistant_action_type: 8, content_type: 2, content: '{"mode":6,"title":"Trains"}' },
    'Ann: Forward',
  ],
  ['a forwarded report card', { message_type: 8, content_type: 6, content: 'Trains' }, 'Ann: Trains'],
  [
    'a message from a newer version',
    { content_type: 77, content: 'x' },
    'This message requires the latest version.',
  ],
])('shows $2 for %s', (_, fields, expected) => {
  // The row's fields come last, so they replace the defaults. An explicit `sender_user: undefined`
  // therefore removes Ann, which leaving the field out wouldn't do.
  const message = testMessage({ message_type: 1, content_type: 1, sender_user: ann, ...fields })
  expect(previewOf(message)).toBe(expected)
})

test('shows a contact by the name that the user has given them', () => {
  // The other tests run without this controller, and `senderLabel` then falls back to the names in
  // the message.
  const contacts = locator.put(ContactPersonDatabaseController, () => new ContactPersonDatabaseController())
  // The key is Ann's id. Her message still carries the nickname "Ann", so "Sis:" shows that the
  // remark name comes first.
  contacts.remarkNames = new Map([['7', 'Sis']])
  expect(previewOf(testMessage({ message_type: 1, content_type: 1, sender_user: ann, content: 'Hi' }))).toBe(
    'Sis: Hi',
  )
  // Unregisters the controller, or Ann would stay "Sis" for whatever runs after this test.
  locator.delete(ContactPersonDatabaseController)
})

test('shows nothing if there is no message, or only an event', () => {
  expect(previewOf(undefined)).toBe('')
  // Only the body is swapped, after the message was built, so the envelope around it is still that
  // of a normal message.
  expect(previewOf({ ...testMessage({}), body: { event: 'group_chat', params: {} } })).toBe('')
})

// Months count from zero, so 5 is June. With the clock at noon on 10 June 2030, 23:59 on 9 June is
// "yesterday" although only about twelve hours have passed: the calendar day decides. The text
// without an offset is read as local time, and so gives 08:00 in any zone.
test.each([
  [new Date(2030, 5, 10, 9, 5).getTime(), '09:05'],
  [new Date(2030, 5, 9, 23, 59).getTime(), 'yesterday'],
  [new Date(2030, 2, 3).getTime(), '03/03'],
  [new Date(2029, 11, 31).getTime(), '2029/12/31'],
  ['2030-06-10T08:00:00', '08:00'],
  ['soon', ''],
  [undefined, ''],
])('formats the time %s as $1', (time, expected) => {
  vi.useFakeTimers({ now: new Date(2030, 5, 10, 12) })
  expect(formatTimeOrDate(time)).toBe(expected)
})

test('updates the displayed time when the time zone changes and when the next day begins', () => {
  // Must come before the dates below, because `new Date(2030, 5, 10, 22, 30)` is read in the zone
  // that is set at that moment.
  vi.stubEnv('TZ', 'Europe/Lisbon')
  vi.useFakeTimers({ now: new Date(2030, 5, 10, 22, 30) })
  vi.stubGlobal('document', new EventTarget())
  const shown: string[] = []
  // The message is from 20:00 UTC, which is 21:00 in Lisbon in summer. The autorun pushes once
  // right away, and again when something observable that it has read changes.
  const stop = autorun(() => void shown.push(formatTimeOrDate(Date.UTC(2030, 5, 10, 20))))
  vi.stubEnv('TZ', 'Europe/Paris')
  // In Paris it is now 23:30, so 40 minutes lead to 00:10 on the next day. In Lisbon it would
  // still be 23:10 on the same day.
  vi.advanceTimersByTime(40 * 60_000)
  // Exactly three entries: the first run, the new zone and the new day, with no needless run in
  // between.
  expect(shown).toEqual(['21:00', '22:00', 'yesterday'])
  // Ends the autorun before the zone is restored, so that it can't react to that.
  stop()
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
})
