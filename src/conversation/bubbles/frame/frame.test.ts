/*
 * Checks how messages are quoted, copied and dated, and which menu actions they offer. The cases
 * on messages build a GroupChatMessageModel from raw fields, with Ann as the sender unless a case
 * names another, and compare the text, thumbnail or actions derived from it. The recall limit and
 * the date formats are checked against a given now, so that their boundaries are exact.
 */
import { beforeAll, expect, test } from 'vitest'
import { S } from '../../../l10n/S'
import { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import type { MessageFields } from '../../../model/message/MessageFields'
import { textToCopy } from '../../../model/message/textToCopy'
import { canRecall, getMessageMenuItems } from './bubbleActions'
import { formatSmartDate } from './formatSmartDate'
import { getQuoteCardContent } from './getQuoteCardContent'

// The copied texts below contain localized sentences, so the English strings must be loaded first.
beforeAll(() => S.load('en'))

const ann = { id: '1', usernick: 'Ann', username: 'ann.b' }
/**
 * The fields of a case are spread last and can therefore replace Ann as the sender.
 */
const preview = (fields: MessageFields) =>
  getQuoteCardContent(new GroupChatMessageModel({ sender_user: ann, ...fields }))
const photo = { attachment_url: '/a.jpg', attachment_type: 1 }
/**
 * The middle item has a title but no content, and the quote is expected to leave it out:
 * 'Book；Pack'.
 */
const tasks = JSON.stringify({ add_task_items: [{ content: 'Book' }, { title: 'x' }, { content: 'Pack' }] })
const deck = { content_type: 2, assistant_action_type: 8, payload: { title: 'Trains' } }

test.each<[string, MessageFields, unknown]>([
  ['a text', { content_type: 1, content: 'hi' }, { sender: 'Ann', text: 'hi' }],
  [
    'a message of a sender with an empty nickname',
    { sender_user: { usernick: '', username: 'b' }, content: 'hi' },
    { sender: '', text: 'hi' },
  ],
  [
    'an answer',
    { sender_user: { id: '0', usernick: 'Zo' }, content: '**Go** _now_' },
    { sender: 'Zo', text: 'Go now' },
  ],
  [
    'a forwarded answer',
    { assistant_action_type: 1, content: '**Go**\n| Day |\n|---|\n| 1 |' },
    { sender: 'Ann', text: 'Go Day · 1' },
  ],
  ['tasks', { content: tasks }, { sender: 'Ann', text: 'Book；Pack' }],
  ['a photo', { content_type: 3, content: 'us', attachments: [photo] }, { kind: 'image', url: '/a.jpg' }],
  [
    'a photo with a thumbnail',
    { content_type: 2, attachments: [{ ...photo, attachment_thumbail_url: '/small.jpg' }] },
    { kind: 'image', url: '/small.jpg' },
  ],
  ['a file', { content_type: 2, attachments: [{ attachment_type: 3 }] }, { kind: 'unknown' }],
  ['slides', { ...deck, content: '{"mode":3}' }, { kind: 'slides' }],
  [
    'slides with a title of their own',
    { ...deck, payload: {}, content: '{"mode":3,"title":"Boats"}' },
    { sender: 'Ann', text: 'Boats', thumbnail: { kind: 'slides' } },
  ],
  [
    'a video',
    { ...deck, content: '{"mode":4,"vtype":"video","link_url":"/f"}' },
    { kind: 'video', url: '/f' },
  ],
  [
    'a shared report',
    { content_type: 6, content: 'Trains' },
    { text: 'Trains', thumbnail: { kind: 'report' } },
  ],
])('quotes %s as $2', (_, fields, expected) => {
  // toEqual ignores properties that are undefined, so rows with a text needn't mention a missing
  // thumbnail.
  const quote = preview(fields)
  // Without a text, only the thumbnail is expected.
  expect('text' in (expected as object) ? quote : quote?.thumbnail).toEqual(expected)
})

const zorvi = { sender_user: { id: '0' } }
/**
 * The index becomes the number in the copied list: '1. Book', then the content on its own line. A
 * task without an index, such as 'Pack' below, gets no number.
 */
const book = { item_index: 1, title: 'Book', content: 'Find a venue' }
const pendingTasks = {
  key: 'view_pending_tasks',
  variables: { total: '1', task_items: JSON.stringify([book]) },
}

test.each<[string, MessageFields, string]>([
  ['a text', { content: '{"a":1}' }, '{"a":1}'],
  [
    'agreed tasks',
    {
      ...zorvi,
      assistant_action_type: 3,
      content: JSON.stringify({ add_task_items: [book, { title: 'Pack' }] }),
    },
    "Okay, I'll summarize the consensus tasks:\n1. Book\nFind a venue\nPack\nDo you want to execute these tasks?",
  ],
  [
    'pending tasks',
    { ...zorvi, assistant_action_type: 12, content: '', translation: pendingTasks },
    'There are currently 1 pending tasks:\n1. Book\nFind a venue\nYou can execute, modify, or remove, how would you like to proceed?',
  ],
  [
    'a shared template',
    { content_type: 8, content: '{"id":7}', payload: { template_name: 'Golden hour' } },
    'Golden hour',
  ],
])('copies the visible text of %s', (_, fields, expected) => {
  expect(textToCopy(new GroupChatMessageModel({ sender_user: ann, ...fields }))).toBe(expected)
})

test('offers the available actions, and allows recalling a message for less than eleven minutes', () => {
  const now = Date.now()
  const messageFrom = (minutesAgo: number, fields: MessageFields = {}) =>
    new GroupChatMessageModel({
      sender_user: ann,
      created_at: new Date(now - minutesAgo * 60_000).toISOString(),
      ...fields,
    })
  // Minutes before now: -5 is a message dated in the future, as can happen when clocks differ.
  // 10.98 minutes are 658,800 ms, just below the limit of 660,000, while exactly 11 minutes reach
  // it and are too late.
  expect([-5, 10.98, 11].map((minutes) => canRecall(messageFrom(minutes), now))).toEqual([true, true, false])
  // An unreadable creation time must not make a message recallable.
  expect(canRecall(messageFrom(0, { created_at: 'soon' }))).toBe(false)

  // Ann has the ID '1', so '1' asks for the menu of one's own message and '2' for that of someone
  // else's. The message is one minute old, well within the recall limit.
  const actionsFor = (userId: string, fields?: MessageFields, isGameRoom = false) =>
    getMessageMenuItems(messageFrom(1, fields), { userId, isGameRoom }).join(' ')
  expect(actionsFor('1')).toBe('copy quote forward recall report')
  expect(actionsFor('2')).toBe('copy quote forward report')
  expect(actionsFor('2', { message_type: 9, content_type: 1 })).toBe('copy quote forward report')
  expect(actionsFor('2', { content_type: 2 })).toBe('quote forward report')
  expect(actionsFor('1', { message_type: 10, content_type: 1, game_info: {} })).toBe('recall report')
  expect(actionsFor('1', {}, true)).toBe('copy')
})

test('leaves out the parts of a date that are the same as today', () => {
  // Months count from zero here, so this is noon on 7 May 2030.
  const now = new Date(2030, 4, 7, 12)
  const format = (...time: [number, number, number, number, number]) =>
    formatSmartDate(new Date(...time).getTime(), now)
  expect(format(2030, 4, 7, 7, 8)).toBe('07:08')
  // Only about twelve hours earlier, but on another calendar day, so the date is shown.
  expect(format(2030, 4, 6, 23, 59)).toBe('05/06 23:59')
  expect(format(2029, 11, 31, 0, 0)).toBe('2029/12/31 00:00')
})
