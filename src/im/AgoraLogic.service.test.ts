/*
 * Sends real traffic between two signed-in users through one TestService and checks what the first
 * user's AgoraLogic makes of it. signIn turns an email into a request function and messaging
 * credentials; the first user's function takes the place of ApiProvider in the locator, while the
 * second user drives a plain client without AgoraLogic. The test is one long sequence: each step
 * builds on the messages and read state that earlier steps left behind, up to a restart on the
 * same device and the cleanup of the session.
 */
import 'fake-indexeddb/auto'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { ApiProvider } from '../core/ApiProvider'
import { locator } from '../core/ServiceLocator'
import { sessionLifecycle } from '../core/SessionLifecycle'
import { signInTestUser } from '../core/testing/signInTestUser'
import { openTestDatabase } from '../database/testing/testDatabase'
import { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import { GroupMessaging } from '../model/message/GroupMessaging'
import { parseMessage } from '../model/message/parseMessage'
import { getImToken } from '../model/person/ownEndpoints'
import { TestDevice } from '../platform/im/testing/TestDevice'
import { TestService } from '../platform/im/testing/TestService'
import { AgoraAboutUtils } from './AgoraAboutUtils'
import { AgoraLogic } from './AgoraLogic'
import { sendShareComment, sendShareMessage } from './sendShareMessage'

const service = new TestService()
beforeAll(() => service.start())
afterAll(() => service.stop())

const textMessage = (content: string) => ({ content, message_type: 1, content_type: 1 })

/** Signs a user in to the demo back end and gets their messaging token. */
async function signIn(email: string) {
  const bearer = await service.signIn(email)
  // The method argument is ignored: each call is posted with the user's bearer token, and the
  // status is fixed at 200. A failure in service.post therefore rejects instead of arriving as
  // another status.
  const request = async (_: string, path: string, body = {}) => ({
    status: 200,
    body: await service.post(path, body, bearer),
  })
  const { body } = await request('POST', getImToken.path)
  const [imUserId, token] = [String(body.agora_user_id), String(body.token)]
  // Login needs the full messaging id, but sender_user and mention_users carry the id without its
  // prefix, so both forms are returned.
  return { request, imUserId, token, id: imUserId.replace('zorvi_user_', '') }
}

test('two users exchange messages through the demo back end, which updates the list of chats', {
  timeout: 20_000,
}, async () => {
  await openTestDatabase()
  const ana = await signIn('ana@zorvi.test')
  signInTestUser(ana.id)
  locator.put(ApiProvider, () => ({ request: ana.request }) as unknown as ApiProvider)
  const anasPhone = new TestDevice(service)
  const agora = locator.put(AgoraLogic, () => new AgoraLogic(anasPhone.openTab().client))
  await agora.initSDK('zorvi#test')
  agora.sign()
  await vi.waitFor(() => expect(agora.zorviGroupId).not.toBe(''), 5000)
  const group = agora.filterConversationList.find(({ name }) => name === 'Apt 4B')!.imGroupId

  const ben = await signIn('ben@zorvi.test')
  const bensPhone = new TestDevice(service)
  const bensClient = bensPhone.openTab().client
  await bensClient.init('zorvi#test', ben.imUserId)
  await bensClient.login(ben.imUserId, ben.token)
  const lastText = () => {
    const message = agora.lastMessageMap.get(group)
    return message && parseMessage(message)?.content
  }
  // The group may already hold unread messages, so the later check compares with this count plus
  // one instead of a fixed number.
  const unread = agora.unreadCountMap.get(group)!
  const mention = { message_type: 5, mention_users: [{ id: ana.id, username: 'Ana' }] }
  // The order of the spreads matters: the message_type 5 of the mention replaces the 1 that
  // textMessage sets.
  const payload = { ...textMessage('Are you coming?'), ...mention, sender_user: { id: ben.id } }
  await bensClient.send(
    bensClient.createMessage(group, 'group_chat', { app_customexts: JSON.stringify(payload) }),
  )
  await vi.waitFor(() => expect(lastText()).toBe('Are you coming?'))
  expect(agora.filterConversationList[0]?.imGroupId).toBe(group)
  expect([agora.unreadCountMap.get(group), agora.mentionMeMap.get(group)]).toEqual([unread + 1, true])
  await agora.refreshUnread(group)
  expect([agora.unreadCountMap.get(group), agora.mentionMeMap.get(group)]).toEqual([0, false])

  const messaging = locator.find(GroupMessaging)
  await messaging.sendTextMessageMap(group, { ...textMessage('Sure'), sender_user: { id: ana.id } })
  await vi.waitFor(() => expect(lastText()).toBe('Sure'))
  const card = new GroupChatMessageModel({
    content: 'Report',
    content_type: 6,
    payload: { shareUrl: 'https://a/b' },
  })
  expect(await sendShareMessage(group, card)).toBe(true)
  expect(await sendShareComment(group, 'Look')).toBe(true)
  await vi.waitFor(() => expect(lastText()).toBe('Look'))
  const history = await messaging.fetchHistoryMessages(undefined, group)
  const texts = history?.items.map((message) => parseMessage(message)?.content)
  // History comes newest first. The slice ignores whatever the group contained before this test.
  expect(texts?.slice(0, 4)).toEqual(['Look', 'Report', 'Sure', 'Are you coming?'])
  expect(await AgoraAboutUtils.getGroupCount(group)).toBeGreaterThan(1)

  // After a restart, the list is complete before there's a connection.
  locator.delete(AgoraLogic)
  // A new tab on the same device can use what the first one stored. sign() isn't called on this
  // instance, so the list can't depend on a login.
  const restarted = locator.put(AgoraLogic, () => new AgoraLogic(anasPhone.openTab().client))
  await restarted.initSDK('zorvi#test')
  expect(restarted.filterConversationList.map(({ imGroupId }) => imGroupId)).toEqual(
    agora.filterConversationList.map(({ imGroupId }) => imGroupId),
  )

  await sessionLifecycle.cleanUpSession()
  // The cleanup has to do both: unregister AgoraLogic and end the login of its client, which is
  // still reachable through the local variable.
  expect([locator.maybeFind(AgoraLogic), restarted.client.isLoginBefore]).toEqual([undefined, false])
  await bensClient.logout()
  anasPhone.close()
  bensPhone.close()
})
