// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { GroupChatMessageController } from '../../conversation/controller/GroupChatMessageController'
import { FakeGroupMessaging } from '../../conversation/testing/FakeGroupMessaging'
import { snackBar } from '../../core/feedback/SnackBar'
import { locator } from '../../core/ServiceLocator'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { GroupChat } from '../../model/group/GroupChat'
import { GroupMessaging } from '../../model/message/GroupMessaging'
import { ImError, ImErrorCode } from '../../platform/im/ImClient'
import { GroupGameInputController } from './GroupGameInputController'

// The fake rejects the send, so the text handed to `sendText` has to turn up in a field that
// nobody typed into, together with the attached photo.
test('puts a rejected text and its photos back into the composer', async () => {
  signInTestUser('ana')
  vi.spyOn(snackBar, 'show').mockReturnValue(undefined)
  const messaging = new FakeGroupMessaging()
  messaging.sendError = new ImError(ImErrorCode.refused, 'Not now')
  // The factory returns this one instance, so a send through the locator meets the `sendError` set
  // above.
  locator.put(GroupMessaging, () => messaging)
  const chat = new GroupChatMessageController(new GroupChat('game'))
  const composer = new GroupGameInputController(chat)
  const photo = {
    path: 'a.png',
    name: 'a.png',
    mimeType: 'image/png',
    status: 'success',
    fileUrl: 'https://a',
  }
  // Passing a copy keeps the expected `photo` independent of what the upload list does to its
  // entry. Repeating `status` narrows it to the literal, since in `photo` it is inferred as a
  // plain string.
  chat.uploads.restoreFiles([{ ...photo, status: 'success' }])
  await composer.sendText('Open the door')
  expect([composer.field.text, chat.uploads.files]).toEqual(['Open the door', [photo]])
})
