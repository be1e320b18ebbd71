// @vitest-environment jsdom
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { eventBus } from '../core/EventBus'
import { GroupNotificationInitEvent } from '../core/events/GroupNotificationInitEvent'
import { navigator } from '../core/navigator/Navigator'
import { page } from '../core/navigator/page'
import { ErrorResponse } from '../core/testing/fakeBackend'
import { openTestAgora, testConversation } from '../im/testing/openTestAgora'
import { requestAssistantMessage } from '../model/pushEndpoints'
import type { PushMessage } from '../platform/notifications/PushMessage'
import { JumpUtils } from '../routes/JumpUtils'
import { FirebaseApi } from './FirebaseApi'
import { GroupChatNotificationHandler } from './handlers/GroupChatNotificationHandler'
import { GroupChatZorviNotificationHandler } from './handlers/GroupChatZorviNotificationHandler'
import { InvitationNotificationHandler } from './handlers/InvitationNotificationHandler'
import { ListNotificationHandler } from './handlers/ListNotificationHandler'

/**
 * The bundle travels as a JSON string inside `data`. Every message gets the id `m1`, so two of
 * them count as the same notice for the assistant's handler.
 */
const pushMessage = (type: string, bundle: unknown, data: Record<string, string> = {}): PushMessage => ({
  messageId: 'm1',
  data: { type, bundle: JSON.stringify(bundle), ...data },
  notification: { title: 'Title', body: 'Text' },
})
const openPageNames = () => navigator.stack.map(({ name }) => name).join(' ')
const openFirstPage = (name = '/MainTabPage') => page(name, () => () => null).openReplacingAll()

// Both taps come before there is a connection. The single jump to group 2 shows that the later tap
// replaced the earlier one.
test('opens the group that was tapped last, once, as soon as there is a connection', async () => {
  const jump = vi.spyOn(JumpUtils, 'jumpToGroupChat')
  openFirstPage('/LoginPage')
  const groupChat = new GroupChatNotificationHandler()
  await groupChat.openGroup('1')
  await groupChat.openGroup('2')
  const { agora, client } = await openTestAgora([testConversation('1'), testConversation('2')])
  // The login page, where the taps happened, is no longer in the stack, so the tap has to be let
  // through because the user is on the first page.
  openFirstPage()
  // A dialog that opens by itself doesn't count as something that the user has opened.
  void page('/Update', () => () => null, { kind: 'dialog' }).open()
  client.goOnline()
  await vi.waitFor(() => expect(openPageNames()).toBe('/MainTabPage /GroupChatMessagePage'))
  expect(jump.mock.calls).toEqual([[agora.getGroup('2')]])

  navigator.popToFirst()
  // Waiting for the event itself gives the next check its meaning: without it, the page names
  // could be compared before a second jump had a chance to happen.
  const connected = new Promise((resolve) => eventBus.on(GroupNotificationInitEvent, resolve))
  client.goOnline()
  await connected
  expect(openPageNames()).toBe('/MainTabPage')
})

test('a tap that starts the app opens a stored group, even without a connection', async () => {
  openFirstPage()
  const { agora, client } = await openTestAgora()
  // Not awaited yet, because the group is stored only on the next line. The client never goes
  // online in this test.
  const opened = new GroupChatNotificationHandler().openGroup('1')
  client.localConversations.set('1', testConversation('1'))
  await agora.refresh()
  await opened
  expect(openPageNames()).toBe('/MainTabPage /GroupChatMessagePage')
})

test("a tap also waits for the connection if the handlers' code fails to load", async () => {
  openFirstPage()
  vi.doMock('./handlers/notificationHandlers', () => {
    throw new Error('Failed to fetch')
  })
  await FirebaseApi.handleMessage(pushMessage('list', {}, { path: '/tazuri/game/list/script' }))
  // The real module has to be back before the event fires, because the repeated tap loads the
  // handlers again.
  vi.doUnmock('./handlers/notificationHandlers')
  eventBus.fire(new GroupNotificationInitEvent())
  await vi.waitFor(() => expect(openPageNames()).toBe('/MainTabPage /GameCenter'))
})

test('shows no notification for a group that is visible or muted', async () => {
  const { agora } = await openTestAgora()
  const groupChat = new GroupChatNotificationHandler()
  const isShown = () => groupChat.handleNotificationReceived(pushMessage('tazuri', { groupId: '1' }))
  expect(isShown()).toBe(true)
  agora.getGroup('1').isMuted = true
  expect(isShown()).toBe(false)
  agora.getGroup('1').isMuted = false
  agora.getGroup('1').openPages.add(navigator.page)
  // An open page of the group holds the notification back only while the document can be seen, so
  // the expected value follows the test environment's visibility.
  expect(isShown()).toBe(document.visibilityState === 'hidden')
  // This bundle is valid JSON but a plain string, so it holds no group id.
  expect(groupChat.handleNotificationReceived(pushMessage('tazuri', 'nothing'))).toBe(false)
})

test('the assistant writes once per notice, when it arrives or is tapped, even if the app restarts', async () => {
  let isBackendDown = true
  const respond = () => (isBackendDown ? new ErrorResponse(500) : { group_id: '7' })
  const { client, requests } = await openTestAgora([], [[requestAssistantMessage, respond]])
  const opened: string[] = []
  // A new handler begins with an empty map of requests, as after a restart of the app. What is in
  // storage remains.
  const start = () => new GroupChatZorviNotificationHandler((imGroupId) => opened.push(imGroupId))
  const notice = pushMessage('tazuri_zorvi', { temp_id: 5, message_type: 1 })

  const assistant = start()
  // Without a connection the tap is only held, so no request may have been sent yet.
  await assistant.handleNotificationClick(notice)
  const assistantRequests = () => requests.filter(([path]) => path === requestAssistantMessage.path)
  expect(assistantRequests()).toEqual([])
  client.goOnline()
  // Going online repeats the held tap. The back end answers with an error, so there is no group to
  // open or to store, and the notice may be tried again.
  await vi.waitFor(() => expect(assistantRequests()).toHaveLength(1))
  expect(opened).toEqual([])
  isBackendDown = false
  // The arrival starts the second request. The tap right after it waits for the same promise
  // instead of sending a third.
  assistant.handleNotificationReceived(notice)
  await assistant.handleNotificationClick(notice)
  // The restarted handler finds group 7 in storage and opens it without a request.
  await start().handleNotificationClick(notice)
  expect(opened).toEqual(['7', '7'])
  const request = { temp_id: '5', user_id: '1001', message_type: 1 }
  expect(assistantRequests()).toEqual([
    [requestAssistantMessage.path, request],
    [requestAssistantMessage.path, request],
  ])
})

test.each([
  [new InvitationNotificationHandler(), 'invitation_reward', '', '/InvitationCenterPage'],
  [new InvitationNotificationHandler(), 'new_invitation_code', '', '/InvitationCenterPage'],
  [new ListNotificationHandler(), 'list', '/tazuri/game/list/script', '/GameCenter'],
  [new ListNotificationHandler(), 'list', '/elsewhere', ''],
])('two taps on the notification $1 $2 open $3 once', (handler, type, path, place) => {
  openFirstPage()
  // The taps aren't awaited, so the second must already find the page current.
  for (let taps = 0; taps < 2; taps++) handler.handleNotificationClick(pushMessage(type, {}, { path }))
  expect(openPageNames()).toBe(`/MainTabPage ${place}`.trim())
})
