import '../../src/ui/look/look.css'
import { createRoot } from 'react-dom/client'
import { ConversationScreen } from '../../src/chat/ConversationScreen'
import styles from '../../src/chat/GroupChatMessagePage.module.css'
import { ConversationContext } from '../../src/conversation/Conversation'
import { MessageComposer } from '../../src/conversation/composer/MessageComposer'
import { MessageListView } from '../../src/conversation/list/MessageListView'
import { TestGroup } from '../../src/conversation/testing/TestGroup'
import { locator } from '../../src/core/ServiceLocator'
import { StorageService } from '../../src/core/StorageService'
import { fakeBackend } from '../../src/core/testing/fakeBackend'
import { S } from '../../src/l10n/S'
import { GroupChat } from '../../src/model/group/GroupChat'
import { GroupMessaging } from '../../src/model/message/GroupMessaging'
import { KeyValueStore } from '../../src/platform/storage/KeyValueStore'

const root = document.getElementById('root')!
const group = new TestGroup()
const words = 'we could take the slow train along the coast and have lunch where it stops for longer'.split(
  ' ',
)
const said = (length: number) => Array.from({ length }, (_, at) => words[at % words.length]).join(' ')
const people = ['ben', 'chloe', 'ana'].map((id) => ({ id, username: id }))
const message = (at: number) => ({
  content: said(1 + ((at * 7) % 30)),
  content_type: 1,
  message_type: 1,
  sender_user: people[at % people.length],
})
const painted = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))

/** A conversation whose messaging service is in the page. */
export const talk = {
  /** Loads all of so many messages. */
  async open(count: number): Promise<void> {
    const storage = locator.put(StorageService, () => new StorageService(new KeyValueStore()))
    storage.setUserInfoData(JSON.stringify({ id: 'ana' }))
    fakeBackend()
    locator.put(GroupMessaging, () => group)
    await S.load('en')
    for (let at = 0; at < count; at++) await group.say(message(at))

    const screen = new ConversationScreen(new GroupChat('group'))
    screen.open()
    createRoot(root).render(
      <ConversationContext value={screen}>
        <div className={styles.page}>
          <MessageListView sections={screen.sections} scroll={screen.scroll} />
          <MessageComposer />
        </div>
      </ConversationContext>,
    )
    const { history } = screen.controller
    while (!history.noMoreHistory) await history.getHistoryMessage()
  },

  async arrive(count: number): Promise<void> {
    for (let at = 0; at < count; at++) {
      await group.say(message(at))
      await painted()
    }
  },

  /** 3,000 words in 600 edits. */
  async answer(): Promise<void> {
    const answer = await group.say({ ...message(0), sender_user: { id: '0' }, message_type: 4 })
    for (let edit = 1; edit <= 600; edit++) {
      await group.edit(answer, { content: said(edit * 5) })
      await painted()
    }
  },
}

/** The same rows on a page without any of the app's code. */
export const bare = {
  view: undefined as HTMLElement | undefined,

  open(): void {
    this.view = root
      .querySelector('[data-section]')!
      .parentElement!.parentElement!.parentElement!.cloneNode(true) as HTMLElement
    root.replaceWith(this.view)
  },

  async arrive(count: number): Promise<void> {
    const list = this.view!.firstElementChild!.lastElementChild!.lastElementChild!
    const rows = [...list.children]
    for (let at = 0; at < count; at++) {
      list.append(rows[at % rows.length]!.cloneNode(true))
      await painted()
    }
  },
}

Object.assign(window, { talk, bare })
