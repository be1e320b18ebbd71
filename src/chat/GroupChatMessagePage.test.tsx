// @vitest-environment jsdom
import { render } from '@testing-library/react'
import { runInAction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { beforeEach, expect, test, vi } from 'vitest'
import { useConversation } from '../conversation/Conversation'
import { navigator } from '../core/navigator/Navigator'
import { page } from '../core/navigator/page'
import { IsOpenContext } from '../core/navigator/useIsOpen'
import { OwnRouteContext } from '../core/navigator/useOwnRoute'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { AgoraLogic } from '../im/AgoraLogic'
import { openTestAgora, testConversation } from '../im/testing/openTestAgora'
import { S } from '../l10n/S'
import { getGroupUsers } from '../model/group/groupCalls'
import { testMessage } from '../model/testing/testMessage'
import { pushService } from '../platform/notifications/pushService'
import { VoicePlayerManagerMulti } from '../voice/VoicePlayerManagerMulti'
import { GroupChatMessagePage } from './GroupChatMessagePage'

vi.mock('./ConversationHeader', () => ({ ConversationHeader: () => null }))
vi.mock('../conversation/composer/MessageComposer', () => ({ MessageComposer: () => null }))
vi.mock('../conversation/list/MessageListView', () => ({
  MessageListView: observer(() => {
    const { history, messageList } = useConversation().controller
    return [...messageList.map(({ content }) => content), history.isPartiallyLoaded && '…']
  }),
}))

beforeEach(() => {
  // The last test's would go on writing there.
  locator.delete(AgoraLogic)
  locator.delete(StorageService)
})

test('a prepared page shows what was said last, and nothing else comes of it before it is open', async () => {
  await S.load('en')
  const { agora, client } = await openTestAgora([testConversation('1'), testConversation('2')])
  client.goOnline()
  await vi.waitFor(() => expect(agora.conversationList).toHaveLength(2))
  const say = (content: string, to: string) =>
    client.receiveMessage(testMessage({ content, sender_user: { id: 'ben' } }, { to, conversationId: to }))
  for (const content of '123456789') say(content, '1')
  say('one of many that the service has', '2')
  const group = agora.getGroup('1')
  await vi.waitFor(() => expect(group.unreadCount).toBe(9))

  expect(await agora.prefetchMessages('2')).toEqual([])
  void agora.prefetchMessages('1')
  expect(await agora.getPrefetchedMessages('2')).toEqual([])
  const page = (isOpen: boolean) => (
    <IsOpenContext value={isOpen}>
      <GroupChatMessagePage group={group} />
    </IsOpenContext>
  )
  const { container, rerender, unmount } = render(page(false))
  await vi.waitFor(() => expect(container.textContent).toBe('98765432…'))
  expect([group.isOpen, group.unreadCount]).toEqual([false, 9])
  rerender(page(true))
  await vi.waitFor(() => expect(group.unreadCount).toBe(0))
  expect([group.isOpen, container.textContent]).toEqual([true, '987654321…'])
  unmount()
  expect(group.isOpen).toBe(false)
})

test('a group of which the phone has only messages has its name once it is open', async () => {
  await S.load('en')
  const { agora, client } = await openTestAgora([testConversation('1')])
  client.goOnline()
  await vi.waitFor(() => expect(agora.conversationList).toHaveLength(1))
  const group = agora.getGroup('1')
  runInAction(() => Object.assign(group, { name: '', memberCount: 0 }))
  const { unmount } = render(<GroupChatMessagePage group={group} />)
  await vi.waitFor(() => expect([group.name, group.memberCount]).toEqual(['Group 1', 2]))
  unmount()
})

test('the members are asked for once when many leave, and never for those of another group', async () => {
  await S.load('en')
  const { agora, client, requests } = await openTestAgora([testConversation('1')])
  client.goOnline()
  await vi.waitFor(() => expect(agora.conversationList).toHaveLength(1))
  const asked = () => requests.filter(([path]) => path === getGroupUsers.path).length
  const { unmount } = render(<GroupChatMessagePage group={agora.getGroup('1')} />)
  await vi.waitFor(() => expect(asked()).toBeGreaterThan(0))
  const leave = async (imGroupId: string) => {
    const before = asked()
    for (let i = 0; i < 20; i++) client.emit('group', 'memberExited', imGroupId, `zorvi_user_${i}`)
    await new Promise((resolve) => setTimeout(resolve, 700))
    return asked() - before
  }
  expect([await leave('2'), await leave('1')]).toEqual([0, 1])
  unmount()
})

test('what comes while nobody looks at the conversation is told, and stays unread until somebody has', async () => {
  await S.load('en')
  const { agora, client } = await openTestAgora([testConversation('1')])
  client.goOnline()
  await vi.waitFor(() => expect(agora.conversationList).toHaveLength(1))
  const group = agora.getGroup('1')
  const say = () =>
    client.receiveMessage(
      testMessage({ content: 'Hi', sender_user: { id: 'ben' } }, { to: '1', conversationId: '1' }),
    )
  const look = (state: DocumentVisibilityState) => {
    vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(state)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  const isRead = () => vi.waitFor(() => expect(group.unreadCount).toBe(0))
  const othersKnow = () => vi.waitFor(() => expect(client.calledMethods).toContain('sendReadReceipt'))
  const staysUnread = async (count: number) => {
    await new Promise((resolve) => setTimeout(resolve, 800))
    expect(group.unreadCount).toBe(count)
  }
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
  look('visible')
  page('/MainTabPage', () => () => null).openReplacingAll()
  say()
  await vi.waitFor(() => expect(group.unreadCount).toBe(1))
  const close = open()
  await isRead()

  void page('/GroupChatGamePage', () => () => null).open()
  expect(group.isVisible).toBe(false)
  await othersKnow()
  say()
  await staysUnread(1)
  navigator.pop()
  expect(group.isVisible).toBe(true)
  await isRead()

  // Again, above itself.
  client.calledMethods.length = 0
  open()()
  expect(group.isVisible).toBe(true)
  await othersKnow()

  look('hidden')
  expect(group.isVisible).toBe(false)
  say()
  say()
  look('visible')
  // By the notification of another conversation, to which a phone that wakes up takes its time.
  pushService.tapHandled = new Promise((resolve) => setTimeout(resolve, 700)).then(close)
  await pushService.tapHandled
  await staysUnread(2)
  expect(group.isOpen).toBe(false)
})

test('the voices of a game outlast a chat that was opened above it', async () => {
  const { agora } = await openTestAgora([testConversation('1')])
  const stop = vi.spyOn(VoicePlayerManagerMulti.instance, 'stop')
  page('/MainTabPage', () => () => null).openReplacingAll()
  void page('/GroupChatGamePage', () => () => null).open()
  const openAndClose = () => render(<GroupChatMessagePage group={agora.getGroup('1')} />).unmount()
  openAndClose()
  expect(stop).not.toHaveBeenCalled()
  navigator.pop()
  openAndClose()
  expect(stop).toHaveBeenCalled()
})
