/*
 * Checks which combinations of message type, content type and notice key this app can show.
 */
import { expect, test } from 'vitest'
import { GroupChatMessageModel } from './GroupChatMessageModel'
import { isSupportedMessage } from './isSupportedMessage'

// The key counts only for type 3: 'moved_to_mars' is rejected there but ignored for type 1. A
// notice without a translation is supported, while a missing content type never is.
test.each([
  [{ message_type: 1, content_type: 9 }, true],
  [{ message_type: 11, content_type: 1 }, false],
  [{ message_type: 1, content_type: 10 }, false],
  [{ message_type: 1 }, false],
  [{ message_type: 3, content_type: 1 }, true],
  [{ message_type: 3, content_type: 1, translation: { key: 'group_renamed' } }, true],
  [{ message_type: 3, content_type: 1, translation: { key: 'quit_group' } }, true],
  [{ message_type: 3, content_type: 1, translation: { key: 'moved_to_mars' } }, false],
  [{ message_type: 1, content_type: 1, translation: { key: 'moved_to_mars' } }, true],
])('supports %j: %s', (fields, isSupported) => {
  expect(isSupportedMessage(new GroupChatMessageModel(fields))).toBe(isSupported)
})
