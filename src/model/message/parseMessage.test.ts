/*
 * Feeds messages made by `testMessage` to `parseMessage` and checks which fields survive. The
 * cases follow the two sources that are told apart: data from the back end is read in full, while
 * data from a member's app is cut down to permitted fields and limited in size. Others cover
 * malformed data, events that aren't messages, markup in streamed answers and the attachment made
 * from the assistant's result.
 */
import { expect, test } from 'vitest'
import { testMessage } from '../testing/testMessage'
import { parseMessage } from './parseMessage'

/**
 * Without `from` the payload counts as the back end's, so all of its fields are read. The `!`
 * suits only payloads that do give a message.
 */
const read = (payload: Record<string, unknown>) => parseMessage(testMessage(payload))!

test('reads the valid fields and leaves out invalid ones', () => {
  let nestedQuotes: Record<string, unknown> = { content: 'end' }
  // Wraps the quote from the inside out, so 'end' lies 1000 levels deep.
  for (let depth = 0; depth < 1000; depth++) nestedQuotes = { content: 'quote', parent: nestedQuotes }
  const message = read({
    id: 7,
    content: { title: 'Trip' },
    message_type: '1',
    content_type: 1,
    sender_user: 'Ana',
    attachments: [{ attachment_url: 'a', id: 42 }, 'no file', null],
    votes: { a: { vote_type: 3, count: 2 }, b: { vote_type: '1', count: 'many' } },
    messageCreateTime: 1700,
    credits_needed: '12.7',
    voice: {},
    game_info: 'chess',
    mention_users: null,
    parent: nestedQuotes,
    payload: {
      id: 42,
      imgs_url: ['x', { url: 'b', width: 1.5 }],
      template_dict: '{"id":"t","name":"Poster"}',
      web_links: {},
    },
  })
  // One bad field must not cost the others. Numbers become text where text is expected (1700 to
  // '1700'), '12.7' is cut to the whole number 12, and list entries that aren't objects are
  // dropped. The text '1' isn't accepted as a `message_type`.
  expect(message).toMatchObject({
    id: undefined,
    content: '{"title":"Trip"}',
    message_type: undefined,
    content_type: 1,
    sender_user: undefined,
    attachments: [{ attachment_url: 'a' }],
    votes: [{ vote_type: '3', count: 2 }, { vote_type: '1' }],
    messageCreateTime: '1700',
    credits_needed: 12,
    voice: undefined,
    game_info: undefined,
    payload: { id: '42', imgs_url: [{ url: 'b' }], template_dict: { templateId: 't', name: 'Poster' } },
  })
  // Only the direct quote is kept; the quotes inside it are left out, however many there are.
  expect([message.parent?.content, message.parent?.parent]).toEqual(['quote', undefined])
  // Votes come either as a map of votes, as above, or as a single vote, which becomes a list of
  // one.
  expect(read({ votes: { vote_type: 'love', count: 1 } }).votes).toEqual([{ vote_type: 'love', count: 1 }])
  // JSON inside a field may be broken by itself: the template is lost, but the title next to it
  // stays.
  expect(read({ payload: { template_dict: '{"id"', title: 'kept' } }).payload).toEqual({ title: 'kept' })
})

// The first three have no JSON object to read, the last two an event that isn't accepted, either
// at all or from a member.
test.each([
  ['no JSON', testMessage({}, { body: { event: 'group_chat', params: { app_data: '{' } } })],
  ['a list', testMessage({}, { body: { event: 'group_chat', params: { app_data: '[]' } } })],
  ['nothing', testMessage({}, { body: { event: 'group_chat', params: {} } })],
  ['a call', testMessage({ content: '' }, { event: 'rtc_group_invite' })],
  ["a member's notice", testMessage({ content: '' }, { event: 'group_custom_noti', from: 'zorvi_user_ana' })],
])('%s is not read as a message', (_, message) => {
  expect(parseMessage(message)).toBeUndefined()
})

test('removes the markup at the start of an answer while it is streaming', () => {
  const content = '「to: Ana」 Hello 「you」'
  expect(read({ content, streaming_type: 0 }).content).toBe('Hello 「you」')
  // The same text stays as it is with another `streaming_type`, so the removal depends on both the
  // type and the position of the markup.
  expect(read({ content, streaming_type: 1 }).content).toBe(content)
  expect(read({ content: 'Hello 「you」', streaming_type: 0 }).content).toBe('Hello 「you」')
})

test("a member's app can't send messages as somebody else, and can't set the back end's fields", () => {
  // Apart from `content` and the payload's `title`, each of these values has to be dropped or
  // replaced.
  const forged = {
    id: 'of another message',
    content: 'I am the assistant',
    message_type: 3,
    assistant_action_type: 11,
    notification_type: 'zorvi_updated',
    translation: { key: 'game_error' },
    loading_status: 1,
    executor_id: 'ben',
    votes: [{ vote_type: '1', count: 99 }],
    payload: { event_key: 'tencent_game_message', title: 'kept' },
  }
  // The empty id needs a case of its own: every text ends with an empty text, so a comparison of
  // endings alone would accept it.
  for (const sender_user of [{ id: '0', username: 'Zorvi' }, { id: 'ben' }, { id: '' }, undefined]) {
    const message = parseMessage(testMessage({ ...forged, sender_user }, { from: 'zorvi_user_ana' }))!
    expect(message.sender_user).toEqual({ id: 'ana' })
    // Type 3 isn't open to members and becomes 1. In the payload only `event_key` is cleared.
    expect(message.toJson()).toMatchObject({
      id: null,
      content: 'I am the assistant',
      message_type: 1,
      assistant_action_type: null,
      notification_type: null,
      votes: null,
      payload: { event_key: null, title: 'kept' },
    })
    expect([message.translation, message.loading_status, message.executor_id]).toEqual([
      undefined,
      0,
      undefined,
    ])
  }
  const sender_user = { id: 'ana', username: 'Ana' }
  // 27 is a type that only newer versions know.
  for (const message_type of [5, 27]) {
    const message = parseMessage(
      testMessage({ ...forged, sender_user, message_type }, { from: 'zorvi_user_ana' }),
    )
    // With the matching id the sender is kept as sent, including the name, and both message types
    // pass unchanged.
    expect(message).toMatchObject({ sender_user, message_type })
  }
})

test('limits the size of messages from members, but not from the back end', () => {
  // Both sizes lie above the limits for members, 200,000 characters and 500 attachments.
  const longMessage = {
    content: 'x'.repeat(300_000),
    attachments: Array.from({ length: 600 }, (_, index) => ({ id: `${index}` })),
  }
  const sizes = (from?: string) => {
    const { content, attachments } = parseMessage(testMessage(longMessage, { from }))!
    return [content.length, attachments?.length]
  }
  expect(sizes()).toEqual([300_000, 600])
  expect(sizes('zorvi_user_ana')).toEqual([200_000, 500])
  // 90,000 lists inside each other, which code that calls itself for each level could fail on with
  // a stack overflow.
  const app_customexts = `{"content":${'['.repeat(90_000)}${']'.repeat(90_000)}}`
  const deeplyNested = testMessage({}, { body: { event: 'group_chat', params: { app_customexts } } })
  // The message must still be parsed, with its deep content cut short: an undefined length would
  // fail here as well.
  expect(parseMessage(deeplyNested)?.content.length).toBeLessThan(100)
})

test('adds the assistant’s result to the attachments', () => {
  // The back end sends the result as JSON in the message's text, so the test does the same.
  const product = { conversation_id: 'c', mode: 4, link_url: 'film', vtype: 'video', cover: 'still' }
  const message = read({
    assistant_action_type: 8,
    content_type: 2,
    content: JSON.stringify(product),
    payload: { title: 'A film' },
  })
  expect(message.productType).toBe('zorviTextAndFile')
  // The title comes from the payload, as the product has none, and the numeric mode turns into
  // text.
  expect(message.attachments).toEqual([
    {
      attachment_url: 'film',
      attachment_thumbail_url: 'still',
      attachment_type: 101,
      id: 'c',
      title: 'A film',
      mode: '4',
    },
  ])
  // Text that holds no product leaves the message without an attachment instead of failing.
  const broken = read({ assistant_action_type: 8, content_type: 2, content: 'no JSON' })
  expect([broken.productType, broken.attachments]).toEqual(['none', undefined])
})
