/*
 * Tests the composer's controller together with the real message controller, upload list, draft
 * and storage, while messaging, uploading and the photo picker are faked. Nearly all tests open
 * the same conversation, "group", so a draft left by one is found by the next. Some tests build on
 * that, others clear the draft first, so their order matters. Calling cleanUpSession() between two
 * open() calls stands for closing the app.
 */
import { runInAction } from 'mobx'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { snackBar } from '../../core/feedback/SnackBar'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import { StorageService } from '../../core/StorageService'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { openTestDatabase } from '../../database/testing/testDatabase'
import { GroupChat } from '../../model/group/GroupChat'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupMessaging } from '../../model/message/GroupMessaging'
import { localFiles } from '../../platform/files/localFiles'
import { ImError, ImErrorCode } from '../../platform/im/ImClient'
import { photos } from '../../platform/media/photos'
import { importedPhotos } from '../../ui/media/picker/importedPhotos'
import { ImageUploadUtilGroupChat } from '../../ui/media/upload/ImageUploadUtilGroupChat'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { GroupChatMessageController } from '../controller/GroupChatMessageController'
import { FakeGroupMessaging } from '../testing/FakeGroupMessaging'
import { MessageInputController } from './MessageInputController'
import { ModalBottomSheetUtils } from './picker/ModalBottomSheetUtils'

let group: FakeGroupMessaging
/** Files whose upload succeeds. All others fail. */
const uploadable = /good/

beforeAll(async () => {
  vi.stubGlobal('document', { addEventListener() {}, removeEventListener() {} })
  vi.spyOn(localFiles, 'persist').mockResolvedValue(true)
  await openTestDatabase()
  // Uploads end at once with a result that depends only on the file name, so "good.png" succeeds
  // and "bad.png" fails.
  const uploader = new ImageUploadUtilGroupChat()
  uploader.uploadSingleFile = async (path, onError, onSuccess) => {
    if (uploadable.test(path))
      onSuccess({ path, fileName: path, fileUrl: `https://${path}`, thumbnailUrl: '' })
    else onError({ path, fileName: path, message: 'no' })
  }
  uploader.uploadMultipleFiles = async (paths, ...listeners) => {
    // One after the other, so that the results arrive in the order of the paths.
    for (const path of paths) await uploader.uploadSingleFile(path, ...listeners)
  }
  locator.put(ImageUploadUtilGroupChat, () => uploader)
})

beforeEach(() => {
  signInTestUser('ana')
  group = new FakeGroupMessaging()
  // Removes the previous test's fake first, so that controllers opened from now on get the new
  // one.
  locator.delete(GroupMessaging)
  locator.put(GroupMessaging, () => group)
})

/**
 * Opens the conversation as its page would, with new controllers for the same group ID. What
 * carries over from an earlier call is therefore what the draft has kept. `files` is a function,
 * so that each call reads the current statuses.
 */
function open() {
  const chat = new GroupChatMessageController(new GroupChat('group'))
  const composer = new MessageInputController(chat)
  composer.onInit()
  return { chat, composer, files: () => chat.uploads.files.map(({ name, status }) => `${name} ${status}`) }
}

test('restores the draft after the conversation or the app was closed', async () => {
  const { chat, composer, files } = open()
  chat.quotedMessage = new GroupChatMessageModel({ id: 'question', content: 'Who brings the speaker?' })
  composer.insertMentionExternal('0', 'Zorvi')
  composer.insertText('help')
  composer.attachPhotos(['good.png', 'bad.png'])
  await vi.waitFor(() => expect(files()).toEqual(['good.png success', 'bad.png failed']))
  composer.onClose()
  // The field outlives the conversation, and must not keep its messages in memory.
  expect(composer.field.getMentionableUsers()).toEqual([])

  // The first pass reopens within the session, the second after it was cleaned up. Each pass
  // closes the composer again, so the second one also checks that a restored draft is saved
  // intact.
  for (const isAppClosed of [false, true]) {
    if (isAppClosed) await sessionLifecycle.cleanUpSession()
    const reopened = open()
    expect(reopened.composer.field.text).toBe('@Zorvi help')
    expect(reopened.composer.field.mentions).toEqual([{ id: '0', name: 'Zorvi' }])
    expect(reopened.files()).toEqual(['good.png success', 'bad.png failed'])
    expect(reopened.chat.quotedMessage).toMatchObject({ id: 'question', content: 'Who brings the speaker?' })
    // The failed upload is restored as failed and keeps blocking the send button, rather than
    // being dropped silently.
    expect(reopened.composer.hasUnfinishedUpload).toBe(true)
    reopened.composer.onClose()
  }
})

test('sends nothing while an upload is unfinished, and then everything once', async () => {
  // Opens the draft of the previous test, with its failed upload.
  const { chat, composer } = open()
  // Returns early because of "bad.png", and must leave the text and the files as they are for the
  // second attempt.
  await composer.send()
  expect(chat.messageList).toEqual([])
  chat.uploads.remove('bad.png')
  await composer.send()
  expect(chat.messageList).toMatchObject([
    {
      content: '@Zorvi help',
      attachments: [{ attachment_url: 'https://good.png' }],
      mention_users: [{ id: '0' }],
      parent: { id: 'question' },
    },
  ])
  // Sending has emptied both the field and the upload list.
  expect([composer.hasText, composer.hasFiles]).toEqual([false, false])
  // The emptied draft must have been saved too, or the sent text would come back after a restart.
  await sessionLifecycle.cleanUpSession()
  expect(open().composer.field.text).toBe('')
})

test('puts a rejected message back in front of the text written in the meantime', async () => {
  vi.spyOn(snackBar, 'show').mockReturnValue(undefined)
  // Makes the fake reject the message, so that sending fails and the draft takes the content back.
  group.sendError = new ImError(ImErrorCode.refused, 'Not now')
  const { composer, files } = open()
  composer.attachPhotos(['good.png'])
  // Without waiting for the upload, send() would return early and nothing would be rejected.
  await vi.waitFor(() => expect(composer.hasUnfinishedUpload).toBe(false))
  composer.insertMentionExternal('ben', 'Ben')
  // Not awaited yet: send() clears the field before its first pause, so the user can already type
  // the next message while this one is on its way.
  const sending = composer.send()
  expect(composer.field.text).toBe('')
  composer.insertText('next')
  await sending
  expect(composer.field.text).toBe('@Ben \nnext')
  expect(composer.field.mentions).toEqual([{ id: 'ben', name: 'Ben' }])
  expect(files()).toEqual(['good.png success'])
})

test('attaches up to nine photos, each only once', () => {
  // Spying on a method again returns the existing spy, so the calls from earlier tests have to be
  // cleared.
  const show = vi.spyOn(snackBar, 'show').mockClear().mockReturnValue(undefined)
  const { chat, composer, files } = open()
  // Takes all files out of the list, here just to drop those left by the previous test.
  chat.uploads.onUploadFile()
  const paths = Array.from({ length: 12 }, (_, index) => `good${index}.png`)
  composer.attachPhotos(paths.slice(0, 5))
  // Five of these seven are attached already, so two are added and nothing exceeds the limit.
  composer.attachPhotos(paths.slice(0, 7))
  expect(files()).toHaveLength(7)
  expect(show).not.toHaveBeenCalled()
  // Of the five new paths only two fit, as seven of nine places are taken. The other three are
  // left out with a single message.
  composer.attachPhotos(paths)
  expect(files()).toHaveLength(9)
  expect(show).toHaveBeenCalledOnce()
  chat.uploads.onUploadFile()
})

test('mentions up to twenty members', () => {
  const show = vi.spyOn(snackBar, 'show').mockClear().mockReturnValue(undefined)
  const { composer } = open()
  // At least five of these are refused, each with a message. The limit counts all mentions in the
  // field, including one that an earlier test may have left in the draft.
  for (let index = 0; index < 25; index++) composer.insertMentionExternal(`${index}`, `Person ${index}`)
  expect(composer.field.mentions).toHaveLength(20)
  expect(show).toHaveBeenCalled()
})

test('attaches photos one by one as they are read, and blocks sending only in their own conversation', async () => {
  vi.spyOn(photos, 'pick').mockResolvedValue([new File([], 'good1.png'), new File([], 'good2.png')])
  // One entry for each file whose reading has begun. Calling it ends the reading, with the file's
  // name as its path, or with no path if the file turns out not to be an image.
  const finishReading: ((isImage: boolean) => void)[] = []
  vi.spyOn(importedPhotos, 'add').mockImplementation(
    ([file]) =>
      new Promise((resolve) => finishReading.push((isImage) => resolve(isImage ? [file!.name] : []))),
  )
  const { chat, composer, files } = open()
  const other = new MessageInputController(new GroupChatMessageController(new GroupChat('other')))
  // Resolves while the files are still being read, because the controller doesn't wait for them
  // here.
  await composer.handleAttachmentOption('photos')
  // The second file is read only after the first has been attached, so its entry doesn't exist
  // before this.
  finishReading[0]!(true)
  await vi.waitFor(() => expect(files()).toEqual(['good1.png success']))
  // The only attached file is uploaded, so it is the pending second file that blocks sending. The
  // other conversation has its own upload list and isn't affected.
  expect([composer.hasUnfinishedUpload, other.hasUnfinishedUpload]).toEqual([true, false])
  // Nothing is attached for this file, but the end of reading must still unblock sending.
  finishReading[1]!(false)
  await vi.waitFor(() => expect(composer.hasUnfinishedUpload).toBe(false))
  chat.uploads.onUploadFile()
})

test('typing "@Anna" mentions a member named "Anna ", and the draft keeps it as plain text', async () => {
  const { chat, composer } = open()
  // Starts from an empty field, since the draft may still hold the mentions of an earlier test.
  composer.field.setText('', [])
  runInAction(() => {
    chat.group.members = [{ id: 'anna', username: 'Anna ' }]
  })
  composer.insertText('@Anna, ')
  // The name is compared without its trailing space, so the comma may follow directly.
  expect(composer.field.mentions).toEqual([{ id: 'anna', name: 'Anna' }])
  await sessionLifecycle.cleanUpSession()
  // A typed mention is recognized from the member list and not stored as a picked one, so only the
  // text comes back.
  expect(open().composer.field).toMatchObject({ text: '@Anna, ', pickedMentions: [] })
})

test('sends the public name of a member who is mentioned by a private nickname', async () => {
  const { chat, composer } = open()
  // Registered only for this test. The controller looks it up with maybeFind, so the others work
  // without it.
  const contacts = locator.put(ContactPersonDatabaseController, () => new ContactPersonDatabaseController())
  runInAction(() => {
    contacts.remarkNames = new Map([['ben', 'Grumpy']])
    chat.group.members = [{ id: 'ben', username: 'Ben' }]
  })
  composer.field.setText('Ana? @grumpy can you book? @Grumpy!', [])
  await composer.send()
  expect(chat.messageList[0]).toMatchObject({
    content: 'Ana? @Ben can you book? @Ben!',
    mention_users: [{ id: 'ben', username: 'Ben' }],
  })
  locator.delete(ContactPersonDatabaseController)
})

test('does not open the list for "@" if another page has been opened in the meantime', async () => {
  const openPicker = vi.spyOn(ModalBottomSheetUtils, 'showContactPickerModal').mockResolvedValue()
  const { chat, composer } = open()
  composer.field.setText('', [])
  // The user stays in the first pass and the picker opens. In the second, another page is pushed
  // while the members load, so the count must remain at one.
  for (const hasLeft of [false, true]) {
    composer.field.insert('@')
    chat.members.getGroupMembers = async () => {
      if (hasLeft) void navigator.push({ name: '/Profile', kind: 'page', render: () => null })
      return true
    }
    // Calls the handler directly, after the "@" has been put into the text where the mention query
    // can find it.
    composer.field.onTextInserted('@')
    // The query is reset last, whether or not the picker was shown, so this waits until the
    // handler is done.
    await vi.waitFor(() => expect(composer.field.mentionQuery).toBeUndefined())
    expect(openPicker).toHaveBeenCalledOnce()
  }
})

test.each([false, true])(
  'restores the quote of an unsent reply, unless the quoted message was recalled (app closed: %s)',
  async (isAppClosed) => {
    for (const isRecalled of [false, true]) {
      const question = await group.addMessage({ content: 'question' })
      const { chat, composer } = open()
      chat.quotedMessage = new GroupChatMessageModel({ third_message_id: question.id })
      composer.onClose()
      if (isAppClosed) await sessionLifecycle.cleanUpSession()
      if (isRecalled) await group.recall(question)
      const reopened = open()
      // The quote is restored without anyone awaiting it. A timeout lets the pending promises
      // finish first.
      await new Promise((resolve) => setTimeout(resolve))
      expect(reopened.chat.quotedMessage?.third_message_id).toBe(isRecalled ? undefined : question.id)
      // Removes the quote before closing, so that the next pass doesn't start with it.
      reopened.chat.quotedMessage = undefined
      reopened.composer.onClose()
    }
  },
)

test('does not save the draft again after a reaction to the quoted message, because another tab may have sent it', () => {
  const { chat, composer } = open()
  const question = new GroupChatMessageModel({ id: 'question' })
  chat.quotedMessage = question
  composer.onClose()
  // Set up only after the first close, which may well write the quote.
  const write = vi.spyOn(locator.find(StorageService).storage, 'set')
  runInAction(() => {
    // The votes belong to the quoted message itself, but changing them must not make the draft
    // count as changed.
    question.votes = [{ vote_type: '1', count: 1 }]
  })
  composer.onClose()
  expect(write).not.toHaveBeenCalled()
})
