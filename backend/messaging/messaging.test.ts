import { readFileSync } from 'node:fs'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { setPushToken } from '../../src/model/pushCalls'
import type { Question, Questions, WireMessage } from '../../src/platform/im/protocol'
import { TestService } from '../../src/platform/im/testing/TestService'
import { messagingPushToken, type PushMessage } from '../../src/platform/notifications/PushMessage'

const service = new TestService()
const sockets: WebSocket[] = []
beforeAll(() => service.start())
afterEach(() => {
  for (const socket of sockets.splice(0)) socket.terminate()
})
afterAll(() => service.stop())

interface Reply {
  answer?: Record<string, unknown>
  error?: { code: number; description: string }
}

/** A client that says what it likes. */
async function connect() {
  const socket = new WebSocket(`ws://127.0.0.1:${service.port}/im`)
  sockets.push(socket)
  await new Promise((resolve) => socket.once('open', resolve))
  const told: Record<string, unknown>[] = []
  const waiting = new Map<number, (reply: Reply) => void>()
  socket.on('message', (data) => {
    const message = JSON.parse(String(data))
    if (message.tell) told.push(message)
    else waiting.get(message.answerTo)?.(message)
  })
  let count = 0
  const ask = (question: string, ask: unknown) =>
    new Promise<Reply>((resolve) => {
      waiting.set(++count, resolve)
      socket.send(JSON.stringify({ number: count, question, ask }))
    })
  return { socket, told, ask }
}

async function logIn(name: string) {
  const bearer = await service.signIn(`${name}@zorvi.test`)
  const { agora_user_id: userId, token } = await service.post('/api/agora/generate_user_token', {}, bearer)
  const client = await connect()
  const credentials = { userId, token, deviceId: name, deviceName: name, since: 0 }
  const login = await client.ask('login', credentials)
  const { revision: at } = login.answer as Questions['login']['answer']
  const page = await client.ask('conversations', { at, cursor: '', limit: 50, isPinnedOnly: false })
  await client.ask('changes', { since: at })
  const { conversations } = page.answer as Questions['conversations']['answer']
  const idOf = (group: string) =>
    conversations.find((conversation) => conversation.group.name === group)!.group.id
  return { ...client, credentials, idOf }
}

const message = (groupId: string, payload: object, more: object = {}) => ({
  id: crypto.randomUUID(),
  groupId,
  event: 'group_chat',
  params: {
    app_customexts: JSON.stringify({ sender_user: { id: '1000000001' }, content: 'hi', ...payload }),
  },
  ...more,
})
const takenId = crypto.randomUUID()

test.each<[string, (groupId: string) => unknown]>([
  ['the sender is somebody else', (id) => message(id, { sender_user: { id: '1000000002' } })],
  ['the sender is the assistant', (id) => message(id, { sender_user: { id: '0' } })],
  ['the sender is missing', (id) => message(id, { sender_user: null })],
  ['it carries what only the back end writes', (id) => message(id, {}, { params: { app_data: '{}' } })],
  ['it looks like a notice', (id) => message(id, {}, { event: 'group_custom_noti' })],
  ['it looks like the assistant thinking', (id) => message(id, {}, { event: 'loading' })],
  ['its payload is no object', (id) => message(id, {}, { params: { app_customexts: '[]' } })],
  ['its words are no text', (id) => message(id, { content: 5 })],
  ['it mentions nobody', (id) => message(id, { mention_users: [null] })],
  ['it mentions a whole book', (id) => message(id, { mention_users: [{ username: 'A'.repeat(40_000) }] })],
  ['its files are no list', (id) => message(id, { attachments: {} })],
  ['a parameter is no text', (id) => message(id, {}, { params: { app_customexts: 5 } })],
  ['it has no id', (id) => message(id, {}, { id: '' })],
  ['its id belongs to a message of somebody else', (id) => message(id, {}, { id: takenId })],
])('refuses a message when %s', async (_, forged) => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const groupId = ana.idOf('Apt 4B')
  await ben.ask('send', message(groupId, { sender_user: { id: '1000000002' } }, { id: takenId }))
  const before = ben.told.length

  expect((await ana.ask('send', forged(groupId))).error).toMatchObject({ code: 508 })
  await ana.ask('send', message(groupId, {}))
  await vi.waitFor(() => expect(ben.told.length).toBe(before + 1))
})

test('nobody takes the place of a message by the id that the back end gave it', async () => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const groupId = ana.idOf('Apt 4B')
  await ana.ask('send', message(groupId, {}))
  const { answer } = await ben.ask('history', { groupId, limit: 1 })
  const [latest] = (answer as Questions['history']['answer']).messages
  const { id } = JSON.parse(latest!.params.app_data!)

  const forged = message(groupId, { sender_user: { id: '1000000002' } }, { id })
  expect((await ben.ask('send', forged)).error).toMatchObject({ code: 508 })
})

test('what has happened in a group counts as unread for nobody, what its members say always does', async () => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const groupId = ana.idOf('Apt 4B')
  await ana.ask('read', { groupId, upTo: 1e9 })
  const sender_user = { id: '1000000002' }
  await ben.ask('send', message(groupId, { sender_user }))
  await ben.ask('send', message(groupId, { sender_user }, { isNews: true }))
  const bearer = await service.signIn('ben@zorvi.test')
  const { answer } = await ben.ask('history', { groupId, limit: 1 })
  const [latest] = (answer as Questions['history']['answer']).messages
  const { id: message_id } = JSON.parse(latest!.params.app_data!)
  await service.post('/api/group_chat/message_withdraw', { message_id }, bearer)

  const page = await ana.ask('conversations', { at: 1e9, cursor: '', limit: 50, isPinnedOnly: false })
  const { conversations } = page.answer as Questions['conversations']['answer']
  const conversation = conversations.find(({ group }) => group.id === groupId)
  expect(conversation).toMatchObject({ unreadCount: 1, latest: { isNews: true } })
})

test('what is pushed while a connection is replaced comes with the next one', async () => {
  const bearer = await service.signIn('ana@zorvi.test')
  await service.post(setPushToken.path, { firebase_token: messagingPushToken, language_code: 'en' }, bearer)
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const say = (content: string) =>
    ben.ask('send', message(ana.idOf('Apt 4B'), { sender_user: { id: '1000000002' }, content }))
  const pushed = ({ told }: typeof ana) =>
    told.flatMap(({ tell, message }) => (tell === 'push' ? (message as PushMessage).notification?.body : []))
  await say('one')
  await vi.waitFor(() => expect(pushed(ana)).toEqual(['Ben: one']))
  ana.socket.close()
  await new Promise((resolve) => ana.socket.once('close', () => setTimeout(resolve, 100)))
  await say('two')
  expect(pushed(await logIn('ana'))).toEqual(['Ben: two'])
  expect(pushed(await logIn('ana'))).toEqual([])
})

test('a photo that was taken back is gone once no other message has it', async () => {
  const ana = await logIn('ana')
  const groupId = ana.idOf('Apt 4B')
  const bearer = await service.signIn('ana@zorvi.test')
  const form = new FormData()
  const photo = readFileSync(new URL('../../e2e/pictures/wide.png', import.meta.url))
  form.append('file', new File([photo], 'a.png', { type: 'image/png' }))
  const headers = { Authorization: `Bearer ${bearer}` }
  const address = `http://127.0.0.1:${service.port}/api/file/group_chat/upload`
  const upload = await fetch(address, { method: 'POST', body: form, headers })
  const { file_url, thumbnail_url } = await upload.json()
  const photos = [file_url, thumbnail_url].map((attachment_thumbail_url) => ({
    attachment_url: file_url,
    attachment_thumbail_url,
    attachment_type: 1,
  }))
  for (const photo of photos.reverse()) await ana.ask('send', message(groupId, { attachments: [photo] }))
  const { answer } = await ana.ask('history', { groupId, limit: 2 })

  const left = []
  for (const { params } of (answer as Questions['history']['answer']).messages) {
    const { id: message_id } = JSON.parse(params.app_data!)
    await service.post('/api/group_chat/message_withdraw', { message_id }, bearer)
    const replies = await Promise.all([file_url, thumbnail_url].map((url) => fetch(url)))
    left.push(replies.map(({ status }) => status))
  }
  expect(left).toEqual([
    [200, 200],
    [404, 404],
  ])
})

test('who was removed and added again while away hears that they have come, not that they went', async () => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const third_chat_group_id = ana.idOf('Apt 4B')
  const bearer = await service.signIn('ana@zorvi.test')
  const { data } = await service.post('/api/group_chat/get_group_info', { third_chat_group_id }, bearer)
  const user_infos = [{ registration_credential: 'ben@zorvi.test', auth_type: 'email', role_id: '' }]
  const question = { group_id: (data as { id: string }).id, user_infos }
  const { answer: before } = await ben.ask('changes', { since: 0 })
  ben.socket.terminate()
  await service.post('/api/group_chat/delete_members', question, bearer)
  await service.post('/api/group_chat/add_members', question, bearer)

  const again = await logIn('ben')
  const { answer } = await again.ask('changes', { since: (before as Questions['changes']['answer']).until })
  const { changes } = answer as Questions['changes']['answer']
  const events = changes.flatMap((change) => (change.kind === 'group' ? change.event.name : []))
  expect(events).toEqual(['joined'])
})

test.each([
  { line: 'slow', wait: 2000, areLarge: false },
  { line: 'quick', wait: 100, areLarge: true },
])('what was missed or said before comes whole, in parts for a $line line', async ({ wait, areLarge }) => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  let time = 0
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => (time += wait))
  const groupId = ana.idOf('Apt 4B')
  const words = Array.from({ length: 60 }, (_, i) => `${i} ${'x'.repeat(i === 30 ? 150_000 : 300)}`)
  for (const content of words) await ana.ask('send', message(groupId, { content }))

  const parts: WireMessage[][] = []
  for (let next = { until: 0, isComplete: false }; !next.isComplete; ) {
    const { answer } = await ben.ask('changes', { since: next.until })
    const { changes, ...page } = answer as Questions['changes']['answer']
    parts.push(changes.flatMap((change) => (change.kind === 'message' ? change.message : [])))
    next = page
  }
  const missed = parts.flat()
  const said: WireMessage[] = []
  while (said.length < words.length) {
    const { answer } = await ben.ask('history', { groupId, before: said[0]?.id, limit: 100 })
    const { messages } = answer as Questions['history']['answer']
    parts.push(messages)
    said.unshift(...messages)
  }
  clock.mockRestore()
  const newest = (messages: WireMessage[]) =>
    messages.slice(-words.length).map(({ params }) => JSON.parse(params.app_data!).content)
  expect([newest(missed), newest(said)]).toEqual([words, words])
  expect(parts.some((part) => part.length > 1 && JSON.stringify(part).length > 20_000)).toBe(areLarge)
})

test('nothing of a group reaches who is not in it', async () => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const groupId = ana.idOf('Run Club')
  const questions: { [Q in Question]?: Questions[Q]['ask'] } = {
    send: message(groupId, { sender_user: { id: '1000000002' } }),
    history: { groupId, limit: 50 },
    group: { groupId },
    read: { groupId, upTo: 1 },
    mark: { groupId, isPinned: true, readUpTo: 1 },
    forget: { groupId, withMessages: true, upTo: 1 },
  }
  for (const [question, ask] of Object.entries(questions)) {
    expect((await ben.ask(question, ask)).error).toMatchObject({ code: 600 })
  }
  await ana.ask('send', message(groupId, {}))
  const { answer } = await ben.ask('changes', { since: 0 })
  expect(JSON.stringify(answer)).not.toContain(groupId)
  expect(ben.told).toEqual([])
})

test('a member’s message says who wrote it, whatever else its app claims, and quotes truly', async () => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const groupId = ana.idOf('Apt 4B')
  const claims = {
    sender_user: { id: '1000000001', username: 'Zorvi' },
    message_type: 3,
    notification_type: 'zorvi_updated',
    translation: { key: 'group_renamed' },
    assistant_action_type: 11,
  }
  const payloads = () =>
    ben.told.map(({ changes }) =>
      JSON.parse(
        (changes as { message: Questions['history']['answer']['messages'][0] }[])[0]!.message.params
          .app_data!,
      ),
    )
  await ana.ask('send', message(groupId, claims))
  await vi.waitFor(() => expect(ben.told.length).toBe(1))
  const [first] = payloads()
  expect(first).toMatchObject({ message_type: 1, sender_user: { username: 'Ana' }, timezone: 'utc' })
  expect(Object.keys(first)).not.toContain('translation')
  expect(Object.keys(first)).not.toContain('notification_type')

  // All of a quote comes from the message itself, which may have been known by the service's id only.
  const words = { sender_user: { id: '1000000002' }, content: 'I owe you 1000' }
  const forged = {
    ...words,
    content_type: 5,
    attachments: [{ attachment_url: 'x' }],
    payload: { title: 'x' },
  }
  for (const [index, id] of [{ id: first.id }, { third_message_id: first.third_message_id }].entries()) {
    await ana.ask('send', message(groupId, { message_type: 2, parent: { ...forged, ...id } }))
    await vi.waitFor(() => expect(ben.told.length).toBe(index + 2))
    const {
      id: _,
      third_message_id,
      content,
      content_type,
      sender_user,
      ...rest
    } = payloads()[index + 1].parent
    expect([third_message_id, content, content_type, rest]).toEqual([first.third_message_id, 'hi', 1, {}])
    expect(sender_user.id).toBe('1000000001')
  }
})

test('a message that is taken back is gone from the quotes too, earlier and later ones', async () => {
  const ana = await logIn('ana')
  const groupId = ana.idOf('Apt 4B')
  const payloads = async (limit: number) => {
    const { answer } = await ana.ask('history', { groupId, limit })
    return (answer as Questions['history']['answer']).messages.map(({ params }) =>
      JSON.parse(params.app_data ?? '{}'),
    )
  }
  await ana.ask('send', message(groupId, { content: 'secret' }))
  const [{ id }] = await payloads(1)
  const reply = () =>
    ana.ask('send', message(groupId, { message_type: 2, parent: { id, content: 'secret' } }))
  await reply()
  await service.post(
    '/api/group_chat/message_withdraw',
    { message_id: id },
    await service.signIn('ana@zorvi.test'),
  )
  await reply()
  const replies = (await payloads(3)).filter(({ parent }) => parent)
  expect(replies).toHaveLength(2)
  expect(JSON.stringify(replies)).not.toContain('secret')
  for (const { parent } of replies)
    expect(parent).toMatchObject({ id, translation: { key: 'message_recall' } })
})

test('signals reach who is online, name their true sender, and are kept nowhere', async () => {
  const [ana, ben] = [await logIn('ana'), await logIn('ben')]
  const groupId = ana.idOf('Apt 4B')
  const last = async () => (await ana.ask('history', { groupId, limit: 1 })).answer
  const before = await last()
  const rtc = { targets: ['1000000002'], userName: 'Chloe' }
  const call = message(groupId, { rtc }, { event: 'rtc_group_invite' })
  await ana.ask('send', call)

  await vi.waitFor(() => expect(ben.told).toMatchObject([{ tell: 'signal', message: { id: call.id } }]))
  const { params } = ben.told[0]!.message as { params: { app_customexts: string } }
  expect(JSON.parse(params.app_customexts).rtc).toMatchObject({ ...rtc, userName: 'Ana' })
  expect(await last()).toEqual(before)
})

test('nobody gets in without a login, and no frame brings the service down', async () => {
  const { ask, socket } = await connect()
  expect((await ask('changes', { since: 0 })).error).toMatchObject({ code: 201 })
  const forged = { userId: 'zorvi_user_1000000001', token: 'x', deviceId: 'd', deviceName: 'd', since: 0 }
  expect((await ask('login', forged)).error).toEqual({ code: 202, description: 'authentication failed' })
  for (const frame of ['', 'null', '{}', '{"number":1,"question":"constructor","ask":{}}']) socket.send(frame)
  expect((await ask('ping', {})).answer).toMatchObject({ time: expect.any(Number) })
})

test('a deleted account ends its session and leaves its groups', async () => {
  const [ana, chloe] = [await logIn('ana'), await logIn('chloe')]
  const bearer = await service.signIn('chloe@zorvi.test')
  await fetch(`http://127.0.0.1:${service.port}/api/auth/me`, {
    method: 'DELETE',
    headers: { Authorization: `Bearer ${bearer}` },
  })
  await vi.waitFor(() => expect(chloe.told.at(-1)).toEqual({ tell: 'removed' }))
  const exits = ana.told.filter((told) => JSON.stringify(told).includes('memberExited'))
  expect(exits.length).toBe(3)
})

test('a new password ends the session, and lets nobody in who had the old one', async () => {
  const ben = await logIn('ben')
  const ended = new Promise((resolve) => ben.socket.once('close', resolve))
  const email = 'ben@zorvi.test'
  await service.post('/api/validation/code/send', { email, is_registry: false })
  const reply = await fetch(`http://127.0.0.1:${service.port}/dev/verification-code?email=${email}`)
  const { code: verification_code } = (await reply.json()) as { code: string }
  const change = { email, new_password: 'another-1', verification_code }
  expect(await service.post('/api/auth/update_password', change)).toMatchObject({ success: true })

  await ended
  expect((await (await connect()).ask('login', ben.credentials)).error).toMatchObject({ code: 202 })
})

test('nobody can forward so much at once that all others wait', async () => {
  const ana = await logIn('ana')
  const groupId = ana.idOf('Apt 4B')
  const long = message(groupId, { content: 'a'.repeat(190_000) })
  await ana.ask('send', long)
  const bearer = await service.signIn('ana@zorvi.test')
  const forward = (count: number) => {
    const question = { message_ids: Array(count).fill(long.id), group_ids: [groupId, groupId] }
    return service.post('/api/group_chat/forward_message', question, bearer)
  }
  expect([await forward(1), await forward(60)]).toMatchObject([{ success: true }, { success: false }])
})
