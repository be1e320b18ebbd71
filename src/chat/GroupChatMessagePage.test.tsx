// @vitest-environment jsdom
import { render } from '@testing-library/react'
import { runInAction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { beforeEach, expect, test, vi } from 'vitest'
import { useConversation } from '../conversation/Conversation'
import { navigator } from '../core/navigator/Navigator'
import { page } from '../core/navigator/page'
import { IsPrerenderingContext } from '../core/navigator/useIsPrerendering'
import { OwnRouteContext } from '../core/navigator/useOwnRoute'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { AgoraLogic } from '../im/AgoraLogic'
import { openTestAgora, testConversation } from '../im/testing/openTestAgora'
import { S } from '../l10n/S'
import { getGroupUsers } from '../model/group/groupEndpoints'
import { testMessage } from '../model/testing/testMessage'
import { pushService } from '../platform/notifications/pushService'
import { VoicePlayerManagerMulti } from '../voice/VoicePlayerManagerMulti'
import { GroupChatMessagePage } from './GroupChatMessagePage'

// The header and the composer render nothing, so that the container's text can be compared with
// the message list alone.
vi.mock('./ChatHeader', () => ({ ChatHeader: () => null }))
vi.mock('../conversation/composer/MessageComposer', () => ({ MessageComposer: () => null }))
vi.mock('../conversation/list/MessageListView', () => ({
  MessageListView: observer(() => {
    // Prints the contents in list order, followed by an ellipsis while the history is only partly
    // loaded. React renders `false` as nothing, so a complete list ends without a mark.
    const { history, messageList } = useConversation().controller
    return [...messageList.map(({ content }) => content), history.isPartiallyLoaded && '…']
  }),
}))

beforeEach(() => {
  // The previous test's instances would keep writing to the storage.
  locator.delete(AgoraLogic)
  // Both services go, so that the next test's `locator` lookups can't return an instance with old
  // conversations or settings.
  locator.delete(StorageService)
})

// Follows one page from prerendering to closing, with the same mounted component throughout.
test('a prerendered chat shows its newest messages, but marks them as read only once it is open', async () => {
  await S.load('en')
  const { agora, client } = await openTestAgora([testConversation('1'), testConversation('2')])
  client.goOnline()
  await vi.waitFor(() => expect(agora.conversationList).toHaveLength(2))
  const receive = (content: string, to: string) =>
    client.receiveMessage(testMessage({ content, sender_user: { id: 'ben' } }, { to, conversationId: to }))
  // Iterating over the string sends nine separate messages, "1" to "9", which gives the unread
  // count of 9 awaited below.
  for (const content of '123456789') receive(content, '1')
  receive('the only one of many messages on this device', '2')
  const group = agora.getGroup('1')
  await vi.waitFor(() => expect(group.unreadCount).toBe(9))

  // A single message would look like the whole chat.
  expect(await agora.prefetchMessages('2')).toEqual([])
  // The prefetch for chat 1 is not awaited. Asking for chat 2 in the meantime must give an empty
  // list, not the messages of chat 1.
  void agora.prefetchMessages('1')
  expect(await agora.getPrefetchedMessages('2')).toEqual([])
  const chatPage = (isPrerendering: boolean) => (
    <IsPrerenderingContext value={isPrerendering}>
      <GroupChatMessagePage group={group} />
    </IsPrerenderingContext>
  )
  const { container, rerender, unmount } = render(chatPage(true))
  // Newest first, with eight of the nine messages: "1" is still missing, hence the ellipsis.
  await vi.waitFor(() => expect(container.textContent).toBe('98765432…'))
  // Showing prefetched messages must neither open the group nor touch its unread count.
  expect([group.isOpen, group.unreadCount]).toEqual([false, 9])
  // Only the context value changes, so the component keeps its `ChatScreenModel` and its effect
  // runs again, this time calling `open`.
  rerender(chatPage(false))
  await vi.waitFor(() => expect(group.unreadCount).toBe(0))
  expect([group.isOpen, container.textContent]).toEqual([true, '987654321…'])
  // Unmounting runs the effect's cleanup, which closes the screen.
  unmount()
  expect(group.isOpen).toBe(false)
})

test('opening a chat loads the name and member count of its group if they are missing', async () => {
  await S.load('en')
  const { agora, client } = await openTestAgora([testConversation('1')])
  client.goOnline()
  await vi.waitFor(() => expect(agora.conversationList).toHaveLength(1))
  const group = agora.getGroup('1')
  // A member count of 0 is what makes `loadGroup` ask for the group's details again.
  runInAction(() => Object.assign(group, { name: '', memberCount: 0 }))
  const { unmount } = render(<GroupChatMessagePage group={group} />)
  await vi.waitFor(() => expect([group.name, group.memberCount]).toEqual(['Group 1', 2]))
  unmount()
})

test('refetches the members once when many leave in a row, and not when members leave another group', async () => {
  await S.load('en')
  const { agora, client, requests } = await openTestAgora([testConversation('1')])
  client.goOnline()
  await vi.waitFor(() => expect(agora.conversationList).toHaveLength(1))
  // Counts by endpoint path, since other requests are recorded in the same list.
  const countMemberRequests = () => requests.filter(([path]) => path === getGroupUsers.path).length
  const { unmount } = render(<GroupChatMessagePage group={agora.getGroup('1')} />)
  await vi.waitFor(() => expect(countMemberRequests()).toBeGreaterThan(0))
  // Returns only the requests added by this round of exits. The wait of 700 ms outlasts the
  // debounce of 500 ms, so a delayed request is still counted.
  const countRequestsAfterLeaving = async (imGroupId: string) => {
    const before = countMemberRequests()
    for (let i = 0; i < 20; i++) client.emit('group', 'memberExited', imGroupId, `zorvi_user_${i}`)
    // Requests are debounced by 500 ms.
    await new Promise((resolve) => setTimeout(resolve, 700))
    return countMemberRequests() - before
  }
  // Array elements are evaluated in order, so the exits from group 2 are over before those from
  // group 1 begin. Twenty exits from the open group lead to one request, those from the other
  // group to none.
  expect([await countRequestsAfterLeaving('2'), await countRequestsAfterLeaving('1')]).toEqual([0, 1])
  unmount()
})

test('messages stay unread while the chat is covered or the app is hidden', async () => {
  await S.load('en')
  const { agora, client } = await openTestAgora([testConversation('1')])
  client.goOnline()
  await vi.waitFor(() => expect(agora.conversationList).toHaveLength(1))
  const group = agora.getGroup('1')
  const receive = () =>
    client.receiveMessage(
      testMessage({ content: 'Hi', sender_user: { id: 'ben' } }, { to: '1', conversationId: '1' }),
    )
  // Mocking the getter fires no event, so `visibilitychange` is dispatched by hand for the
  // listeners to notice.
  const setVisibility = (state: DocumentVisibilityState) => {
    vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(state)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  const becomesRead = () => vi.waitFor(() => expect(group.unreadCount).toBe(0))
  const sendsReadReceipt = () => vi.waitFor(() => expect(client.calledMethods).toContain('sendReadReceipt'))
  // An unread count that is right at once proves little, because marking is delayed. Waiting 800
  // ms gives a wrong mark time to happen.
  const staysUnread = async (count: number) => {
    // A visible chat is marked as read after 500 ms.
    await new Promise((resolve) => setTimeout(resolve, 800))
    expect(group.unreadCount).toBe(count)
  }
  // The route is pushed before rendering, so that `navigator.page` is this chat's own route when
  // the context receives it. The returned function pops the route and then unmounts the page.
  const open = () => {
    void page('/GroupChatMessagePage', () => () => null).open()
    const { unmount } = render(
      <OwnRouteContext value={navigator.page}>
        <GroupChatMessagePage group={group} />
      </OwnRouteContext>,
    )
    return () => {
      navigator.pop()
      unmount()
    }
  }
  setVisibility('visible')
  page('/MainTabPage', () => () => null).openReplacingAll()
  // Arrives while only the main tab is open, so it has to stay unread until the chat opens.
  receive()
  await vi.waitFor(() => expect(group.unreadCount).toBe(1))
  const close = open()
  await becomesRead()

  // The chat stays mounted under this page, yet it no longer counts as visible and the next
  // message must remain unread.
  void page('/GroupChatGamePage', () => () => null).open()
  expect(group.isVisible).toBe(false)
  await sendsReadReceipt()
  receive()
  await staysUnread(1)
  navigator.pop()
  expect(group.isVisible).toBe(true)
  await becomesRead()

  // The same chat opens and closes above itself.
  client.calledMethods.length = 0
  // The recorded method names were just cleared, so the wait below can pass only with a receipt
  // sent from here on.
  const closeUpper = open()
  closeUpper()
  // Both copies share one group object, so closing the upper one must not leave the lower one
  // marked as invisible.
  expect(group.isVisible).toBe(true)
  await sendsReadReceipt()

  setVisibility('hidden')
  expect(group.isVisible).toBe(false)
  receive()
  receive()
  setVisibility('visible')
  // The user returns by tapping another chat's notification, which takes 700 ms to leave this chat.
  pushService.tapHandled = new Promise((resolve) => setTimeout(resolve, 700)).then(close)
  // The 700 ms are longer than the 500 ms after which a visible chat is marked as read. The two
  // messages therefore stay unread only if marking takes the pending tap into account.
  await pushService.tapHandled
  await staysUnread(2)
  expect(group.isOpen).toBe(false)
})

test('closing a chat stops all voices, unless a game is open below it', async () => {
  const { agora } = await openTestAgora([testConversation('1')])
  // The spy still calls the real `stop` and merely records it.
  const stop = vi.spyOn(VoicePlayerManagerMulti.instance, 'stop')
  page('/MainTabPage', () => () => null).openReplacingAll()
  void page('/GroupChatGamePage', () => () => null).open()
  // Testing Library flushes effects while rendering, so `open` has registered its disposers before
  // the immediate unmount runs them.
  const openAndClose = () => render(<GroupChatMessagePage group={agora.getGroup('1')} />).unmount()
  openAndClose()
  expect(stop).not.toHaveBeenCalled()
  navigator.pop()
  // The game page is popped by now, and `stop` had no calls up to this point, so a recorded call
  // must come from this second closing.
  openAndClose()
  expect(stop).toHaveBeenCalled()
})
