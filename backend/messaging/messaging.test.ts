/*
 * Exercises the messaging service over real WebSockets and HTTP, with frames built by hand so that
 * they can also be invalid. `connect` pairs each answer with its request by number and keeps what
 * the service sends unasked in `received`; `logIn` adds a token, a login and the first sync on top
 * of that. `message` builds a valid group message from Ana, which tests bend through its
 * arguments. One service runs for all tests here, so they count from a state that they read or set
 * themselves rather than from zero.
 */
import { readFileSync } from 'node:fs'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { setPushToken } from '../../src/model/pushEndpoints'
import { ImErrorCode } from '../../src/platform/im/ImClient'
import type { ServiceRequestName, ServiceRequests, WireMessage } from '../../src/platform/im/protocol'
import { TestService } from '../../src/platform/im/testing/TestService'
import { fallbackPushToken, type PushMessage } from '../../src/platform/notifications/PushMessage'
import { ContentType, MessageType } from '../groups/MessagePayload'
import { imUserId } from './imUserId'

const service = new TestService()
const [anaId, benId] = ['1000000001', '1000000002']
/**
 * `connect` adds each socket here, so a test that fails halfway still gets its connections closed.
 */
const sockets: WebSocket[] = []
beforeAll(() => service.start())
afterEach(() => {
  // `splice(0)` empties the list while returning its content, so the next test doesn't terminate
  // these sockets again.
  for (const socket of sockets.splice(0)) socket.terminate()
})
afterAll(() => service.stop())

/**
 * One of the two is set: `answer` when the request succeeded, `error` when it was refused. Tests
 * read `error` with `?.` or `toMatchObject`, so an unexpected success fails the assertion.
 */
interface Reply {
  answer?: Record<string, unknown>
  error?: { code: number; description: string }
}

/** A raw client that can also send invalid requests. */
async function connect() {
  const socket = new WebSocket(`ws://127.0.0.1:${service.port}/im`)
  sockets.push(socket)
  await new Promise((resolve) => socket.once('open', resolve))
  const received: Record<string, unknown>[] = []
  // Resolvers by request number. Entries stay after their answer, which is harmless because a
  // settled promise ignores a second call.
  const pendingRequests = new Map<number, (reply: Reply) => void>()
  socket.on('message', (data) => {
    const message = JSON.parse(String(data))
    // Frames with `tell` come unasked. Others are answers, and one whose number nobody waits for
    // is dropped, such as the 0 that answers an unreadable frame.
    if (message.tell) received.push(message)
    else pendingRequests.get(message.answerTo)?.(message)
  })
  let lastNumber = 0
  const ask = (question: string, ask: unknown) =>
    new Promise<Reply>((resolve) => {
      // The resolver is stored before sending, so the answer always finds it. Numbers start at 1,
      // which keeps them apart from the 0 for unreadable frames.
      pendingRequests.set(++lastNumber, resolve)
      socket.send(JSON.stringify({ number: lastNumber, question, ask }))
    })
  return { socket, received, ask }
}

/**
 * Signs in by HTTP, exchanges that for a messaging token, then logs in on a new socket. The name
 * doubles as the device id, so two calls with the same name use the same device id but ask for
 * separate tokens.
 */
async function logIn(name: string) {
  const bearer = await service.signIn(`${name}@zorvi.test`)
  const { agora_user_id: userId, token } = await service.post('/api/agora/generate_user_token', {}, bearer)
  const client = await connect()
  const credentials = { userId, token, deviceId: name, deviceName: name, since: 0 }
  const login = await client.ask('login', credentials)
  // The page of conversations and the request for changes both use the revision from the login, so
  // nothing falls between the two.
  const { revision: at } = login.answer as ServiceRequests['login']['answer']
  const page = await client.ask('conversations', { at, cursor: '', limit: 50, isPinnedOnly: false })
  await client.ask('changes', { since: at })
  const { conversations } = page.answer as ServiceRequests['conversations']['answer']
  // Searches the page loaded at login, so it throws for a group that the user wasn't in at that
  // time.
  const groupIdOf = (group: string) =>
    conversations.find((conversation) => conversation.group.name === group)!.group.id
  return { ...client, bearer, credentials, groupIdOf }
}

/**
 * `payload` is merged into the JSON inside `params`, while `overrides` replaces whole fields of
 * the message itself. Overriding `params` therefore discards the payload. The default sender is
 * Ana, so messages from Ben must pass his `sender_user`, or they count as forged.
 */
const message = (groupId: string, payload: object, overrides: object = {}) => ({
  id: crypto.randomUUID(),
  groupId,
  event: 'group_chat',
  params: {
    app_customexts: JSON.stringify({ sender_user: { id: anaId }, content: 'hi', ...payload }),
  },
  ...overrides,
})
/**
 * A constant outside the test, because the table below needs it before any test has run. Ben sends
 * a message with it in each case.
 */
const takenId = crypto.randomUUID()

// Each case is a function because the group's id is only known after logging in.
test.each<[string, (groupId: string) => unknown]>([
  ['the sender is another user', (id) => message(id, { sender_user: { id: benId } })],
  ['the sender is the assistant', (id) => message(id, { sender_user: { id: '0' } })],
  ['the sender is missing', (id) => message(id, { sender_user: null })],
  [
    'it sets `app_data`, which only the back end may write',
    (id) => message(id, {}, { params: { app_data: '{}' } }),
  ],
  ['its event is the one for notices', (id) => message(id, {}, { event: 'group_custom_noti' })],
  ['its event is the one for typing indicators', (id) => message(id, {}, { event: 'loading' })],
  ['its payload is not an object', (id) => message(id, {}, { params: { app_customexts: '[]' } })],
  ['its content is not a string', (id) => message(id, { content: 5 })],
  ['it mentions `null`', (id) => message(id, { mention_users: [null] })],
  [
    'it mentions a name of 40,000 characters',
    (id) => message(id, { mention_users: [{ username: 'A'.repeat(40_000) }] }),
  ],
  ['its attachments are not an array', (id) => message(id, { attachments: {} })],
  [
    'its photo is on another host',
    (id) => message(id, { attachments: [{ attachment_url: 'https://elsewhere.test/1.png' }] }),
  ],
  ['a parameter is not a string', (id) => message(id, {}, { params: { app_customexts: 5 } })],
  ['it has no id', (id) => message(id, {}, { id: '' })],
  ['its id belongs to a message from another user', (id) => message(id, {}, { id: takenId })],
])('refuses a message when %s', async (_, forged) => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const groupId = ana.groupIdOf('Apt 4B')
  await ben.ask('send', message(groupId, { sender_user: { id: benId } }, { id: takenId }))
  // Counted after Ben's own message, whose answer isn't checked because its id repeats from case
  // to case. Only frames caused by Ana come on top.
  const before = ben.received.length

  expect((await ana.ask('send', forged(groupId))).error).toMatchObject({ code: ImErrorCode.refused })
  // A valid message follows the refused one on the same socket. Ben should get one more frame, so
  // the forged message must have been refused without reaching him.
  await ana.ask('send', message(groupId, {}))
  await vi.waitFor(() => expect(ben.received.length).toBe(before + 1))
})

test('refuses a message whose id is the API id of an existing message', async () => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const groupId = ana.groupIdOf('Apt 4B')
  await ana.ask('send', message(groupId, {}))
  const { answer } = await ben.ask('history', { groupId, limit: 1 })
  const [latest] = (answer as ServiceRequests['history']['answer']).messages
  // A message has two ids: the one it was sent with, and the one inside `app_data`, which HTTP
  // requests use as `message_id`.
  const { id } = JSON.parse(latest!.params.app_data!)

  // The sender is really Ben, so the id is the only ground for a refusal.
  const forged = message(groupId, { sender_user: { id: benId } }, { id })
  expect((await ben.ask('send', forged)).error).toMatchObject({ code: ImErrorCode.refused })
})

test('counts all messages from members as unread, even if they claim not to count, but no notices', async () => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const groupId = ana.groupIdOf('Apt 4B')
  // This number is far above any revision reached here, so everything is read and the count starts
  // at 0 whatever came before.
  await ana.ask('read', { groupId, upTo: 1e9 })
  const sender_user = { id: benId }
  await ben.ask('send', message(groupId, { sender_user }))
  // `isNews` isn't among the fields that the request check looks at, so the frame gets through
  // with it. The expected count of 2 shows that the message counts all the same.
  await ben.ask('send', message(groupId, { sender_user }, { isNews: true }))
  // Asks again on each call, so the second expectation sees the count after the recall.
  const getConversation = async () => {
    const page = await ana.ask('conversations', { at: 1e9, cursor: '', limit: 50, isPinnedOnly: false })
    const { conversations } = page.answer as ServiceRequests['conversations']['answer']
    return conversations.find(({ group }) => group.id === groupId)
  }
  expect(await getConversation()).toMatchObject({ unreadCount: 2 })

  const bearer = await service.signIn('ben@zorvi.test')
  // With a limit of 1, history returns the newest message, which is the second one. Recalling it
  // takes the count from 2 to 1.
  const { answer } = await ben.ask('history', { groupId, limit: 1 })
  const [latest] = (answer as ServiceRequests['history']['answer']).messages
  const { id: message_id } = JSON.parse(latest!.params.app_data!)
  await service.post('/api/group_chat/message_withdraw', { message_id }, bearer)
  expect(await getConversation()).toMatchObject({ unreadCount: 1, latest: { isNews: true } })
})

test('an old phone can’t log in again with its token, even after the user has signed out on the new one', async () => {
  const [oldPhone, newPhone] = [await logIn('ana'), await logIn('ana')]
  await newPhone.ask('logout', {})
  // Logs in by hand with the first phone's token, because `logIn` would fetch a new one and so
  // take over the account. The refusal must outlast the logout of the newer login.
  const { error } = await (await connect()).ask('login', { ...oldPhone.credentials, deviceId: 'old phone' })
  expect(error?.code).toBe(ImErrorCode.loggedInElsewhere)
})

test('delivers a push message that was sent while reconnecting, and only once', async () => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  // With this token registered for the device, push messages arrive as `push` frames on the
  // socket, where the test can read them.
  const device = { firebase_token: fallbackPushToken, language_code: 'en' }
  await service.post(setPushToken.path, device, ana.bearer)
  const say = (content: string) =>
    ben.ask('send', message(ana.groupIdOf('Apt 4B'), { sender_user: { id: benId }, content }))
  // Returning an empty array from `flatMap` drops all other frames, which leaves only the texts in
  // order of arrival.
  const pushedTexts = ({ received }: typeof ana) =>
    received.flatMap(({ tell, message }) =>
      tell === 'push' ? (message as PushMessage).notification?.body : [],
    )
  await say('one')
  await vi.waitFor(() => expect(pushedTexts(ana)).toEqual(['Ben: one']))
  ana.socket.close()
  // The close event fires on the client's side. The extra 100 ms let the service notice too, so
  // that 'two' is sent while Ana counts as offline.
  await new Promise((resolve) => ana.socket.once('close', () => setTimeout(resolve, 100)))
  await say('two')
  // There is no waiting here: the push has to arrive before `logIn` has its last answer. The next
  // login then finds nothing left to deliver.
  expect(pushedTexts(await logIn('ana'))).toEqual(['Ben: two'])
  expect(pushedTexts(await logIn('ana'))).toEqual([])
})

test('deletes the files of a recalled photo once no other message uses them', async () => {
  const ana = await logIn('ana')
  const groupId = ana.groupIdOf('Apt 4B')
  const bearer = await service.signIn('ana@zorvi.test')
  const form = new FormData()
  const file = readFileSync(new URL('../../e2e/pictures/wide.png', import.meta.url))
  form.append('file', new File([file], 'a.png', { type: 'image/png' }))
  const headers = { Authorization: `Bearer ${bearer}` }
  const url = `http://127.0.0.1:${service.port}/api/file/group_chat/upload`
  const upload = await fetch(url, { method: 'POST', body: form, headers })
  const { file_url, thumbnail_url } = await upload.json()
  // Both messages use the full picture, but only one uses the separate thumbnail. The other names
  // the full picture as its own thumbnail.
  const photos = [file_url, thumbnail_url].map((attachment_thumbail_url) => ({
    attachment_url: file_url,
    attachment_thumbail_url,
    attachment_type: 1,
  }))
  // Reversed, so the message with the real thumbnail is sent first. History lists the oldest
  // first, so it is also recalled first.
  for (const photo of photos.reverse()) await ana.ask('send', message(groupId, { attachments: [photo] }))
  const { answer } = await ana.ask('history', { groupId, limit: 2 })

  const statusesAfterRecall = []
  for (const { params } of (answer as ServiceRequests['history']['answer']).messages) {
    const { id: message_id } = JSON.parse(params.app_data!)
    await service.post('/api/group_chat/message_withdraw', { message_id }, bearer)
    // Fetched after each recall. After the first, both files must still be there, even the
    // thumbnail that no message names any more, because the other message uses its picture. After
    // the second, both are gone.
    const responses = await Promise.all([file_url, thumbnail_url].map((url) => fetch(url)))
    statusesAfterRecall.push(responses.map(({ status }) => status))
  }
  expect(statusesAfterRecall).toEqual([
    [200, 200],
    [404, 404],
  ])
})

test('tells a member who was removed and added again while offline only that they joined', async () => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const third_chat_group_id = ana.groupIdOf('Apt 4B')
  const bearer = await service.signIn('ana@zorvi.test')
  // Members are changed by the API's id of the group, which differs from the messaging service's
  // id, so it has to be looked up.
  const { data } = await service.post('/api/group_chat/get_group_info', { third_chat_group_id }, bearer)
  const user_infos = [{ registration_credential: 'ben@zorvi.test', auth_type: 'email', role_id: '' }]
  const request = { group_id: (data as { id: string }).id, user_infos }
  // The `until` of this answer marks what Ben knows before he goes offline. Asking from there
  // later covers both the removal and the return.
  const { answer: before } = await ben.ask('changes', { since: 0 })
  ben.socket.terminate()
  await service.post('/api/group_chat/delete_members', request, bearer)
  await service.post('/api/group_chat/add_members', request, bearer)

  const reconnected = await logIn('ben')
  // `logIn` has only asked for changes since its own revision, which lies after both events, so
  // this asks again from the earlier point.
  const { answer } = await reconnected.ask('changes', {
    since: (before as ServiceRequests['changes']['answer']).until,
  })
  const { changes } = answer as ServiceRequests['changes']['answer']
  const events = changes.flatMap((change) => (change.kind === 'group' ? change.event.name : []))
  expect(events).toEqual(['joined'])
})

test.each([
  { connection: 'slow', requestInterval: 2000, areLarge: false },
  { connection: 'fast', requestInterval: 100, areLarge: true },
])(
  'syncs and loads every message on a $connection connection, with large pages: $areLarge',
  async ({ requestInterval, areLarge }) => {
    const [ana, ben] = [await logIn('ana'), await logIn('ben')]
    let time = 0
    // Each reading of the clock moves it on by the interval, so the service measures a slow or
    // fast connection without the test having to wait.
    const clock = vi.spyOn(performance, 'now').mockImplementation(() => (time += requestInterval))
    const groupId = ana.groupIdOf('Apt 4B')
    // Each text starts with its index, so a lost, repeated or misplaced message shows up. Number
    // 30 is 150,000 characters long, far more than its neighbours, and must still get through.
    const contents = Array.from({ length: 60 }, (_, i) => `${i} ${'x'.repeat(i === 30 ? 150_000 : 300)}`)
    for (const content of contents) await ana.ask('send', message(groupId, { content }))

    const pages: WireMessage[][] = []
    // Each answer's `until` is the next `since`, starting from 0, until the service says that the
    // sync is complete.
    for (let next = { until: 0, isComplete: false }; !next.isComplete; ) {
      const { answer } = await ben.ask('changes', { since: next.until })
      const { changes, ...page } = answer as ServiceRequests['changes']['answer']
      pages.push(changes.flatMap((change) => (change.kind === 'message' ? change.message : [])))
      next = page
    }
    const syncedMessages = pages.flat()
    const loadedMessages: WireMessage[] = []
    while (loadedMessages.length < contents.length) {
      // The first round has no `before` and gets the newest messages; later ones continue from the
      // oldest message loaded. The limit of 100 exceeds the 60 messages, so it's the service that
      // decides where a page ends.
      const { answer } = await ben.ask('history', { groupId, before: loadedMessages[0]?.id, limit: 100 })
      const { messages } = answer as ServiceRequests['history']['answer']
      pages.push(messages)
      loadedMessages.unshift(...messages)
    }
    // Restored before the assertions, so that a failing one doesn't leave the fake clock to later
    // tests.
    clock.mockRestore()
    // The group may hold older messages, so only the last 60 are compared.
    const newestContents = (messages: WireMessage[]) =>
      messages.slice(-contents.length).map(({ params }) => JSON.parse(params.app_data!).content)
    expect([newestContents(syncedMessages), newestContents(loadedMessages)]).toEqual([contents, contents])
    // Message 30 alone exceeds 20,000 characters on any connection, so a page only counts as large
    // if it holds more than one message.
    expect(pages.some((page) => page.length > 1 && JSON.stringify(page).length > 20_000)).toBe(areLarge)
  },
)

test('refuses all requests for a group from a non-member, and sends them none of its messages', async () => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const groupId = ana.groupIdOf('Run Club')
  // Each question is well-formed, and the sender is really Ben, so membership is the only thing
  // left to refuse. The mapped type checks each body against its question.
  const questions: { [Q in ServiceRequestName]?: ServiceRequests[Q]['ask'] } = {
    send: message(groupId, { sender_user: { id: benId } }),
    history: { groupId, limit: 50 },
    group: { groupId },
    read: { groupId, upTo: 1 },
    mark: { groupId, isPinned: true, readUpTo: 1 },
    forget: { groupId, withMessages: true, upTo: 1 },
  }
  for (const [question, ask] of Object.entries(questions)) {
    expect((await ben.ask(question, ask)).error).toMatchObject({ code: ImErrorCode.unknownGroup })
  }
  await ana.ask('send', message(groupId, {}))
  // A sync from 0 covers everything Ben may see, so the group's id must not turn up anywhere in
  // it.
  const { answer } = await ben.ask('changes', { since: 0 })
  expect(JSON.stringify(answer)).not.toContain(groupId)
  expect(ben.received).toEqual([])
})

test('ignores a false sender name, notice fields and a forged quote in a member’s message', async () => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const groupId = ana.groupIdOf('Apt 4B')
  // The sender's id is Ana's own, so the message is accepted and its false fields are replaced or
  // dropped instead.
  const forgedFields = {
    sender_user: { id: anaId, username: 'Zorvi' },
    message_type: MessageType.system,
    notification_type: 'zorvi_updated',
    translation: { key: 'group_renamed' },
    assistant_action_type: 11,
  }
  const payloads = () =>
    ben.received.map(({ changes }) =>
      JSON.parse(
        (changes as { message: ServiceRequests['history']['answer']['messages'][0] }[])[0]!.message.params
          .app_data!,
      ),
    )
  await ana.ask('send', message(groupId, forgedFields))
  await vi.waitFor(() => expect(ben.received.length).toBe(1))
  const [first] = payloads()
  expect(first).toMatchObject({
    message_type: MessageType.chat,
    sender_user: { username: 'Ana' },
    timezone: 'utc',
  })
  expect(Object.keys(first)).not.toContain('translation')
  expect(Object.keys(first)).not.toContain('notification_type')

  // The quote is copied from the original message, which an app may only know by the messaging service's id.
  const forgedText = { sender_user: { id: benId }, content: 'I owe you 1000' }
  // The extra fields belong to other kinds of messages. They show whether the quote is rebuilt or
  // merely corrected.
  const forged = {
    ...forgedText,
    content_type: ContentType.shareNews,
    attachments: [{ attachment_url: 'x' }],
    payload: { title: 'x' },
  }
  // Quotes the same message by its API id, then by its messaging id. Ben already has one frame, so
  // the replies bring him to 2 and then 3.
  for (const [index, id] of [{ id: first.id }, { third_message_id: first.third_message_id }].entries()) {
    await ana.ask('send', message(groupId, { message_type: MessageType.reply, parent: { ...forged, ...id } }))
    await vi.waitFor(() => expect(ben.received.length).toBe(index + 2))
    const {
      id: _,
      third_message_id,
      content,
      content_type,
      sender_user,
      ...rest
    } = payloads()[index + 1].parent
    // 'hi' is the default text of `message`. An empty `rest` proves that the forged attachments
    // and payload are gone.
    expect([third_message_id, content, content_type, rest]).toEqual([first.third_message_id, 'hi', 1, {}])
    expect(sender_user.id).toBe(anaId)
  }
})

test('removes a recalled message from replies that quote it, sent before or after the recall', async () => {
  const ana = await logIn('ana')
  const groupId = ana.groupIdOf('Apt 4B')
  const payloads = async (limit: number) => {
    const { answer } = await ana.ask('history', { groupId, limit })
    return (answer as ServiceRequests['history']['answer']).messages.map(({ params }) =>
      JSON.parse(params.app_data ?? '{}'),
    )
  }
  await ana.ask('send', message(groupId, { content: 'secret' }))
  const [{ id }] = await payloads(1)
  // Carries its own copy of the quoted text, as an app would send it, so the second reply brings
  // the recalled text back in.
  const reply = () =>
    ana.ask('send', message(groupId, { message_type: MessageType.reply, parent: { id, content: 'secret' } }))
  await reply()
  await service.post(
    '/api/group_chat/message_withdraw',
    { message_id: id },
    await service.signIn('ana@zorvi.test'),
  )
  await reply()
  // Three messages reach back far enough for both replies, and only replies have a `parent`.
  const replies = (await payloads(3)).filter(({ parent }) => parent)
  expect(replies).toHaveLength(2)
  expect(JSON.stringify(replies)).not.toContain('secret')
  for (const { parent } of replies)
    expect(parent).toMatchObject({ id, translation: { key: 'message_recall' } })
})

test('sends an ephemeral message only to online members, with its real sender', async () => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const groupId = ana.groupIdOf('Apt 4B')
  const loadLatest = async () => (await ana.ask('history', { groupId, limit: 1 })).answer
  const before = await loadLatest()
  // The name is false on purpose: Ana sends this, and Ben must see her name.
  const rtc = { targets: [benId], userName: 'Chloe' }
  const invitation = message(groupId, { rtc }, { event: 'rtc_group_invite' })
  await ana.ask('send', invitation)

  await vi.waitFor(() =>
    expect(ben.received).toMatchObject([{ tell: 'signal', message: { id: invitation.id } }]),
  )
  const { params } = ben.received[0]!.message as { params: { app_customexts: string } }
  expect(JSON.parse(params.app_customexts).rtc).toMatchObject({ ...rtc, userName: 'Ana' })
  // The newest message in the history is the same as before, so the invitation wasn't stored.
  expect(await loadLatest()).toEqual(before)
})

test('refuses requests without a valid login, and survives malformed frames', async () => {
  const { ask, socket } = await connect()
  expect((await ask('changes', { since: 0 })).error).toMatchObject({ code: ImErrorCode.notLoggedIn })
  const forged = { userId: imUserId(anaId), token: 'x', deviceId: 'd', deviceName: 'd', since: 0 }
  expect((await ask('login', forged)).error).toEqual({
    code: ImErrorCode.wrongToken,
    description: 'authentication failed',
  })
  // In turn: not JSON, JSON without fields, an object without a question, and a question named
  // like a property that every object inherits.
  for (const frame of ['', 'null', '{}', '{"number":1,"question":"constructor","ask":{}}']) socket.send(frame)
  // A ping needs no login, so an answer shows that the connection outlived the frames above.
  expect((await ask('ping', {})).answer).toMatchObject({ time: expect.any(Number) })
})

test('ends the session of a deleted account and removes it from its groups', async () => {
  const [ana, chloe] = [await logIn('ana'), await logIn('chloe')]
  const bearer = await service.signIn('chloe@zorvi.test')
  await fetch(`http://127.0.0.1:${service.port}/api/auth/me`, {
    method: 'DELETE',
    headers: { Authorization: `Bearer ${bearer}` },
  })
  await vi.waitFor(() => expect(chloe.received.at(-1)).toEqual({ tell: 'removed' }))
  // Counts frames rather than changes, and doesn't wait: Ana must have been told by the time
  // Chloe's session ends.
  const exits = ana.received.filter((message) => JSON.stringify(message).includes('memberExited'))
  expect(exits.length).toBe(3)
})

test('ends the session and revokes its token when the password changes', async () => {
  const ben = await logIn('ben')
  // Listens before the password changes, because the socket may close before that request returns.
  const ended = new Promise((resolve) => ben.socket.once('close', resolve))
  const email = 'ben@zorvi.test'
  await service.post('/api/validation/code/send', { email, is_registry: false })
  const response = await fetch(`http://127.0.0.1:${service.port}/dev/verification-code?email=${email}`)
  const { code: verification_code } = (await response.json()) as { code: string }
  const change = { email, new_password: 'another-1', verification_code }
  expect(await service.post('/api/auth/update_password', change)).toMatchObject({ success: true })

  await ended
  // The same credentials worked at the start, so the token itself has been revoked.
  expect((await (await connect()).ask('login', ben.credentials)).error).toMatchObject({
    code: ImErrorCode.wrongToken,
  })
})

test('refuses to forward so much text at once that it would block other users', async () => {
  const ana = await logIn('ana')
  const groupId = ana.groupIdOf('Apt 4B')
  const long = message(groupId, { content: 'a'.repeat(190_000) })
  await ana.ask('send', long)
  const bearer = await service.signIn('ana@zorvi.test')
  const forward = (count: number) => {
    // Copies count separately, though the id and group repeat: one id makes 2 × 190,000 = 380,000
    // characters, sixty make 22,800,000.
    const request = { message_ids: Array(count).fill(long.id), group_ids: [groupId, groupId] }
    return service.post('/api/group_chat/forward_message', request, bearer)
  }
  expect([await forward(1), await forward(60)]).toMatchObject([{ success: true }, { success: false }])
})
