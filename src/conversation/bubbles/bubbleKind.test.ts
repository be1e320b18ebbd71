/*
 * Builds messages from raw fields and checks which bubble shows them, both outside and inside a
 * game room. The cases go through the real message model, so they cover how it derives the body
 * from the numeric types as well as the choice made from that body. A few base objects are spread
 * and overridden, so that a case states mainly what sets it apart.
 */
import { expect, test } from 'vitest'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { MessageFields } from '../../model/message/MessageFields'
import { bubbleKind } from './bubbleKind'

const text = { message_type: 1, content_type: 1 }
const notice = { message_type: 3, content_type: 1 }
const product = { ...text, content_type: 2, assistant_action_type: 8, content: '{"mode":6}' }
/**
 * Without a second argument `uri` is undefined, which the case of a generated image without a URL
 * relies on.
 */
const generated = (type: string, uri?: string) => ({
  ...notice,
  notification_type: 'game_aigc_generated',
  output_params: { type, uri },
})
const photo = { ...text, content_type: 2, attachments: [{ attachment_type: 1, attachment_url: 'a' }] }

// The columns are a description, the fields, the kind outside games and the kind in games. The
// last is left out where both kinds are the same.
test.each<[string, MessageFields, string, string?]>([
  ['a text', text, 'text'],
  ['a spoken text with a file', { ...text, content_type: 2, inputType: 1 }, 'spokenText'],
  ['a photo', photo, 'files', 'gameImages'],
  ['content of a later app version', { ...text, content_type: 12 }, 'update'],
  ['a message without a content type', { message_type: 1 }, 'update'],
  ['a canceled task of an unknown message type', { message_type: 99, assistant_action_type: 42 }, 'hidden'],
  ['a notice', notice, 'system', 'gameNotice'],
  ['a known notice', { ...notice, translation: { key: 'group_renamed' } }, 'system', 'gameNotice'],
  ['an unknown notice', { ...notice, translation: { key: 'moon_landing' } }, 'update'],
  ['the result of a template', { ...notice, assistant_action_type: 19 }, 'template'],
  ['a shared template', { ...text, content_type: 8 }, 'template'],
  ['a shared report', { ...text, content_type: 6 }, 'share'],
  ['a product', product, 'product'],
  ['a forwarded product', { ...product, message_type: 8 }, 'forwardedProduct'],
  ['a game', { ...text, message_type: 10, game_info: {} }, 'gameCard'],
  ['a game without its card', { ...text, message_type: 10 }, 'text'],
  ['a new scene', { ...text, message_type: 9 }, 'text', 'gameIntroduction'],
  ['an invitation', { ...notice, notification_type: 'invite_message' }, 'system', 'gameInvitation'],
  [
    'the first frame of a generated video',
    generated('first_frame_image', 'a'),
    'system',
    'generatedFirstFrame',
  ],
  ['a generated image without a URL', generated('image'), 'system', 'hidden'],
  ['generated audio', generated('audio', 'a'), 'system', 'hidden'],
])('%s → $2', (_, fields, kind, kindInGame = kind) => {
  const message = new GroupChatMessageModel(fields)
  // Compares both rooms at once: the photo must give 'files' outside a game and 'gameImages' in
  // one.
  expect([bubbleKind(message, false), bubbleKind(message, true)]).toEqual([kind, kindInGame])
})
