/*
 * Shows the game page on fake messaging, backend and connection services, and puts `game` on
 * `window` to control it. `open` registers the services and loads the texts before it renders, and
 * has to finish before `addMessages`. That method feeds narration and images into the shared
 * `group`, whose message count also numbers the content, so a second call continues where the
 * first ended.
 */
import '../../src/ui/look/look.css'
import { createRoot } from 'react-dom/client'
import { FakeGroupMessaging } from '../../src/conversation/testing/FakeGroupMessaging'
import { locator } from '../../src/core/ServiceLocator'
import { StorageService } from '../../src/core/StorageService'
import { fakeBackend } from '../../src/core/testing/fakeBackend'
import { GroupChatGamePage } from '../../src/games/room/GroupChatGamePage'
import { AgoraLogic } from '../../src/im/AgoraLogic'
import { S } from '../../src/l10n/S'
import { GroupChat } from '../../src/model/group/GroupChat'
import { GroupMessaging } from '../../src/model/message/GroupMessaging'
import { KeyValueStore } from '../../src/platform/storage/KeyValueStore'

const group = new FakeGroupMessaging()
/**
 * Vite resolves the pattern during the build, and the eager URL import gives plain strings, so no
 * image is loaded here.
 */
const imageUrls = Object.values(
  import.meta.glob<string>('../../backend/games/media/*.webp', {
    query: '?url',
    import: 'default',
    eager: true,
  }),
)
const words = 'the lamp is out and far below somebody has left a door open that bangs in the wind'.split(' ')
const nextPaint = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))

/** A game with a fake messaging service. */
export const game = {
  async open(): Promise<void> {
    const storage = locator.put(StorageService, () => new StorageService(new KeyValueStore()))
    storage.setUserInfoData(JSON.stringify({ id: 'ana' }))
    fakeBackend()
    locator.put(GroupMessaging, () => group)
    locator.put(AgoraLogic, () => createFakeAgoraLogic(new GroupChat('group')))
    await S.load('en')
    createRoot(document.getElementById('root')!).render(
      <GroupChatGamePage groupId="group" game={{ gameId: 'light', gameName: 'The Light' }} />,
    )
    await nextPaint()
  },

  /** Adds messages to the story, and closes images with a double tap. */
  async addMessages(count: number, messagesPerImage: number): Promise<void> {
    for (let index = 0; index < count; index++) {
      // With 4 messages per image, indexes 0, 4 and 8 of this call are images. With 0 the
      // remainder is `NaN`, so there are none.
      await group.addMessage(
        index % messagesPerImage === 0
          ? createImage(group.sentMessages.length)
          : createNarration(group.sentMessages.length),
      )
      await nextPaint()
      // Goes to whatever is on top at this point, after the new message had time to appear. It has
      // to bubble, because React listens at its root and not at the element that was hit.
      document.elementFromPoint(200, 400)?.dispatchEvent(new MouseEvent('dblclick', { bubbles: true }))
    }
  },
}

/**
 * Texts have 12 to 41 words, and each index starts one word later in the list, so neighbouring
 * messages differ.
 */
const createNarration = (index: number) => ({
  content: Array.from(
    { length: 12 + ((index * 7) % 30) },
    (_, word) => words[(index + word) % words.length],
  ).join(' '),
  content_type: 1,
  message_type: 4,
  notification_type: 'game_narrator',
})

function createImage(index: number) {
  // The index in the query keeps URLs different once the files repeat, so the browser doesn't
  // treat a repeated picture as one it has already loaded.
  const uri = `${new URL(imageUrls[index % imageUrls.length]!, location.href)}?${index}`
  return {
    content_type: 1,
    message_type: 3,
    notification_type: 'game_aigc_generated',
    game_event_dict: { event_key: 'game_aigc_generated' },
    output_params: { type: 'image', uri, thumbnail_uri: uri, width: 720, height: 1560 },
  }
}

/** Only has what the game page uses. */
function createFakeAgoraLogic(chat: GroupChat): AgoraLogic {
  const doNothing = () => {}
  const fake = {
    getGroup: () => chat,
    isLoggedIn: true,
    client: { fetchGroup: async () => ({ id: 'group', name: 'The Light', extension: '', memberCount: 2 }) },
    addAgoraConnectedListener: doNothing,
    removeAgoraConnectedListener: doNothing,
    markStoredRead: doNothing,
    setRead: doNothing,
    refreshUnread: doNothing,
  }
  // The cast hides missing members from the type checker: if the page starts to use another one,
  // it fails at runtime and has to be added to the fake.
  return fake as unknown as AgoraLogic
}

Object.assign(window, { game })
