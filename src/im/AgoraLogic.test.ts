/*
 * Checks how AgoraLogic turns client events, back-end responses and user actions into the
 * observable chat list, its unread and mention state, and events on the bus. A test typically gets
 * a fake client and a record of requests from openTestAgora, connects with client.goOnline(), then
 * receives messages or emits client events. Processing is asynchronous, so results are polled with
 * eventually before exact values are compared. Tests also edit the client's local conversations
 * and messages directly, to create states that no event announces. A restart is imitated by a
 * second AgoraLogic, a second openTestAgora, or by resetting hasUnreadMention to undefined before
 * a refresh.
 */
import { autorun } from 'mobx'
import { beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '../core/EventBus'
import { AgoraMessageEvent } from '../core/events/AgoraMessageEvent'
import { GroupInfoEvent } from '../core/events/GroupInfoEvent'
import { NetworkStatusEvent } from '../core/events/NetworkStatusEvent'
import { ZorviInfoEvent } from '../core/events/ZorviInfoEvent'
import { snackBar } from '../core/feedback/SnackBar'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { sessionLifecycle } from '../core/SessionLifecycle'
import { StorageService } from '../core/StorageService'
import { ErrorResponse, type FakeEndpoint } from '../core/testing/fakeBackend'
import { signInTestUser } from '../core/testing/signInTestUser'
import { GameCardMessageEvent } from '../model/game/GameCardMessageEvent'
import { GroupChat } from '../model/group/GroupChat'
import { createZorviGroup } from '../model/group/groupEndpoints'
import { setGroupMuted } from '../model/group/settingEndpoints'
import { GroupMessaging } from '../model/message/GroupMessaging'
import { recallMessage } from '../model/message/messageEndpoints'
import { getImToken } from '../model/person/ownEndpoints'
import { testMessage } from '../model/testing/testMessage'
import { ImError, ImErrorCode } from '../platform/im/ImClient'
import { AgoraLogic } from './AgoraLogic'
import { GroupCacheWriter } from './cache/GroupCacheWriter'
import { getIsarData, updateUserGroupIntoIsar } from './cache/isarGroups'
import { canceledSends } from './messages/canceledSends'
import { sendShareComment } from './sendShareMessage'
import { storedChatListState } from './storedChatListState'
import { createUnreachableError } from './testing/FakeImClient'
import { openTestAgora, testConversation, testUserId } from './testing/openTestAgora'

const game = { group_type: 10, game_info: { game_category: 'script' } }
/**
 * Joining the ids in list order lets one string comparison check both which groups are present and
 * how they are sorted.
 */
const idsOf = (groups: readonly GroupChat[]) => groups.map(({ imGroupId }) => imGroupId).join(' ')
/** Creates a message from another member. */
const messageIn = (id: string, more: object = {}) =>
  testMessage(
    { id: `m${id}`, content: 'Hi', message_type: 1, content_type: 1, sender_user: { id: '2002' }, ...more },
    {
      conversationId: id,
      to: id,
    },
  )
/**
 * Repeats the callback until it stops throwing, by default for up to one second. It suits
 * conditions that become true, but can't show that something doesn't happen; tests of that kind
 * wait a fixed time instead.
 */
const eventually = vi.waitFor

beforeEach(() => {
  // The locator outlives a single test, so the storage instance registered by an earlier test is
  // dropped before the next one starts.
  locator.delete(StorageService)
})

test('fetches all groups only on the first start, with a retry on the next connection', async () => {
  const groups = Array.from({ length: 65 }, (_, i) => testConversation(String(100 + i)))
  const { agora, client, requests } = await openTestAgora(groups)
  expect(agora.listLoaded).toBe(false)

  // The error applies to one call, so the second connection below can fetch the list.
  client.nextErrors.set('fetchConversations', createUnreachableError())
  client.goOnline()
  // Creating the group with the assistant doesn't depend on the other groups.
  await eventually(() => expect(requests.map(([path]) => path)).toContain(createZorviGroup.path))
  // A failed fetch must leave the stored flag unset. If it were set too early, later connections
  // would take the list for complete and groups would stay missing.
  expect([agora.listLoaded, storedChatListState.getHasSync(agora.agoraUserId)]).toEqual([false, false])

  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(65))
  expect(storedChatListState.getHasSync(agora.agoraUserId)).toBe(true)
  // The failed attempt is one call, and the 65 groups take three more, which makes four. The same
  // number after the next connection shows that nothing is fetched again.
  expect(client.calledMethods.filter((call) => call === 'fetchConversations')).toHaveLength(4)

  client.goOnline()
  expect(client.calledMethods.filter((call) => call === 'fetchConversations')).toHaveLength(4)
})

test('a new device shows synced groups without waiting for the full list, and no longer fetches it after sign-out', async () => {
  const groups = [testConversation('100'), testConversation('101')]
  const { agora, client } = await openTestAgora(groups, [
    [createZorviGroup, () => ({ third_chat_group_id: '100' })],
  ])
  for (const group of groups) client.localConversations.set(group.id, group)
  // This promise never settles, so whatever appears in the list must come from the local
  // conversations set above.
  const fetch = vi.spyOn(client, 'fetchConversations').mockReturnValue(new Promise(() => {}))
  client.goOnline()
  await eventually(() => expect(agora.zorviGroupId).toBe('100'))
  // Both groups are known, but group 100 is the user's own group with the assistant, and
  // filterConversationList leaves that one out.
  expect([idsOf(agora.filterConversationList), fetch.mock.calls.length]).toEqual(['101', 1])

  client.goOnline()
  locator.delete(AgoraLogic)
  // Gives a wrongly started second fetch time to show up. The first one is still pending, so
  // neither the new connection nor the removal of AgoraLogic may lead to another call.
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(fetch).toHaveBeenCalledOnce()
})

test("retries creating the user's own group with the assistant", async () => {
  // The first request gets the error and the second gets the group. A third would find the array
  // empty.
  const responses = [new ErrorResponse(), { third_chat_group_id: '100' }]
  const { agora, client, requests } = await openTestAgora(
    [testConversation('100')],
    [[createZorviGroup, () => responses.shift()!]],
  )
  client.goOnline()
  // The timeout is longer than the default to leave room for the delay before the retry. toBe also
  // requires zorviGroup to be the very object that getGroup returns, not a copy with the same id.
  await eventually(() => expect(agora.zorviGroup).toBe(agora.getGroup('100')), 3000)
  expect(requests.filter(([path]) => path === createZorviGroup.path)).toHaveLength(2)
})

test('a restart shows the top of the list first, and keeps changes made before the rest is loaded', async () => {
  const groups = Array.from({ length: 30 }, (_, i) => testConversation(String(100 + i)))
  const { agora, client } = await openTestAgora(groups)
  client.goOnline()
  // The ids of the top 12 groups are what the restart shows first, so the first instance may not
  // be removed before they are stored.
  await eventually(() => expect(storedChatListState.getTopGroupIds(agora.agoraUserId)).toHaveLength(12))

  locator.delete(AgoraLogic)
  // The client is reused, so its local conversations survive, while all state held by the first
  // AgoraLogic is gone.
  const restarted = locator.put(AgoraLogic, () => new AgoraLogic(client))
  const conversationBatches = client.conversationBatches.bind(client)
  // Slips changes into the loading of the list: the code after yield* runs when the consumer asks
  // for more after the last batch, before it learns that there are no more. By then the batches
  // already contain group 100 and the old state of 101 and 125, which must not overwrite the
  // changes.
  client.conversationBatches = async function* () {
    yield* conversationBatches()
    await restarted.removeTargetMessage('100')
    client.receiveMessage(messageIn('125'))
    client.receiveMessage(messageIn('101'))
    await eventually(() => expect(restarted.unreadCountMap.get('101')).toBe(1))
    // Puts the plain method back, so that a later load doesn't repeat the removal and the
    // messages.
    client.conversationBatches = conversationBatches
  }
  const initialized = restarted.initSDK('zorvi#test')
  await eventually(() => expect(restarted.listLoaded).toBe(true))
  // listLoaded is already true with just the 12 stored top groups, while initSDK is still running.
  expect(restarted.conversationList).toHaveLength(12)
  await initialized
  expect(restarted.conversationList).toHaveLength(29)
  // Of 30 groups, 100 was removed, which leaves 29. The message in 101 came last, so it precedes
  // 125, and 102 is the first of the groups without a new message.
  expect(idsOf(restarted.conversationList.slice(0, 3))).toBe('101 125 102')
})

test('a new message only re-renders the row of its group, and moves it up', async () => {
  const groups = Array.from({ length: 500 }, (_, i) =>
    testConversation(String(100 + i), {}, { latestMessage: messageIn(String(100 + i)), isPinned: i === 0 }),
  )
  const { agora, client } = await openTestAgora(groups)
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(500))

  const rerendered: string[] = []
  for (const { id } of groups) {
    // Each autorun plays the part of one row: it reads the four map entries of its group, so MobX
    // runs it again when one of these changes, but not for changes to other groups.
    autorun(() => {
      agora.lastMessageMap.get(id)
      agora.unreadCountMap.get(id)
      agora.groupNameMap.get(id)
      agora.groupAvatarMap.get(id)
      rerendered.push(id)
    })
  }
  // autorun runs its function once right away, so the 500 initial entries are dropped before
  // counting starts.
  rerendered.length = 0
  client.receiveMessage(messageIn('300'))
  await eventually(() => expect(agora.unreadTotal).toBe(1))
  expect(rerendered).toEqual(['300'])
  // Group 100 is pinned and stays on top. Below it, 300 has moved ahead of 599, which had the
  // newest message until then.
  expect(idsOf(agora.filterConversationList.slice(0, 3))).toBe('100 300 599')

  await agora.refresh()
  // Refreshing without a change must leave the observed values as they are. Replacing them with
  // equal but new objects could run all 500 rows again.
  expect(rerendered).toEqual(['300'])
})

test('marks as read and unread, mutes and pins groups, and undoes a failed change', async () => {
  let isReachable = true
  const mute = () => (isReachable ? {} : new ErrorResponse())
  const conversations = [testConversation('1'), testConversation('2')]
  const { agora, client } = await openTestAgora(conversations, [[setGroupMuted, mute]])
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(2))
  for (const id of ['1', '1', '1', '2', '2', '2', '2']) client.receiveMessage(messageIn(id))
  await eventually(() => expect(agora.unreadTotal).toBe(7))

  await agora.setGroupMessageNotification('2', '1')
  // Group 1 has 3 unread messages and group 2 has 4. Muting group 2 with '1' takes its 4 out of
  // the total of 7, which leaves 3.
  expect(agora.unreadTotal).toBe(3)
  isReachable = false
  // The back end now answers with an error, so the new setting has to be rolled back to '1', not
  // just reported as failed.
  await agora.setGroupMessageNotification('2', '0')
  expect(await agora.getGroupMessageNotification('2')).toBe('1')
  // The request succeeds, but its response gets lost.
  vi.spyOn(client, 'fetchGroup').mockImplementationOnce(async () => {
    // The request still gets an error, but the group fetched afterwards already has the new
    // setting. A failed request alone is therefore no reason to undo: the fetched state decides,
    // and '0' stays.
    await client.setExtension('2', { silence: '0' })
    return client.serverConversations.get('2')!.group!
  })
  await agora.setGroupMessageNotification('2', '0')
  expect(await agora.getGroupMessageNotification('2')).toBe('0')
  isReachable = true
  await agora.setGroupMessageNotification('2', '1')
  await agora.setRead('1')
  expect([agora.unreadTotal, agora.hasUnread]).toEqual([0, false])
  await agora.setUnRead('1')
  // There is no unread message left, so the mark itself counts as one.
  expect(agora.unreadCountMap.get('1')).toBe(1)
  // The user may leave the conversation before its messages have loaded.
  await agora.refreshUnread('1')
  expect(agora.unreadTotal).toBe(0)
  // A message that arrives while the user is leaving stays unread.
  vi.spyOn(client, 'setExtension').mockImplementationOnce(async () => client.receiveMessage(messageIn('1')))
  // The mocked call delivers a message in the middle of refreshUnread. Clearing the count after
  // that point would hide a message that the user hasn't seen.
  await agora.refreshUnread('1')
  expect((await client.conversation('1')).unreadCount).toBe(1)

  await agora.setPinConversation('1')
  expect([idsOf(agora.conversationList), agora.pinned('1')]).toEqual(['1 2', true])
  // The group pinned last goes to the top, so 2 now precedes 1.
  await agora.setPinConversation('2')
  expect(idsOf(agora.conversationList)).toBe('2 1')
  // setPinConversation is a toggle: the second call for group 2 unpins it, and group 1, still
  // pinned, is first again.
  await agora.setPinConversation('2')
  expect(idsOf(agora.conversationList)).toBe('1 2')
})

test('shows only groups that match the filter, with their avatars and extensions', async () => {
  const { agora, client } = await openTestAgora([
    testConversation('1'),
    testConversation('2', { group_type: 0 }),
    testConversation('3', { group_type: 6, persona_info: { sex: 'Female', persona_name: 7 } }),
    testConversation('4', { ...game, thumbnail: '', group_avatar_url: 'https://a/b.png' }),
    testConversation('5', {
      group_type: 10,
      game_info: { game_category: 'persona' },
      thumbnail: 'https://a/c.png',
    }),
    testConversation('6', { ...game, game_is_del: true }),
    testConversation('7', {
      ...game,
      game_is_del: 'true',
      game_members_info: [{ avatar_url: 'x' }, 'nobody'],
    }),
    testConversation('8', { group_type: '10' }),
  ])
  client.goOnline()
  await eventually(() => expect(agora.listLoaded).toBe(true))
  // Sets the filter on agora, where it stays in force: the 0 of the last call below still applies
  // to the search and to the cached groups.
  const shown = (filter: 0 | 2 | 3) => {
    agora.filterTargetGroups(filter)
    return idsOf(agora.filterConversationList)
  }
  expect(shown(2)).toBe('4 7')
  expect(shown(3)).toBe('5')
  // Filter 0 hides 2 and 3 because of their group types and 6 because game_is_del is the boolean
  // true. Group 7 has the string 'true' there and stays, and so does 8, whose group_type is a
  // string.
  expect(shown(0)).toBe('1 4 5 7 8')
  agora.filterGroups('GROUP 4')
  expect(idsOf(agora.searchConversationList)).toBe('4')
  // An empty thumbnail doesn't count: group 4 falls back to group_avatar_url, while group 5 uses
  // its thumbnail. Groups without either get a default picture, which differs for the group_type 0
  // of group 2.
  expect([...agora.groupAvatarMap.values()].flat()).toEqual([
    '/pictures/ic_default_group_avatar.svg',
    '/pictures/ic_group_zovri_avatar.svg',
    '/pictures/ic_default_group_avatar.svg',
    'https://a/b.png',
    'https://a/c.png',
    '/pictures/ic_default_group_avatar.svg',
    '/pictures/ic_default_group_avatar.svg',
  ])
  // A persona_name that isn't a string is dropped instead of being converted, and the missing
  // fields get defaults. Extensions come from outside, so their field types can't be relied on.
  expect(agora.personaInfoMap.get('3')).toEqual({ is_locked: false, plan_level: 0, persona_price: 0 })
  // The entry 'nobody' is no object and is skipped, without losing the valid member next to it.
  expect(agora.gameMembersInfoMap.get('7')).toEqual([{ avatar_url: 'x' }])

  // Cached groups are filtered in the same way.
  const cached = { groupName: 'Cached', unreadCount: 0, avatars: [], isPinned: false }
  // The extension of a cached group is a JSON string that has to be parsed before filtering. Group
  // b drops out because of its group_type 0, and c precedes a because it is pinned.
  agora.isarGroupList = [
    { ...cached, groupAgoraId: 'a', extension: '{}' },
    { ...cached, groupAgoraId: 'b', extension: '{"group_type":0}' },
    { ...cached, groupAgoraId: 'c', extension: JSON.stringify(game), isPinned: true },
  ]
  expect(agora.filterIsarGroupList.map((group) => group.groupAgoraId)).toEqual(['c', 'a'])
  // Groups that the filter hides must not be recorded as deleted.
  expect(storedChatListState.getDeleteConversation()).toBe('')
})

test('deletes no conversation while the service is unreachable', async () => {
  const { agora, client } = await openTestAgora([testConversation('1'), testConversation('2')])
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(2))

  client.nextErrors.set('deleteConversation', createUnreachableError())
  expect(await agora.deleteConversation('1')).toBe(false)
  // The refresh shows that the group is still among the client's conversations, not just left over
  // in the list in memory.
  await agora.refresh()
  expect(idsOf(agora.conversationList)).toBe('1 2')
})

test('a deleted conversation comes back with the next message', async () => {
  const { agora, client } = await openTestAgora([testConversation('1'), testConversation('2')])
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(2))

  expect(await agora.deleteConversation('1')).toBe(true)
  // Without the refresh, a group that was removed from the list in memory but not from the client
  // would go unnoticed.
  await agora.refresh()
  expect(idsOf(agora.conversationList)).toBe('2')
  client.receiveMessage(messageIn('1'))
  await eventually(() => expect(idsOf(agora.conversationList)).toBe('1 2'))
  await agora.refresh()
  expect(idsOf(agora.conversationList)).toBe('1 2')

  // Simulates a message that arrives after the local conversation is gone but before the deletion
  // has returned. Finishing the deletion must not remove the conversation that this message has
  // started anew.
  vi.spyOn(client, 'deleteConversation').mockImplementationOnce(async () => {
    client.localConversations.delete('1')
    client.receiveMessage(messageIn('1'))
  })
  expect(await agora.deleteConversation('1')).toBe(true)
  await agora.refresh()
  // The total is 1, not 2: the unread message from before the deletion went away with the old
  // conversation.
  expect([idsOf(agora.conversationList), agora.unreadTotal]).toEqual(['1 2', 1])
})

/**
 * Spread into messageIn's second argument, this replaces the default message_type 1. The id
 * decides whose mention it is.
 */
const mention = (id: string) => ({ message_type: 5, mention_users: [{ id }] })

test('finds unread mentions on arrival and after a restart, until they are read or recalled', async () => {
  const { agora, client } = await openTestAgora([testConversation('1')])
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(1))
  client.receiveMessage(messageIn('1', mention(testUserId)))
  await eventually(() => expect(agora.mentionMeMap.get('1')).toBe(true))
  // Pushes the mention 120 messages back, so that it is no longer among the newest ones, yet the
  // group has to keep its mark.
  for (let i = 0; i < 120; i++) client.receiveMessage(messageIn('1'))
  await eventually(() => expect(agora.unreadTotal).toBe(121))
  expect(agora.mentionMeMap.get('1')).toBe(true)

  // undefined stands for "not searched yet", unlike false, which means that no unread mention was
  // found. With it, the refresh starts a search as after a restart.
  agora.getGroup('1').hasUnreadMention = undefined
  await agora.refresh()
  // Stored, but not in the list's unread count yet.
  client.localMessages.push(messageIn('1'))
  // The client's count is now 122, one more than the 121 that the list knows. The search has to
  // cope with this difference and still reach the mention, which is the oldest unread message.
  client.localConversations.set('1', { ...client.localConversations.get('1')!, unreadCount: 122 })
  await eventually(() => expect(agora.mentionMeMap.get('1')).toBe(true))

  // An unread mention counts until it's recalled, even if a later message mentions another member.
  client.receiveMessage(messageIn('1', mention('3003')))
  await eventually(() => expect(agora.unreadTotal).toBe(123))
  expect(agora.mentionMeMap.get('1')).toBe(true)
  // The oldest stored message is the one with the mention. It leaves the store before the event is
  // emitted, so that a new search can't find it there.
  const [recalled] = client.localMessages.splice(0, 1)
  client.emit('chat', 'messagesRecalled', [recalled!])
  await eventually(() => expect(agora.mentionMeMap.get('1')).toBe(false))
  // This mention has message_type 2 instead of 5, and still counts because mention_users names the
  // user.
  client.receiveMessage(messageIn('1', { ...mention(testUserId), message_type: 2 }))
  await eventually(() => expect(agora.mentionMeMap.get('1')).toBe(true))

  // The user reads the conversation during the search.
  agora.getGroup('1').hasUnreadMention = undefined
  const messages = client.messages.bind(client)
  // The page is read first, with the unread mention in it, and then the conversation is marked as
  // read before the search gets the page. The outdated result must not set the mark again.
  vi.spyOn(client, 'messages').mockImplementationOnce(async (...args) => {
    const page = await messages(...args)
    await agora.setRead('1')
    return page
  })
  await agora.refresh()
  await eventually(() => expect(agora.mentionMeMap.get('1')).toBe(false))
})

test('fires no event for a message that is recalled before it is processed', async () => {
  const { agora, client } = await openTestAgora([testConversation('7')])
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(1))
  const announcedIds: string[] = []
  const stop = eventBus.on(AgoraMessageEvent, ({ message }) => announcedIds.push(message.id))
  const missed = Array.from({ length: 150 }, () => messageIn('7'))
  const recalled = messageIn('7', mention(testUserId))
  client.receiveMessage(missed[0]!)
  // Nothing is awaited between these events, so the recall arrives while the batch is still
  // waiting to be processed. The recalled message is the last of the batch, behind 149 others.
  client.emit('chat', 'messagesReceived', [...missed.slice(1), recalled])
  client.emit('chat', 'messagesRecalled', [recalled])
  await eventually(() => expect(announcedIds.length).toBeGreaterThanOrEqual(150))
  // All 150 expected events may have fired while one for the recalled message is still to come, so
  // this waits a little before comparing the exact list.
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(announcedIds).toEqual(missed.map(({ id }) => id))
  expect(agora.getGroup('7').hasUnreadMention).toBeFalsy()
  stop()
})

test('a restart only searches for mentions in messages that have not been searched yet', async () => {
  const { agora, client } = await openTestAgora([testConversation('1')])
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(1))
  // Keeps the search of the first start from including messages that arrive from here on.
  agora.getGroup('1').hasUnreadMention = false
  const receiveMessages = async (count: number, first: object = {}) => {
    client.receiveMessage(messageIn('1', first))
    for (let i = 1; i < count; i++) client.receiveMessage(messageIn('1'))
    // No message is read in this test, so the unread total equals the number of stored messages
    // once all have been processed.
    await eventually(() => expect(agora.unreadTotal).toBe(client.localMessages.length))
  }
  const readPage = vi.spyOn(client, 'messages')
  // Imitates a restart for the mention search and returns its result together with the number of
  // pages it has read.
  const restart = async () => {
    agora.getGroup('1').hasUnreadMention = undefined
    readPage.mockClear()
    await agora.refresh()
    await eventually(() => expect(agora.mentionMeMap.get('1')).toBeDefined())
    return [agora.mentionMeMap.get('1'), readPage.mock.calls.length]
  }
  await receiveMessages(500)
  // The first search reads all 500 messages in 10 pages of 50. It finds nothing and remembers how
  // far it got, so the next search stops after one page.
  expect(await restart()).toEqual([false, 10])
  expect(await restart()).toEqual([false, 1])
  await receiveMessages(60, mention(testUserId))
  // The mention is the oldest of 60 new messages: the first page covers 50, and the second reaches
  // it. A repeated search needs two pages again, because it has to find the same mention once
  // more.
  expect(await restart()).toEqual([true, 2])
  expect(await restart()).toEqual([true, 2])
})

test('a new device fetches one page of messages for each of the first 30 groups to find mentions', async () => {
  const latest = Array.from({ length: 32 }, (_, i) => messageIn(`${i}`))
  const conversations = latest.map((latestMessage) => {
    // Each group claims 900 unread messages but has a single one on this device, so the search has
    // to turn to the server.
    const unread = { unreadCount: 900, latestMessage, latestReceivedMessage: latestMessage }
    return testConversation(latestMessage.to, {}, unread)
  })
  const { agora, client } = await openTestAgora(conversations)
  client.localMessages.push(...latest)
  const items = [messageIn('1', mention(testUserId)), ...Array.from({ length: 49 }, () => messageIn('1'))]
  // The cursor promises more history after the 50 items, so a search without a limit would go on
  // fetching for each group.
  const fetch = vi.spyOn(client, 'fetchHistory').mockResolvedValue({ items, cursor: 'x' })
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(32))
  // The two groups beyond the first 30 get a value as well, although nothing is fetched for them.
  // Otherwise their entries would stay undefined and this wait would fail.
  await eventually(() => expect(agora.mentionMeMap.values()).not.toContain(undefined))
  const found = agora.mentionMeMap.values().filter(Boolean)
  expect([found.length, fetch.mock.calls.length]).toEqual([30, 30])

  // The next start also searches a group that has moved up since.
  const group = agora.conversationList[31]!
  client.receiveMessage(messageIn(group.imGroupId))
  await eventually(() => expect(agora.conversationList[0]).toBe(group))
  group.hasUnreadMention = undefined
  await agora.refresh()
  await eventually(() => expect(group.hasUnreadMention).toBe(true))
})

test('fetches only one page to find mentions in a conversation that was manually marked as unread', async () => {
  const markedAsUnread = { extension: { isRead: '0' }, latestReceivedMessage: messageIn('1') }
  const { agora, client } = await openTestAgora([testConversation('1', {}, markedAsUnread)])
  // The page contains messages that are already read, and its cursor points to more. The search
  // has to end here, as there is no count of unread messages to tell it how far to go.
  const page = { items: Array.from({ length: 20 }, () => ({ ...messageIn('1'), isRead: true })), cursor: 'x' }
  const fetch = vi.spyOn(client, 'fetchHistory').mockResolvedValue(page)
  client.goOnline()
  await eventually(() => expect(agora.mentionMeMap.get('1')).toBe(false))
  expect(fetch).toHaveBeenCalledTimes(1)
})

test('fires an event for a changed game card that is not stored on this device', async () => {
  const { client } = await openTestAgora([testConversation('1')])
  const onGameCard = vi.fn()
  const stop = eventBus.on(GameCardMessageEvent, onGameCard)
  client.emit('chat', 'olderMessageChanged', messageIn('1', { game_info: { game_status: 2 } }))
  // This message has no game_info and must not fire anything. Comparing the complete list of calls
  // would reveal an extra event.
  client.emit('chat', 'olderMessageChanged', messageIn('1', { votes: [] }))
  await eventually(() =>
    expect(onGameCard.mock.calls).toEqual([[new GameCardMessageEvent({ game_status: 2 }, false)]]),
  )
  stop()
})

test('notices do not count as unread', async () => {
  const { agora, client } = await openTestAgora([testConversation('1')])
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(1))
  client.receiveMessage(messageIn('1'))
  client.receiveMessage(messageIn('1', { message_type: 3, translation: { key: 'task_execution_failed' } }))
  // Waits for the notice to become the last message, because the total of 1 is already reached
  // after the first message and would prove nothing about the second.
  await eventually(() => expect(agora.lastMessageMap.get('1')).toEqual(client.localMessages[1]))
  expect(agora.unreadTotal).toBe(1)
})

test('during a call, messages spoken in it count as read, but written ones do not', async () => {
  const { agora, client } = await openTestAgora([testConversation('1')])
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(1))
  agora.getGroup('1').isInCall = true
  const answer = { sender_user: { id: '0' }, assistant_action_type: 1 }
  client.receiveMessage(messageIn('1', { inputType: 1 }))
  client.receiveMessage(messageIn('1', answer))
  client.receiveMessage(messageIn('1'))
  client.receiveMessage(messageIn('1', { ...answer, content: 'Paris, then.\n\n| day | train |' }))
  // Of these five messages, the spoken one and the short answer count as read. The plain message,
  // the answer with a table and the answer with streaming_type 0 stay unread, which makes 3.
  client.receiveMessage(messageIn('1', { ...answer, content: 'Written only', streaming_type: 0 }))
  await eventually(() => expect(agora.lastMessageMap.get('1')).toEqual(client.localMessages[4]))
  expect(agora.unreadTotal).toBe(3)
  // Words spoken before the user left the call arrive a moment later.
  Object.assign(agora.getGroup('1'), { isInCall: false, leftCallAt: Date.now() - 1000 })
  client.receiveMessage(messageIn('1', { inputType: 1 }))
  // Just after the call, the late spoken message still counts as read, but the assistant's answer
  // doesn't: the user may not have heard it. The total goes from 3 to 4.
  client.receiveMessage(messageIn('1', answer))
  await eventually(() => expect(agora.unreadTotal).toBe(4))
  // The call now ended about 11 seconds ago instead of one, which is too long for spoken words to
  // count as read, so the next message raises the total to 5.
  agora.getGroup('1').leftCallAt -= 10_000
  client.receiveMessage(messageIn('1', { inputType: 1 }))
  await eventually(() => expect(agora.unreadTotal).toBe(5))
})

test('fires events for notices from the back end, but not for one that a member has forged', async () => {
  const { agora, client } = await openTestAgora([testConversation('1')])
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(1))
  const events: object[] = []
  const stops = [GroupInfoEvent, ZorviInfoEvent].map((type) =>
    eventBus.on<object>(type, (event) => events.push(event)),
  )

  const update = {
    notification_type: 'zorvi_updated',
    sender_user: { id: '0', usernick: 'Z', avatar_url: 'a' },
  }
  // The content names the assistant as sender, but the message comes from a user's account. What
  // counts is the account that sent it, since a member can write anything into the content.
  client.receiveMessage(testMessage(update, { conversationId: '1', from: 'zorvi_user_2002' }))
  client.receiveMessage(
    messageIn('1', { translation: { key: 'group_renamed', variables: { new_name: 'Trip' } } }),
  )
  client.receiveMessage(messageIn('1', update))
  await eventually(() => expect(events).toHaveLength(2))
  expect(events).toMatchObject([
    { nameChanged: true, newName: 'Trip', conversationId: '1' },
    { isNicknameChanged: true, nickname: 'Z', avatarUrl: 'a', conversationId: '1' },
  ])
  // The assistant's new profile is persisted.
  expect(new GroupChat('1')).toMatchObject({ assistantName: 'Z', assistantAvatar: 'a' })
  // Each notice has just one of the two fields. The missing one must keep its stored value instead
  // of being cleared: the name 'Zed' survives the notice that brings avatar 'b'.
  for (const change of [{ usernick: 'Zed' }, { avatar_url: 'b' }])
    client.receiveMessage(messageIn('1', { ...update, sender_user: { id: '0', ...change } }))
  await eventually(() => expect(events).toHaveLength(4))
  expect(new GroupChat('1')).toMatchObject({ assistantName: 'Zed', assistantAvatar: 'b' })
  for (const stop of stops) stop()
})

test('refreshes the members and the assistant of an open group if neither its name nor its extension has changed', async () => {
  const { agora, client, requests } = await openTestAgora([testConversation('1')])
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(1))
  const events: GroupInfoEvent[] = []
  const stop = eventBus.on(GroupInfoEvent, (event) => events.push(event))
  const { group } = testConversation('1')
  client.emit('group', 'specificationUpdated', group!)
  // Any entry in openPages makes the group count as open. The same update was emitted once before
  // this, when no page was open, and must not fire an event.
  agora.getGroup('1').openPages.add(undefined)
  client.emit('group', 'specificationUpdated', { ...group!, name: 'Another' })
  client.emit('group', 'specificationUpdated', group!)
  await eventually(() => expect(events).toMatchObject([{ refreshMembers: true }]))
  // Of the three updates, one meets an open group and has the usual name, so the assistant's
  // profile is requested once.
  expect(requests.filter(([path]) => path.includes('persona'))).toHaveLength(1)
  stop()
})

test('updates the member count when members join or leave', async () => {
  const { agora, client } = await openTestAgora([testConversation('1'), testConversation('2')])
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(2))
  for (let i = 0; i < 10; i++) client.emit('group', 'memberJoined', '1', `zorvi_user_${i}`)
  await eventually(() => expect(client.calledMethods).toContain('fetchGroup'))
  // The ten events come in one go and share a single fetch. One fetch for each would load the
  // server whenever many people join.
  expect(client.calledMethods.filter((call) => call === 'fetchGroup')).toHaveLength(1)

  // Changes the stored group without any event, so the new count can reach the list only if the
  // exit makes AgoraLogic read the group again.
  client.localConversations.get('1')!.group!.memberCount = 1
  client.emit('group', 'memberExited', '1', 'zorvi_user_2')
  await eventually(() => expect(agora.getGroup('1').memberCount).toBe(1))
})

test('lists a group until it is disbanded or the user is removed', async () => {
  const { agora, client } = await openTestAgora([testConversation('1'), testConversation('2')])
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(2))
  const closePages = vi.spyOn(navigator, 'removeWithRoutesAbove')
  const show = vi.spyOn(snackBar, 'show')
  // Marks group 2 as open, so that pages closed by mistake would show in the checks below. Group 1
  // isn't open, so its end calls for a message but no navigation.
  agora.getGroup('2').openPages.add(undefined)
  client.localConversations.delete('1')
  client.emit('group', 'destroyed', '1', 'Group 1')
  await eventually(() => expect(idsOf(agora.conversationList)).toBe('2'))
  expect(closePages).not.toHaveBeenCalled()
  expect(show.mock.lastCall?.[0].text).toContain('Group 1')

  // Removed and added again while the app was closed: this device already has the group when the events arrive.
  client.emit('group', 'userRemoved', '2', 'Group 2')
  client.emit('group', 'invitationAutoAccepted', '2', 'zorvi_user_2002', '')
  await eventually(() => expect(client.calledMethods.at(-1)).toBe('fetchHistory'))
  // The device still has group 2, which shows that the removal is out of date. The group stays
  // listed, and the number of messages shown remains 1, from group 1.
  expect([idsOf(agora.conversationList), show.mock.calls.length]).toEqual(['2', 1])
  expect(closePages).not.toHaveBeenCalled()

  // This time the conversation is really gone from the device, so the same event takes the group
  // off the list.
  client.localConversations.delete('2')
  client.emit('group', 'userRemoved', '2', 'Group 2')
  await eventually(() => expect(agora.conversationList).toHaveLength(0))
  client.emit('group', 'invitationAutoAccepted', '2', 'zorvi_user_2002', '')
  await eventually(() => expect(idsOf(agora.conversationList)).toBe('2'))
})

test('retries a rejected login with a new token and exponential backoff', async () => {
  // The delays between logins add up to seconds, so the clock is faked. The finally block has to
  // restore it even after a failure, or later tests would wait for timers that don't advance.
  vi.useFakeTimers()
  try {
    const { agora, client, requests } = await openTestAgora(
      [],
      [[getImToken, () => ({ agora_user_id: `zorvi_user_${testUserId}`, token: 't' })]],
    )
    const times: number[] = []
    vi.spyOn(client, 'login').mockImplementation(async () => {
      times.push(Date.now())
      if (times.length === 4) client.goOnline()
      else throw new ImError(ImErrorCode.tokenExpired, 'Token expired')
    })
    agora.sign()
    // A second call while a login is under way must not start another sequence. It would show up
    // as extra entries in times and extra token requests.
    agora.sign()
    await vi.advanceTimersByTimeAsync(60_000)
    // The waits are 1, 2 and 4 seconds, which puts the attempts at 0, 1000, 3000 and 7000 ms. In
    // the rest of the 60 seconds, no attempt follows the successful fourth one.
    expect(times.map((time) => time - times[0]!)).toEqual([0, 1000, 3000, 7000])
    expect(requests.filter(([path]) => path === getImToken.path)).toHaveLength(4)
    expect([agora.loginState, agora.isLoggedIn]).toEqual(['', true])
  } finally {
    vi.useRealTimers()
  }
})

test('logs in as soon as the network is back, even after a long time offline', async () => {
  vi.useFakeTimers()
  try {
    let isReachable = false
    const credentials = { agora_user_id: `zorvi_user_${testUserId}`, token: 't' }
    const { agora, client } = await openTestAgora(
      [],
      [[getImToken, () => (isReachable ? credentials : new ErrorResponse())]],
    )
    agora.sign()
    await vi.advanceTimersByTimeAsync(200_000)
    isReachable = true
    eventBus.fire(new NetworkStatusEvent(['wifi']))
    // After 200 seconds of failures the wait for the next attempt has grown long, so a login
    // within 100 ms must come from the network event and not from the timer.
    await vi.advanceTimersByTimeAsync(100)
    expect(client.isConnected).toBe(true)
  } finally {
    vi.useRealTimers()
  }
})

test('shows an unsent message in the open chat, or an error message if it was rejected', async () => {
  const { agora, client } = await openTestAgora([testConversation('1')])
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(1))
  const shown: string[] = []
  const show = vi.spyOn(snackBar, 'show')
  const stop = eventBus.on(AgoraMessageEvent, ({ message }) => shown.push(message.id))
  let emitCardError = () => {}
  vi.spyOn(client, 'send').mockImplementation(async (card) => {
    // Keeps the error event back until sendShareComment has returned. The caller has already
    // learned of the failure from the result false, so the late event must not put the card into
    // the chat.
    emitCardError = () => client.emit('send', 'error', card.id, card, createUnreachableError())
    throw createUnreachableError()
  })
  expect(await sendShareComment('1', 'Look')).toBe(false)
  emitCardError()
  client.emit('send', 'error', 'x', messageIn('1'), new ImError(ImErrorCode.refused, 'Too long'))
  client.emit(
    'send',
    'error',
    'y',
    messageIn('1'),
    new ImError(ImErrorCode.unknownGroup, 'You are no member'),
  )
  const unsent = messageIn('1')
  client.emit('send', 'error', unsent.id, unsent, createUnreachableError())
  await eventually(() => expect(shown).toEqual([unsent.id]))
  // Three later outcomes are told apart: the refused message shows its error text, the unknown
  // group shows nothing, and the unreachable service leads to an event for the chat. That is why
  // 'Too long' is still the last text.
  expect(show.mock.lastCall?.[0].text).toBe('Too long')
  stop()
})

test('recalls a canceled message that was sent after all, and retries that after a restart', async () => {
  const responses = [new ErrorResponse(), { success: true }]
  const recall: FakeEndpoint = [recallMessage, () => responses.shift()!]
  const { agora, client, requests } = await openTestAgora([testConversation('1')], [recall])
  client.goOnline()
  const message = messageIn('1', { sender_user: { id: testUserId } })
  // The cancellation is stored before the message turns up. When it then arrives from the server,
  // it was sent after all and has to be recalled.
  await locator.find(GroupMessaging).cancelSend(message.id)
  client.receiveMessage(message)
  client.receiveMessage(messageIn('1'))
  const recalls = [recallMessage.path, { message_id: 'm1' }]
  await eventually(() => expect(requests).toContainEqual(recalls))
  // Ends the first run after the failed recall. The cancellation is kept in storage, so the second
  // run finds it and uses up the successful response.
  agora.onClose()

  const restarted = await openTestAgora([testConversation('1')], [recall])
  restarted.client.goOnline()
  await eventually(() => expect(restarted.requests).toContainEqual(recalls))
  await eventually(() => expect(canceledSends.all().size).toBe(0))
})

test.each([200, 400])(
  'recalls a canceled message once an update brings its id, and does not repeat a recall that was refused (%i)',
  async (status) => {
    // Both statuses carry success: false and a message, which is a final answer. It is shown to
    // the user and not retried, unlike an error without such a body.
    const refusal = () => new ErrorResponse(status, { success: false, message: `Too late: ${status}` })
    const { client, requests } = await openTestAgora([testConversation('1')], [[recallMessage, refusal]])
    const show = vi.spyOn(snackBar, 'show')
    client.goOnline()
    // Without the id in its body, the message can't be named in a recall request yet, so the
    // recall has to wait for the update.
    const message = messageIn('1', { id: undefined })
    await locator.find(GroupMessaging).cancelSend(message.id)
    client.receiveMessage(message)
    const withId = { ...message, body: messageIn('1').body }
    client.emit('chat', 'messageContentChanged', withId, '', 0)
    await eventually(() => expect(show.mock.lastCall?.[0].text).toBe(`Too late: ${status}`))
    // Another connection is an occasion to retry open recalls. The refused one must no longer be
    // among them, so the number of requests stays at 1.
    client.goOnline()
    await new Promise((resolve) => setTimeout(resolve, 20))
    expect(requests.filter(([path]) => path === recallMessage.path)).toHaveLength(1)
  },
)

test('recalls a canceled message once its sender is back in the group', async () => {
  // A 404 is not taken as final here: the cancellation is kept, and the recall can succeed later.
  const responses = [new ErrorResponse(404), { success: true }]
  const { client, requests } = await openTestAgora(
    [testConversation('1')],
    [[recallMessage, () => responses.shift()!]],
  )
  client.goOnline()
  const message = messageIn('1', { sender_user: { id: testUserId } })
  await locator.find(GroupMessaging).cancelSend(message.id)
  client.receiveMessage(message)
  const recalls = () => requests.filter(([path]) => path === recallMessage.path)
  await eventually(() => expect(recalls()).toHaveLength(1))
  // Once the user is added again, the newest messages are fetched, and this page contains the
  // canceled one. Seeing it again starts the second recall, after which the stored cancellation is
  // removed.
  vi.spyOn(client, 'fetchHistory').mockResolvedValueOnce({ items: [message], cursor: '' })
  client.emit('group', 'invitationAutoAccepted', '1', '', '')
  await eventually(() => expect(canceledSends.all().size).toBe(0))
  expect(recalls()).toHaveLength(2)
})

test('fetches the newest messages if this device only has unsent ones', async () => {
  const { client } = await openTestAgora([testConversation('1')])
  client.goOnline()
  const [older, sent, newer] = [messageIn('1'), messageIn('1'), messageIn('1')]
  // The only local message is still in progress, so it can't serve as a starting point for loading
  // older history from the server.
  client.localMessages.push({ ...sent, status: 'progress' })
  // The message was sent after all, before its sender was removed from the group and added again.
  const page = { items: [older, sent, newer], cursor: '' }
  const fetch = vi.spyOn(client, 'fetchHistory').mockResolvedValue(page)
  const history = await locator.find(GroupMessaging).fetchHistoryMessages(undefined, '1')
  // The undefined position asks for the newest page. Starting from the local message instead would
  // miss the newer one.
  expect(fetch).toHaveBeenLastCalledWith('1', undefined, 50)
  // The page arrives oldest first and is returned newest first. The sent version replaces the
  // local copy in progress, so the message appears once.
  expect(history?.items).toEqual([newer, sent, older])
})

test('recalls a message that was canceled just after it was sent', async () => {
  const { client, requests } = await openTestAgora(
    [testConversation('1')],
    [[recallMessage, () => ({ success: true })]],
  )
  client.goOnline()
  const message = messageIn('1', { sender_user: { id: testUserId } })
  // Here the order is reversed: the message is already stored when it is canceled. No further
  // arrival would trigger the recall, so cancelSend has to lead to it by itself.
  client.receiveMessage(message)
  await locator.find(GroupMessaging).cancelSend(message.id)
  await eventually(() => expect(requests).toContainEqual([recallMessage.path, { message_id: 'm1' }]))
})

test('a sign-in on another device signs the user out here', async () => {
  const { client, storage } = await openTestAgora([testConversation('1')])
  const openSignIn = vi.spyOn(sessionLifecycle, 'openSignInPage')
  // Stores credentials first, so that the check of the token below shows that signing out removes
  // them.
  storage.setAgoraInfo('zorvi_user_1001', 'token')
  client.goOnline()
  client.emit('connection', 'kickedByOtherDevice')
  await eventually(() => expect(openSignIn).toHaveBeenCalled())
  expect([locator.maybeFind(AgoraLogic), storage.getAgoraToken(), client.calledMethods.at(-1)]).toEqual([
    undefined,
    '',
    'logout',
  ])
})

test('caches the top of the list for the next start, but no groups deleted elsewhere, and not for the next user', async () => {
  const groups = Array.from({ length: 25 }, (_, i) => testConversation(String(100 + i), game))
  const { agora, client } = await openTestAgora(groups)
  const deletedElsewhere = { groupAgoraId: '99', groupName: 'Group 99', unreadCount: 0, avatars: [] }
  // Puts a group into the cache that the client doesn't have, as if it had been deleted on another
  // device since the last run.
  await updateUserGroupIntoIsar({ ...deletedElsewhere, isPinned: false })
  agora.setCachedGroups(await getIsarData())
  client.goOnline()
  await eventually(() => expect(agora.conversationList).toHaveLength(25))
  // Group 120 is the 21st of 25 and would miss the cache, which holds 20. The message moves it to
  // the top, so finding it there shows that the current order is used.
  client.receiveMessage(messageIn('120'))
  await eventually(() => expect(agora.unreadTotal).toBe(1))
  agora.onClose()

  const writer = new GroupCacheWriter(agora, 0)
  writer.scheduleTopGroups()
  // If the outdated group 99 were kept beside the top 20, there would be 21 entries.
  await eventually(async () => expect(await getIsarData()).toHaveLength(20))
  expect((await getIsarData()).find(({ groupAgoraId }) => groupAgoraId === '120')).toMatchObject({
    groupName: 'Group 120',
    unreadCount: 1,
    lastMessage: { id: expect.any(String) },
    extension: JSON.stringify(game),
  })
  writer.stop()
  signInTestUser('2002')
  // A message was still being processed.
  writer.scheduleTopGroups()
  // Leaves time for a write that should not happen. The writer has been stopped and still refers
  // to the previous user's list, which must not end up in the cache of the user who is signed in
  // now.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(await getIsarData()).toEqual([])
})
