/*
 * Puts two objects on `window` that a driver can call: `conversation` shows a message list and
 * composer on a fake messaging service, and `plainPage` swaps them for an inert copy of the same
 * DOM. `conversation.open` has to finish first, since it registers the services and renders the
 * rows that the copy is taken from. Both ways of adding messages go through the shared `group`.
 * After `plainPage.open` the React root is out of the document, so later additions belong to the
 * copy.
 */
import '../../src/ui/look/look.css'
import { createRoot } from 'react-dom/client'
import { ChatScreenModel } from '../../src/chat/ChatScreenModel'
import styles from '../../src/chat/GroupChatMessagePage.module.css'
import { ConversationContext } from '../../src/conversation/Conversation'
import { MessageComposer } from '../../src/conversation/composer/MessageComposer'
import { MessageListView } from '../../src/conversation/list/MessageListView'
import { FakeGroupMessaging } from '../../src/conversation/testing/FakeGroupMessaging'
import { locator } from '../../src/core/ServiceLocator'
import { StorageService } from '../../src/core/StorageService'
import { fakeBackend } from '../../src/core/testing/fakeBackend'
import { S } from '../../src/l10n/S'
import { GroupChat } from '../../src/model/group/GroupChat'
import { GroupMessaging } from '../../src/model/message/GroupMessaging'
import { KeyValueStore } from '../../src/platform/storage/KeyValueStore'

const root = document.getElementById('root')!
const group = new FakeGroupMessaging()
const words = 'we could take the slow train along the coast and have lunch where it stops for longer'.split(
  ' ',
)
/**
 * Cycles through the 17 words, so 19 words end with "we could". A longer text begins with the
 * shorter one, which lets `streamAnswer` look like text that grows.
 */
const sampleText = (length: number) =>
  Array.from({ length }, (_, index) => words[index % words.length]).join(' ')
const members = ['ben', 'chloe', 'ana'].map((id) => ({ id, username: id }))
/**
 * Lengths run through 1 to 30 words in a mixed order: index 0 has 1 word, index 1 has 8, index 4
 * has 29 and index 5 has 6.
 */
const createMessage = (index: number) => ({
  content: sampleText(1 + ((index * 7) % 30)),
  content_type: 1,
  message_type: 1,
  sender_user: members[index % members.length],
})
/**
 * The frame callback runs before the browser paints, so the timeout set in it ends the wait in a
 * later task.
 */
const nextPaint = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))

/** A conversation with a fake messaging service. */
export const conversation = {
  /** Opens a conversation with `count` messages and loads all of them. */
  async open(count: number): Promise<void> {
    const storage = locator.put(StorageService, () => new StorageService(new KeyValueStore()))
    // `ana` is also in `members`, so one in three generated messages comes from the signed-in
    // user.
    storage.setUserInfoData(JSON.stringify({ id: 'ana' }))
    fakeBackend()
    locator.put(GroupMessaging, () => group)
    await S.load('en')
    // Added before the screen model exists, so that they count as history and not as arrivals.
    for (let index = 0; index < count; index++) await group.addMessage(createMessage(index))

    const screen = new ChatScreenModel(new GroupChat('group'))
    screen.open()
    createRoot(root).render(
      <ConversationContext value={screen}>
        <div className={styles.page}>
          <MessageListView chunks={screen.chunks} scroller={screen.scroller} />
          <MessageComposer />
        </div>
      </ConversationContext>,
    )
    const { history } = screen.controller
    // Reads the flag again after each load, because a single call may bring just part of the
    // history.
    while (!history.noMoreHistory) await history.getHistoryMessage()
  },

  async receiveMessages(count: number): Promise<void> {
    for (let index = 0; index < count; index++) {
      await group.addMessage(createMessage(index))
      await nextPaint()
    }
  },

  /** 3,000 words in 600 edits. */
  async streamAnswer(): Promise<void> {
    // The later keys replace the sender and type from the spread, while the one-word content stays
    // until the first edit.
    const answer = await group.addMessage({ ...createMessage(0), sender_user: { id: '0' }, message_type: 4 })
    for (let edit = 1; edit <= 600; edit++) {
      // Replaces the whole text with 5 more words than before: edit 1 has 5 and edit 600 has
      // 3,000.
      await group.edit(answer, { content: sampleText(edit * 5) })
      await nextPaint()
    }
  },
}

/** The same DOM without any of the app's code. */
export const plainPage = {
  view: undefined as HTMLElement | undefined,

  open(): void {
    // A deep clone has the elements and their attributes, but no React state or event listeners.
    this.view = root
      .querySelector('[data-chunk]')!
      .parentElement!.parentElement!.parentElement!.cloneNode(true) as HTMLElement
    root.replaceWith(this.view)
  },

  async appendRows(count: number): Promise<void> {
    const list = this.view!.firstElementChild!.lastElementChild!.lastElementChild!
    // A copy of the live `children`, which would otherwise grow with each appended row. There must
    // be at least one row to clone.
    const rows = [...list.children]
    for (let index = 0; index < count; index++) {
      list.append(rows[index % rows.length]!.cloneNode(true))
      await nextPaint()
    }
  },
}

Object.assign(window, { conversation, plainPage })
