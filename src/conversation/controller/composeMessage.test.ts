/*
 * Turns drafts into messages and checks their JSON form, where fields without a value appear as
 * null. A table covers how text, files, mentions and a quote decide the two type codes; the other
 * tests look at blank drafts, attachments and what a quote keeps. Sender and group are the same
 * throughout, so only the draft, the quoted message and the kind of group vary.
 */
import { expect, test } from 'vitest'
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { MessageUploadModel } from '../../model/message/MessageUploadModel'
import { type ComposerContent, composeMessage } from './composeMessage'

const ana = { id: 'ana', username: 'Ana' }
const ben = { id: 'ben', name: 'Ben' }
/**
 * The id makes this the assistant; the name plays no part in the choice of type.
 */
const zorvi = { id: '0', name: 'Zorvi' }
const photo: MessageUploadModel = {
  path: 'local:1/a.png',
  name: 'a.png',
  mimeType: 'image/png',
  status: 'success',
  fileUrl: 'https://a',
  thumbnailUrl: 'https://b',
  size: 3,
}

const compose = (draft: ComposerContent, quoted?: GroupChatMessageModel, isZorviGroup = false) =>
  composeMessage(draft, quoted, ana, { imGroupId: 'g', isZorviGroup })?.toJson()

/**
 * The codes are written as numbers, so a changed enum value makes a test fail.
 */
type Expected = { message_type: number; content_type: number }

// Where several types fit, a reply comes before a mention of the assistant, and that before a
// mention of a member. The last row meets both conditions for the assistant and still expects a
// reply.
test.each<
  [title: string, draft: ComposerContent, isReply: boolean, isZorviGroup: boolean, expected: Expected]
>([
  ['sends text as a plain message', { text: 'hi' }, false, false, { message_type: 1, content_type: 1 }],
  [
    'sends a photo as a file message',
    { text: ' ', files: [photo] },
    false,
    false,
    { message_type: 1, content_type: 2 },
  ],
  [
    'sends text and a photo in one message',
    { text: 'hi', files: [photo] },
    false,
    false,
    { message_type: 1, content_type: 3 },
  ],
  [
    'marks a message that mentions a member',
    { text: 'hi', mentions: [ben] },
    false,
    false,
    { message_type: 5, content_type: 1 },
  ],
  [
    'marks a message that mentions the assistant',
    { text: 'hi', mentions: [ben, zorvi] },
    false,
    false,
    { message_type: 6, content_type: 1 },
  ],
  [
    'marks every message in a private chat with the assistant',
    { text: 'hi' },
    false,
    true,
    { message_type: 6, content_type: 1 },
  ],
  [
    'marks a reply, even if it mentions the assistant',
    { text: 'hi', mentions: [zorvi] },
    true,
    true,
    { message_type: 2, content_type: 1 },
  ],
])('%s', (_, draft, isReply, isZorviGroup, expected) => {
  // The quoted message has another group id than the recipient, which must not change where the
  // new one goes.
  const quoted = isReply ? new GroupChatMessageModel({ id: 'q', group_id: 'b' }) : undefined
  const json = compose(draft, quoted, isZorviGroup)
  expect(json).toMatchObject({ ...expected, sender_user: ana, version: '2.0', third_chat_group_id: 'g' })
  expect(json?.created_at).toMatch(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}$/)
  // A date and time without a zone is parsed as local time, so a UTC value would be off by the
  // zone's offset.
  expect(Math.abs(Date.parse(json?.created_at as string) - Date.now())).toBeLessThan(5000)
  // With -4 digits, the difference may be up to 5000 ms, half of 10 to the power of 4.
  expect(Number(json?.messageCreateTime)).toBeCloseTo(Date.now(), -4)
})

test('returns no message for blank text', () => {
  expect(compose({ text: ' \n' })).toBeUndefined()
})

test('describes a photo by its URLs, name and size', () => {
  expect(compose({ text: '', files: [photo] })).toMatchObject({
    content: '',
    mention_users: null,
    attachments: [
      {
        attachment_url: 'https://a',
        attachment_thumbail_url: 'https://b',
        attachment_type: 1,
        file_name: 'a.png',
        size: 3,
      },
    ],
  })
})

test('a quote contains only what its preview needs, without the private nickname', () => {
  // Both a payload and content are set, so each case shows which one is dropped. Of the
  // attachments, type 101 loses its type and thumbnail, while type 1, an image, keeps them.
  const fields = {
    id: 'q',
    sender_user: { id: 'ben', username: 'Ben', user_remark: 'Bear' },
    content: 'film',
    content_type: 2,
    payload: { title: 'T' },
    attachments: [
      { attachment_url: 'a', attachment_thumbail_url: 'b', attachment_type: 101, title: 'A' },
      { attachment_url: 'c', attachment_thumbail_url: 'd', attachment_type: 1 },
    ],
  }
  const quote = (action: number) =>
    compose({ text: 'x' }, new GroupChatMessageModel({ ...fields, assistant_action_type: action }))?.parent
  expect(quote(GroupAssistantActionType.generateThingEnd)).toMatchObject({
    id: 'q',
    sender_user: { username: 'Ben', user_remark: null },
    content: 'film',
    payload: null,
    attachments: [
      { attachment_url: 'a', attachment_thumbail_url: null, attachment_type: null, title: 'A' },
      { attachment_url: 'c', attachment_thumbail_url: 'd', attachment_type: 1 },
    ],
  })
  // A template is previewed from its payload alone, so content and attachments are left out.
  expect(quote(GroupAssistantActionType.templateEnd)).toMatchObject({
    id: 'q',
    content: null,
    attachments: null,
    payload: { title: 'T' },
  })
})
