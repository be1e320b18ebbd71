/*
 * Runs the assistant end to end: a test service and a simulated device exchange messages, with one
 * account, Ana, doing the asking. `beforeAll` signs her in and creates her group, and the
 * callbacks it registers collect what arrives there. A test calls `askAssistant`, which empties
 * that collection and sends a message, then polls with `vi.waitFor` until the expected reply has
 * come. Service, group and collected state are shared, so the tests rely on running one after
 * another. The last test takes its cases from the command table in the README.
 */
import 'fake-indexeddb/auto'
import { readFileSync } from 'node:fs'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { GroupAssistantActionType } from '../../src/model/message/GroupAssistantActionType'
import type { MessageFields } from '../../src/model/message/MessageFields'
import { parseMessageFields } from '../../src/model/message/parseMessage'
import { GroupCreateMessageModel } from '../../src/model/product/GroupCreateMessageModel'
import { SearchType } from '../../src/model/product/SearchType'
import { TestDevice } from '../../src/platform/im/testing/TestDevice'
import { TestService } from '../../src/platform/im/testing/TestService'
import { ContentType, MessageType } from '../groups/MessagePayload'

const service = new TestService()
const device = new TestDevice(service)
const { client } = device.openTab()
let accessToken = ''
/**
 * Undefined until the end of `beforeAll`. Messages that arrive earlier match no group and are
 * dropped, which is why the handlers read it with `?.`.
 */
let ownGroup: Record<string, unknown> | undefined
/** Messages in Ana's own chat with the assistant since the last `askAssistant`. */
let receivedMessages: MessageFields[] = []
/**
 * Counts edits in every conversation, and `askAssistant` doesn't reset it: a test that needs the
 * number sets it to 0 first.
 */
let editCount = 0
/** The messaging service's id of the latest message. */
let latestMessageId = ''

// The order matters: signing in needs the running service, the messaging login needs the token
// fetched with `accessToken`, and the handlers are in place before the login so that they miss
// nothing.
beforeAll(async () => {
  await service.start()
  accessToken = await service.signIn('ana@zorvi.test')
  const login = await service.post('/api/agora/generate_user_token', {}, accessToken)
  client.setHandlers('chat', 'test', {
    messagesReceived: (messages) => {
      const ownMessages = messages.filter(
        ({ conversationId }) => conversationId === ownGroup?.third_chat_group_id,
      )
      receivedMessages.push(...ownMessages.map((message) => parseMessageFields(message)!))
      // A batch without messages for this group leaves the previous id in place.
      latestMessageId = ownMessages.at(-1)?.id ?? latestMessageId
    },
    messageContentChanged(edited) {
      editCount++
      const message = parseMessageFields(edited)!
      // Replaces the message where it stands, so a streamed answer stays one entry in its original
      // position. An edit of a message from before the last question matches nothing here and is
      // merely counted.
      receivedMessages = receivedMessages.map((other) => (other.id === message.id ? message : other))
    },
  })
  client.startCallbacks()
  await client.login(String(login.agora_user_id), String(login.token))
  ownGroup = await service.post('/api/group_chat/create_group_zorvi', {}, accessToken)
})
afterAll(async () => {
  device.close()
  await service.stop()
})

const ana = '1000000001'

/**
 * The list is emptied before sending, so that a wait can't succeed on the answer to an earlier
 * question. The type `atAssistant` is enough to address the assistant, so `mentions` can hold
 * other people's names.
 */
const askAssistant = async (content: string, mentions: string[] = []) => {
  receivedMessages = []
  const payload = {
    sender_user: { id: ana },
    content,
    content_type: 1,
    message_type: MessageType.atAssistant,
    mention_users: mentions.map((username, index) => ({ id: String(index + 1), username })),
  }
  const params = { app_customexts: JSON.stringify(payload) }
  await client.send(client.createMessage(String(ownGroup?.third_chat_group_id), 'group_chat', params))
}
/**
 * Filters anew on each call. Call it inside `vi.waitFor`, because a result stored earlier would
 * not show later messages or edits.
 */
const assistantMessages = () =>
  receivedMessages.filter(
    ({ sender_user: sender, content_type }) =>
      sender?.id !== ana && content_type !== ContentType.welcomeToZorvi,
  )

test('shows a loading indicator, then streams the answer into one message', async () => {
  editCount = 0
  await askAssistant('what shall we cook for dinner?')
  // The pattern is tied to the end of the text, so that a partly streamed answer doesn't end the
  // wait too early.
  const expectedAnswer = { content: expect.stringMatching(/list\?$/), streaming_type: 1 }
  await vi.waitFor(() => expect(assistantMessages().at(-1)).toMatchObject(expectedAnswer))

  // Relies on the order of arrival: the two loading notices come first, then the answer. A further
  // message before them would shift all three.
  const [start, end, answer] = assistantMessages()
  expect([start?.loading_status, end?.loading_status]).toEqual([1, 2])
  // The loading notice refers to the question it belongs to, which is Ana's own message as it came
  // back to her device.
  expect(start?.start_message_id).toBe(
    receivedMessages.find(({ sender_user: sender }) => sender?.id === ana)?.id,
  )
  expect(answer).toMatchObject({
    message_type: MessageType.assistantReply,
    content: expect.stringContaining('**'),
  })
  // A single edit could deliver the whole text at once. More than one shows that it grew in steps.
  expect(editCount).toBeGreaterThan(1)
})

test('removes the whole name of a mention that starts with another member’s name', async () => {
  await askAssistant('@Al @Alex what can you do for me?', ['Al', 'Alex'])
  await vi.waitFor(() => expect(assistantMessages().at(-1)?.content).toContain('**search** for things'))
})

test('announces and delivers a report, which only members and users with a valid link can open', async () => {
  // Sent without an access token and under another host name, this prepares the check of
  // `product.cover` further down. The origin is stored per signed-in person, so Ana's must stay as
  // it was.
  await fetch(`http://localhost:${service.port}/api/unknown`)
  const groupId = String(ownGroup?.third_chat_group_id)
  // Sets the count to zero, so that `unreadCount` below covers this request alone.
  await client.markAllRead(groupId)
  await askAssistant('Could you write us a report about the best night trains?')
  await vi.waitFor(() => expect(assistantMessages().at(-1)?.translation?.key).toBe('complete_task'))
  // The confirmation and the report. The notices don't count as unread.
  expect((await client.conversation(groupId)).unreadCount).toBe(2)

  // Start and end are looked up by their action type, because other messages arrive around them.
  const start = assistantMessages().find(
    (message) => message.assistant_action_type === GroupAssistantActionType.generateThingStart,
  )
  const end = assistantMessages().find(
    (message) => message.assistant_action_type === GroupAssistantActionType.generateThingEnd,
  )
  expect(end?.payload).toMatchObject({ start_message_id: start?.id, title: 'The best night trains' })
  // The content of the end message is itself JSON. It describes the product, and its
  // `conversation_id` is the key for the requests below.
  const product = GroupCreateMessageModel.read(JSON.parse(end!.content!))!
  const report = await service.post(
    '/api/group_chat/get_report_content_from_conv_id',
    { conversation_id: product.conversation_id },
    accessToken,
  )
  expect(report).toMatchObject({ title: 'The best night trains', content: expect.stringContaining('## ') })
  // Ben isn't a member and hasn't opened a link yet, so neither route may give him a title or a
  // file. The final `?? undefined` lets a null pass like an absent field.
  for (const path of ['get_report_content_from_conv_id', 'get_file_url']) {
    const request = { conversation_id: product.conversation_id, mode: SearchType.aiSlides }
    const ben = await service.signIn('ben@zorvi.test')
    const response = await service.post(`/api/group_chat/${path}`, request, ben)
    expect(response.title ?? response.file_url ?? undefined).toBeUndefined()
  }
  // Anyone with the URL can open the report's page, but the id alone isn't enough.
  const page = product.link_url!
  // The pattern cuts the end of the URL from the underscore on, so "a_b" becomes "a".
  // `Promise.all` keeps the order, so 200 belongs to the full URL and 404 to the shortened one.
  const statuses = [page, page.replace(/_\w+$/, '')].map(async (url) => (await fetch(url)).status)
  expect(await Promise.all(statuses)).toEqual([200, 404])
  // A share link with just the id is refused. One with the name from the page's URL gives access.
  const ben = await service.signIn('ben@zorvi.test')
  // Ana is the sharer each time. What varies is the name in the link and, through the token, the
  // person who opens it.
  const openShareLink = (conversation_id: string, accessToken: string) => {
    const link = { conversation_id, sharer_user_id: ana, mode: '99' }
    return service.post('/api/group_chat/artifact/record_share', link, accessToken)
  }
  // These steps build on each other: the bare id is refused, the full name admits Ben, and after
  // that the bare id gives him the same result. Opening the full link first would hide the
  // refusal.
  expect(await openShareLink(product.conversation_id!, ben)).toMatchObject({ detail: expect.any(String) })
  const shared = await openShareLink(page.split('/').at(-1)!, ben)
  expect(await openShareLink(product.conversation_id!, ben)).toEqual(shared)
  // Ana made the report, so the id is enough for her, and it leads back to her own group.
  expect(await openShareLink(product.conversation_id!, accessToken)).toMatchObject({
    data: { group_id: ownGroup?.cooperation_group_id },
  })
  // Any website can open such a link, so a user who doesn't know Ana gets a group without her.
  const googleAccount = await service.post('/dev/google/token', { email: 'visitor@zorvi.test' })
  const login = await service.post('/api/auth/google/login', { token: googleAccount.access_token })
  const newGroup = await openShareLink(page.split('/').at(-1)!, String(login.access_token))
  // Asks for the group with Ana's token and takes success as membership. A response without
  // `success` counts as false.
  const isAnaIn = async ({ data }: Record<string, unknown>) =>
    (await service.post('/api/group_chat/get_group_info', data as object, accessToken)).success === true
  expect([await isAnaIn(shared), await isAnaIn(newGroup)]).toEqual([true, false])
  // Requests by others to `localhost` don't change the origin of the image URLs.
  expect(product.cover).toContain(`http://127.0.0.1:${service.port}/`)
  // The group has two ids: this one for the service's routes, and `third_chat_group_id` for
  // messaging.
  const list = { group_id: ownGroup?.cooperation_group_id }
  // The finished report must no longer be listed as running. The same request without a token gets
  // an error instead of a list.
  expect(await service.post('/api/group_chat/get_process_list', list, accessToken)).toMatchObject({
    process_length: 0,
  })
  expect(await service.post('/api/group_chat/get_process_list', list)).toMatchObject({
    detail: expect.stringContaining('sign in'),
  })
})

test('understands a short request in English from an app in Japanese', async () => {
  // The path doesn't matter: a hook reads the language header of each request from a signed-in
  // person before any route handles it.
  const setAppLanguage = (language: string) =>
    fetch(`http://localhost:${service.port}/api/unknown`, {
      headers: { Authorization: `Bearer ${accessToken}`, 'X-User-Language': language },
    })
  await setAppLanguage('ja')
  await askAssistant('research tea')
  await vi.waitFor(() => expect(assistantMessages().at(-1)?.translation?.key).toBe('complete_task'))
  // The service remembers the language per person, so it is set back for the tests that follow.
  await setAppLanguage('en')
})

test('tells the time in the asker’s time zone', async () => {
  // This zone is 5:45 ahead of UTC, so an answer in UTC or in a zone with whole hours would show
  // other minutes.
  const timezone = 'Asia/Kathmandu'
  await service.post('/api/set_timezone', { timezone }, accessToken)
  const now = () => new Date().toLocaleTimeString('en-US', { timeStyle: 'short', timeZone: timezone })
  const before = now()
  await askAssistant('What time is it?')
  // The minute may change while the answer is on its way. Asked at 9:59 and answered at 10:00,
  // both times are accepted.
  const times = () => [before, now()].map((time) => `It’s **${time}**.`)
  await vi.waitFor(() => expect(times()).toContain(assistantMessages().at(-1)?.content))
})

test('keeps the image of a shared template when it is forwarded', async () => {
  await askAssistant('share template')
  // Looks at all messages, whoever sent them, so that the forwarded copy is found too.
  const shared = () => receivedMessages.filter(({ notification_type: type }) => type === 'user_share_filters')
  await vi.waitFor(() => expect(shared()).toHaveLength(1))
  // Forwarding takes the messaging service's id, not the one in the message fields. It is read
  // after the wait, when the template is the latest message, and the copy goes to the same group.
  const request = { message_ids: [latestMessageId], group_ids: [ownGroup?.third_chat_group_id] }
  await service.post('/api/group_chat/forward_message', request, accessToken)
  await vi.waitFor(() => expect(shared()).toHaveLength(2))
  expect(shared()[1]!.payload).toEqual(shared()[0]!.payload)
})

test('starts a game on request, with a card for joining it', async () => {
  await askAssistant('game')
  // Until the card is there, reading `game_info` of undefined throws, and `vi.waitFor` tries
  // again. It then returns the card.
  const card = await vi.waitFor(
    () => assistantMessages().find(({ game_info: game }) => game?.game_sub_group_id)!.game_info!,
  )
  const user_infos = [{ registration_credential: '', auth_type: '' }]
  const request = { group_id: card.game_sub_group_id, user_infos }
  expect(await service.post('/api/group_chat/join_game_group', request, accessToken)).toMatchObject({
    success: true,
  })
})

/**
 * Read while the module loads, because `test.each` needs its cases before any test runs.
 */
const readme = readFileSync(new URL('./README.md', import.meta.url), 'utf8')
const [, readmeCommandTable = ''] = readme.split('## Commands')
/**
 * Takes the first cell of each row if it is in backticks: "| `game` | … |" gives "game". The
 * heading and the divider have none and are skipped.
 */
const readmeCommands = [...readmeCommandTable.matchAll(/^\| `(.+?)` +\|/gm)].map(([, command]) => command!)

test.each(readmeCommands)('answers "%s" with messages that the app can show', async (command) => {
  await askAssistant(command)
  // A default answer would mean that no command matches.
  const isFromCommand = (message: MessageFields) =>
    message.translation ||
    message.message_type !== MessageType.assistantReply ||
    message.attachments ||
    message.voice ||
    message.assistant_action_type !== GroupAssistantActionType.chat
  // Messages without a `message_type`, or with 0, are left out.
  const visibleMessages = () =>
    receivedMessages.filter((message) => message.sender_user?.id !== ana && message.message_type)
  // For "recall" any visible message will do. The other commands need one that `isFromCommand`
  // accepts.
  await vi.waitFor(() =>
    expect(command === 'recall' ? visibleMessages() : visibleMessages().filter(isFromCommand)).not.toEqual(
      [],
    ),
  )

  // A command may send several messages. The pause lets later ones arrive, so that the loop checks
  // them as well.
  await new Promise((resolve) => setTimeout(resolve, 30))
  for (const { message_type: type, content_type: contentType } of visibleMessages()) {
    // A missing type fails too, since comparing undefined with a number gives false.
    expect([type! <= 10, contentType! <= 9]).toEqual([true, true])
  }
})
