import 'fake-indexeddb/auto'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest'
import { serverClock } from '../serverClock'
import type { ImConversation, ImMessage } from './ImClient'
import { ImStore } from './ImStore'
import { type Change, createImError } from './protocol'
import { TestDevice, type TestTab } from './testing/TestDevice'
import { TestService } from './testing/TestService'

interface Person {
  id: string
  bearer: string
  device: TestDevice
  tab: TestTab
}

const people = { ana: '1000000001', ben: '1000000002' }

async function signIn(service: TestService, name: keyof typeof people): Promise<Person> {
  const bearer = await service.signIn(`${name}@zorvi.test`)
  const device = new TestDevice(service)
  const person = { id: people[name], bearer, device, tab: device.openTab() }
  await logIn(service, person)
  return person
}

async function logIn(service: TestService, { bearer, tab }: Person): Promise<void> {
  const { agora_user_id: userId, token } = await service.post('/api/agora/generate_user_token', {}, bearer)
  await tab.client.init('', String(userId))
  await tab.client.login(String(userId), String(token))
  tab.client.startCallbacks()
}

const imUserId = ({ id }: Person) => `zorvi_user_${id}`

const write = ({ id, tab: { client } }: Person, groupId: string, content: string) => {
  const payload = JSON.stringify({ sender_user: { id }, content, message_type: 1, content_type: 1 })
  return client.createMessage(groupId, 'group_chat', { app_customexts: payload })
}

const payloadOf = (message: ImMessage) => JSON.parse(message.body.params.app_data ?? '{}')

/** Everything that the device keeps of a conversation, oldest first. */
async function keptBy({ tab: { client } }: Person, groupId: string): Promise<ImMessage[]> {
  const messages: ImMessage[] = []
  for (;;) {
    const page = await client.messages(groupId, messages[0]?.id)
    if (page.length === 0) return messages
    messages.unshift(...page)
  }
}

/** The same numbers for the same seed. */
function dice(seed: number): (sides: number) => number {
  let state = seed
  return (sides) => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return Math.floor((state / 2 ** 32) * sides)
  }
}

async function allConversations({ client }: Person['tab']): Promise<ImConversation[]> {
  const all: ImConversation[] = []
  for await (const part of client.conversationBatches()) all.push(...part)
  return all
}

const groupCalled = async ({ tab }: Person, name: string) =>
  (await allConversations(tab)).find((conversation) => conversation.name === name)!.id

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

test.each([1, 2, 3])(
  'whatever happens on the way, both sides end with the same messages (%i)',
  async (seed) => {
    const roll = dice(seed)
    const folder = mkdtempSync(join(tmpdir(), 'zorvi-im-'))
    const service = new TestService(join(folder, 'state.jsonl'))
    await service.start()
    const both = [await signIn(service, 'ana'), await signIn(service, 'ben')]
    const groupId = await groupCalled(both[0]!, 'Apt 4B')
    const expected = new Set<string>()

    const reopen = async (person: Person) => {
      person.tab = person.device.openTab()
      await person.tab.client.init('', imUserId(person))
    }
    const accidents: ((person: Person) => unknown)[] = [
      ({ tab }) => tab.dropConnection(),
      ({ tab }) => tab.kill(),
      // A second tab, which takes over.
      reopen,
      async () => {
        await service.stop()
        await service.start()
      },
      async ({ tab, bearer }) => {
        const latest = (await tab.client.messages(groupId)).findLast(({ body }) => body.params.app_data)!
        const vote = { third_message_id: latest.id, vote_type: `${roll(6)}` }
        await service.post('/api/group_chat/message_vote', vote, bearer)
      },
      async ({ id, tab, bearer }) => {
        const own = (await tab.client.messages(groupId)).findLast(
          (message) => payloadOf(message).content === `${id}`,
        )
        if (!own) return
        await service.post('/api/group_chat/message_withdraw', { message_id: payloadOf(own).id }, bearer)
        expected.delete(own.id)
      },
    ]
    for (let i = 0; i < 80; i++) {
      const person = both[roll(2)]!
      if (roll(4) === 0) await accidents[roll(accidents.length)]!(person)
      if (!person.tab.isAlive) await reopen(person)
      const message = write(person, groupId, person.id)
      expected.add(message.id)
      person.tab.client.send(message).catch(() => {})
      await pause(roll(15))
    }

    await vi.waitFor(
      async () => {
        const [ana, ben] = await Promise.all(both.map((person) => keptBy(person, groupId)))
        const written = ana!.filter((message) => Object.values(people).includes(payloadOf(message).content))
        expect(written.map(({ id }) => id).toSorted()).toEqual([...expected].toSorted())
        expect(ben!.map(({ id, body }) => [id, body])).toEqual(ana!.map(({ id, body }) => [id, body]))
      },
      { timeout: 10_000, interval: 100 },
    )
    for (const { device } of both) device.close()
    await service.stop()
    rmSync(folder, { recursive: true })
  },
  60_000,
)

describe('with the service running', () => {
  const service = new TestService()
  const open: Person[] = []
  const arrive = async (name: keyof typeof people) => {
    const person = await signIn(service, name)
    open.push(person)
    return person
  }
  /** What a tab is told, by name and the part of it that a test looks at. */
  const listen = ({ client }: TestTab) => {
    const told: unknown[][] = []
    const names = (messages: ImMessage[]) => messages.map((message) => payloadOf(message).content)
    client.setHandlers('chat', 'test', {
      messagesReceived: (messages) => told.push(['received', ...names(messages)]),
      messagesRecalled: (messages) => told.push(['recalled', ...names(messages)]),
      messageContentChanged: (message) => told.push(['changed', payloadOf(message).votes]),
      olderMessageChanged: (message) => told.push(['changed long ago', payloadOf(message).votes]),
      groupMessagesRead: (receipts) => told.push(['read', receipts[0]!.userId]),
    })
    client.setHandlers('connection', 'test', {
      connected: () => told.push(['connected']),
      loggedInOnOtherDevice: (device) => told.push(['elsewhere', device]),
      kickedByOtherDevice: () => told.push(['kicked']),
    })
    client.setHandlers('send', 'test', {
      success: () => told.push(['sent']),
      error: (_id, _message, { code }) => told.push(['failed', code]),
    })
    return told
  }

  /** A group of Ana's, to which she can add Ben. */
  const makeGroup = async ({ bearer }: Person) => {
    const question = { source: 1, is_pre_existing_artifact: false, cardinality: 2, group_name: 'Sailing' }
    const made = await service.post('/api/group_chat/create_group', question, bearer)
    const user_infos = [{ registration_credential: 'ben@zorvi.test', auth_type: 'email', role_id: '' }]
    const { cooperation_group_id: group_id, third_chat_group_id } = made
    const addBen = () => service.post('/api/group_chat/add_members', { group_id, user_infos }, bearer)
    return { group_id, groupId: String(third_chat_group_id), addBen }
  }
  /** News takes its time to be written. */
  const writeSlowly = () => {
    const { applyChanges } = ImStore.prototype
    const applying = vi.spyOn(ImStore.prototype, 'applyChanges')
    onTestFinished(() => applying.mockRestore())
    return applying.mockImplementation(async function (this: ImStore, ...news) {
      await pause(100)
      return applyChanges.apply(this, news)
    })
  }

  beforeAll(() => service.start())
  afterEach(() => {
    for (const { device } of open.splice(0)) device.close()
  })
  afterAll(() => service.stop())

  test('a message, its reaction and its recall reach both sides; who wrote it gets it completed', async () => {
    const [ana, ben] = [await arrive('ana'), await arrive('ben')]
    const groupId = await groupCalled(ana, 'Apt 4B')
    const [toAna, toBen] = [listen(ana.tab), listen(ben.tab)]

    const sent = await ana.tab.client.send(write(ana, groupId, 'hello'))
    expect(toAna).toEqual([])
    expect(payloadOf(sent)).toMatchObject({
      id: expect.any(String),
      third_message_id: sent.id,
      content: 'hello',
    })
    await vi.waitFor(() => expect(toAna).toEqual([['sent'], ['received', 'hello']]))

    const vote = { third_message_id: sent.id, vote_type: '1' }
    await service.post('/api/group_chat/message_vote', vote, ben.bearer)
    expect(await ana.tab.client.cancelUnsent(sent.id)).toMatchObject({ id: sent.id })
    await service.post('/api/group_chat/message_withdraw', { message_id: payloadOf(sent).id }, ana.bearer)
    await ben.tab.client.sendReadReceipt(groupId)

    const news = [
      ['changed', [{ vote_type: '1', count: 1 }]],
      ['recalled', 'hello'],
      ['received', undefined],
    ]
    await vi.waitFor(() => expect(toBen).toEqual([['received', 'hello'], ...news]))
    const isRead = ['read', ben.tab.client.currentUserId]
    await vi.waitFor(() => expect(toAna.slice(2).toSorted()).toEqual([...news, isRead].toSorted()))
  })

  test('a new phone is told of changes in what it has never had, and keeps nothing of them', async () => {
    const ana = await arrive('ana')
    const groupId = await groupCalled(ana, 'Apt 4B')
    const [{ id }] = [
      await ana.tab.client.send(write(ana, groupId, 'old')),
      await ana.tab.client.send(write(ana, groupId, 'new')),
    ]
    const ben = await arrive('ben')
    const toBen = listen(ben.tab)
    await service.post('/api/group_chat/message_vote', { third_message_id: id, vote_type: '1' }, ana.bearer)
    await vi.waitFor(() => expect(toBen).toEqual([['changed long ago', [{ vote_type: '1', count: 1 }]]]))
    expect((await ben.tab.client.messages(groupId, undefined, 10)).map(payloadOf)).toMatchObject([
      { content: 'new' },
    ])
  })

  test('a message that goes out twice keeps its place, and who writes to no group is told so', async () => {
    const ana = await arrive('ana')
    const { client } = ana.tab
    const groupId = await groupCalled(ana, 'Apt 4B')
    const sent = await client.send(write(ana, groupId, 'once'))
    await client.send(write(ana, groupId, 'later'))
    await client.deleteMessage(groupId, sent.id)
    ana.tab.dropConnection()
    const told = listen(ana.tab)
    const again = await client.send({ ...sent, order: 0, body: { event: 'group_chat', params: {} } })
    expect([again.order, payloadOf(again)]).toEqual([sent.order, payloadOf(sent)])
    await vi.waitFor(() => expect(told.slice(-2)).toEqual([['sent'], ['received', 'once']]))
    const { code } = createImError('unknownGroup')
    await expect(client.send(write(ana, 'nowhere', 'lost'))).rejects.toMatchObject({ code })
  })

  test('damaged messages are left out, and the next ones arrive', async () => {
    const [ana, ben] = [await arrive('ana'), await arrive('ben')]
    const groupId = await groupCalled(ana, 'Apt 4B')
    const toBen = listen(ben.tab)
    const whole = { id: 'x', groupId, from: 'y', order: 1e9, revision: 1e9, time: 1, event: 'group_chat' }
    const damaged = [whole, { ...whole, params: {}, id: undefined }, { ...whole, params: {}, groupId: '' }]
    const changes = damaged.map((message) => ({ kind: 'message', revision: 1e9, message }))
    ben.tab.receive({ tell: 'changes', changes: [null, ...changes] })
    ben.tab.receive({ tell: 'signal', message: { ...whole, event: 'loading' } })

    await ana.tab.client.send(write(ana, groupId, 'still there?'))
    await vi.waitFor(() => expect(toBen).toEqual([['received', 'still there?']]))
  })

  test('counts what is unread, and the next device knows what was read, pinned and muted', async () => {
    const [ana, ben] = [await arrive('ana'), await arrive('ben')]
    const groupId = await groupCalled(ana, 'Apt 4B')
    const unread = async ({ tab }: Person) => (await tab.client.conversation(groupId)).unreadCount
    for (const { tab } of [ana, ben]) await tab.client.markAllRead(groupId)
    await ben.tab.client.setPinned(groupId, true)
    const info = await service.post(
      '/api/group_chat/get_group_info',
      { third_chat_group_id: groupId },
      ben.bearer,
    )
    const { id: group_id } = info.data as { id: string }
    const mute = ({ bearer }: Person, is_disturb: number) =>
      service.post('/api/group_chat/set_group_disturb', { group_id, is_disturb }, bearer)
    await mute(ben, 1)
    const first = await ana.tab.client.send(write(ana, groupId, '1'))
    for (const content of ['2', '3']) await ana.tab.client.send(write(ana, groupId, content))

    await vi.waitFor(async () => expect(await unread(ben)).toBe(3))
    await ben.tab.client.markRead(groupId, [first.id])
    expect([await unread(ben), await unread(ana)]).toEqual([2, 0])

    const ownLater = await arrive('ben')
    expect(await ownLater.tab.client.conversation(groupId)).toMatchObject({
      unreadCount: 3,
      isPinned: true,
      extension: { silence: '1' },
    })
    await mute(ownLater, 0)
    // A new phone has only the newest message. The others have not been seen, but can be had while there is a connection.
    await ownLater.tab.client.markSeen(groupId)
    expect(await unread(ownLater)).toBe(2)
    await ownLater.tab.client.setPinned(groupId, false)
    await ownLater.tab.client.sendReadReceipt(groupId)
    expect(await unread(ownLater)).toBe(0)

    expect(await unread(ben)).toBe(2)
    await logIn(service, { ...ben, bearer: await service.signIn('ben@zorvi.test') })
    expect(await ben.tab.client.conversation(groupId)).toMatchObject({
      unreadCount: 0,
      isPinned: false,
      extension: { silence: '0' },
    })
  })

  test('a group joined on another device comes as it is there, and a muted one stays so when it is deleted', async () => {
    const [ana, ben] = [await arrive('ana'), await arrive('ben')]
    const { group_id, groupId, addBen } = await makeGroup(ana)

    const elsewhere = await arrive('ben')
    await addBen()
    await ana.tab.client.send(write(ana, groupId, 'Sunday?'))
    const { client } = elsewhere.tab
    await vi.waitFor(async () => expect((await client.conversation(groupId)).unreadCount).toBe(1))
    await service.post('/api/group_chat/set_group_disturb', { group_id, is_disturb: 1 }, elsewhere.bearer)
    await client.setPinned(groupId, true)
    await client.sendReadReceipt(groupId)

    await logIn(service, { ...ben, bearer: await service.signIn('ben@zorvi.test') })
    const here = () => ben.tab.client.conversation(groupId)
    const asThere = { isPinned: true, unreadCount: 0, extension: { silence: '1' } }
    await vi.waitFor(async () => expect(await here()).toMatchObject({ name: 'Sailing', ...asThere }))

    await ben.tab.client.deleteConversation(groupId, { withMessages: true })
    await ana.tab.client.send(write(ana, groupId, 'Monday?'))
    await vi.waitFor(async () =>
      expect(await here()).toMatchObject({ name: 'Sailing', unreadCount: 1, extension: { silence: '1' } }),
    )
  })

  test('who opens a group the moment they come into it sees what was said there before', async () => {
    const [ana, ben] = [await arrive('ana'), await arrive('ben')]
    const { groupId, addBen } = await makeGroup(ana)
    await ana.tab.client.send(write(ana, groupId, 'Sunday?'))
    writeSlowly()
    await addBen()
    await ben.tab.client.fetchGroup(groupId)
    const { items } = await ben.tab.client.fetchHistory(groupId)
    expect(items.map((message) => payloadOf(message).content)).toContain('Sunday?')
  })

  test('who came into a group while away sees what was said there before, but nothing that was taken back', async () => {
    const [ana, ben] = [await arrive('ana'), await arrive('ben')]
    const { groupId, addBen } = await makeGroup(ana)
    ben.tab.goOffline()
    await ana.tab.client.send(write(ana, groupId, 'Sunday?'))
    const secret = await ana.tab.client.send(write(ana, groupId, 'secret'))
    await addBen()

    const applying = writeSlowly()
    const { client } = ben.tab
    const history = new Promise<ImMessage[]>((resolve) => {
      client.setHandlers('connection', 'once', {
        connected: () => resolve(client.fetchHistory(groupId).then(({ items }) => items)),
      })
    })
    ben.tab.goOnline()
    await vi.waitFor(() => expect(applying).toHaveBeenCalled())
    await service.post('/api/group_chat/message_withdraw', { message_id: payloadOf(secret).id }, ana.bearer)
    const said = (await history).map((message) => payloadOf(message).content)
    expect([said.includes('Sunday?'), said.includes('secret')]).toEqual([true, false])
  })

  test('what arrives while a conversation is deleted stays, here and at the service', async () => {
    const [ana, ben] = [await arrive('ana'), await arrive('ben')]
    const groupId = await groupCalled(ana, 'Apt 4B')
    await ben.tab.client.send(write(ben, groupId, 'before'))
    await vi.waitFor(async () => expect((await keptBy(ana, groupId)).length).toBeGreaterThan(1))
    ana.tab.pauseReceiving()
    await ben.tab.client.send(write(ben, groupId, 'meanwhile'))
    const deleted = ana.tab.client.deleteConversation(groupId, { withMessages: true })
    await pause(50)
    ana.tab.resumeReceiving()
    await deleted

    const here = await ana.tab.client.conversation(groupId)
    expect(here).toMatchObject({ name: 'Apt 4B', unreadCount: 1 })
    expect(payloadOf(here.latestMessage!).content).toBe('meanwhile')
    const later = await arrive('ana')
    expect(await later.tab.client.conversation(groupId)).toMatchObject({ unreadCount: 1 })
    for (const person of [ana, later])
      expect((await keptBy(person, groupId)).map((message) => payloadOf(message).content)).toEqual([
        'meanwhile',
      ])
    expect((await later.tab.client.fetchHistory(groupId)).items).toHaveLength(1)

    await later.tab.client.deleteConversation(groupId, { withMessages: true })
    expect(await later.tab.client.conversations([groupId])).toEqual([])
    await ben.tab.client.send(write(ben, groupId, 'after'))
    await vi.waitFor(async () => expect(await groupCalled(later, 'Apt 4B')).toBe(groupId))
  })

  test('what was written offline survives the tab and goes out once, in its order', async () => {
    const [ana, ben] = [await arrive('ana'), await arrive('ben')]
    const groupId = await groupCalled(ana, 'Apt 4B')
    const [told, toBen] = [listen(ana.tab), listen(ben.tab)]
    ana.tab.goOffline()

    const sends = ['a', 'b'].map((content) => ana.tab.client.send(write(ana, groupId, content)))
    for (const send of sends) await expect(send).rejects.toMatchObject({ code: 300 })
    expect((await ana.tab.client.messages(groupId)).slice(-2)).toMatchObject([
      { status: 'fail' },
      { status: 'fail' },
    ])
    await vi.waitFor(() =>
      expect(told).toEqual([
        ['failed', 300],
        ['failed', 300],
      ]),
    )

    ana.tab.kill()
    await ana.device.openTab().client.init('', imUserId(ana))
    await vi.waitFor(() => expect(toBen.flat()).toEqual(['received', 'a', 'received', 'b']))
  })

  test.each([
    ['before it was sent', ['remove and add', 'send', 'listen']],
    ['before its sender knew that it has arrived', ['send', 'remove and add', 'cut']],
  ])(
    'a message that has arrived stands, though its writer was removed and added again %s',
    async (_, steps) => {
      const [ana, ben] = [await arrive('ana'), await arrive('ben')]
      const groupId = await groupCalled(ben, 'Apt 4B')
      const told = listen(ben.tab)
      const question = { third_chat_group_id: groupId }
      const { data } = await service.post('/api/group_chat/get_group_info', question, ana.bearer)
      const user_infos = [{ registration_credential: 'ben@zorvi.test', auth_type: 'email', role_id: '' }]
      const change = { group_id: (data as { id: string }).id, user_infos }
      const message = write(ben, groupId, 'Still here')
      let sent: Promise<ImMessage> | undefined
      const acts: Record<string, () => unknown> = {
        'remove and add': async () => {
          await service.post('/api/group_chat/delete_members', change, ana.bearer)
          await service.post('/api/group_chat/add_members', change, ana.bearer)
        },
        send: async () => {
          sent = ben.tab.client.send(message)
          const arrived = async () => (await keptBy(ana, groupId)).map(({ id }) => id)
          await vi.waitFor(async () => expect(await arrived()).toContain(message.id))
        },
        listen: () => ben.tab.resumeReceiving(),
        cut: () => ben.tab.dropConnection(),
      }
      ben.tab.pauseReceiving()
      for (const step of steps) await acts[step]!()
      expect(payloadOf((await sent)!).content).toBe('Still here')
      await vi.waitFor(() => expect(told.slice(-2)).toEqual([['sent'], ['received', 'Still here']]))
    },
  )

  test('what is written before the login goes out with it, and never with the login of somebody else', async () => {
    const ana = await arrive('ana')
    const groupId = await groupCalled(ana, 'Apt 4B')
    const kept = await ana.tab.client.messages(groupId)
    ana.tab.goOffline()
    const waiting = ana.tab.client.send(write(ana, groupId, 'waiting'))
    await Promise.all([ana.tab.client.logout(), expect(waiting).rejects.toMatchObject({ code: 300 })])
    const ben = await arrive('ben')
    const toBen = listen(ben.tab)

    ana.tab = ana.device.openTab()
    await ana.tab.client.init('', imUserId(ana))
    expect(await ana.tab.client.messages(groupId)).toEqual([
      ...kept,
      expect.objectContaining({ direction: 'send' }),
    ])
    const early = ana.tab.client.send(write(ana, groupId, 'early'))
    await logIn(service, ana)
    expect(payloadOf(await early).content).toBe('early')
    await vi.waitFor(() => expect(toBen.flat()).toEqual(['received', 'waiting', 'received', 'early']))

    const tab = ben.device.openTab()
    await tab.client.init('', imUserId(ana))
    expect([tab.client.isLoginBefore, await allConversations(tab)]).toEqual([false, []])
  })

  test('what is written while somebody signs out waits until they are back', async () => {
    const [ana, ben] = [await arrive('ana'), await arrive('ben')]
    const [groupId, toBen] = [await groupCalled(ana, 'Apt 4B'), listen(ben.tab)]
    ana.tab.pauseReceiving()
    const leaving = ana.tab.client.logout()
    const sent = ana.tab.client.send(write(ana, groupId, 'one more thing'))
    await pause(100)
    ana.tab.resumeReceiving()
    await Promise.all([leaving, expect(sent).rejects.toMatchObject({ code: 300 })])

    await logIn(service, ana)
    await vi.waitFor(() => expect(toBen).toEqual([['received', 'one more thing']]))
  })

  test.each(['decrypt', 'encrypt'] as const)(
    'who signs out while their login is %sed is signed out',
    async (work) => {
      const ana = await arrive('ana')
      const { client } = ana.device.openTab()
      const original = crypto.subtle[work].bind(crypto.subtle)
      const isAtWork = new Promise<void>((resolve) => {
        vi.spyOn(crypto.subtle, work).mockImplementationOnce(async (...data) => {
          resolve()
          await pause(100)
          return original(...data)
        })
      })
      const starting = client.init('', imUserId(ana))
      const entering = work === 'encrypt' && starting.then(() => client.login(imUserId(ana), 'token'))
      await isAtWork
      await client.logout()
      await Promise.allSettled([starting, entering])
      expect(client.currentUserId).toBe('')
    },
  )

  test('who signs out is signed out, also when the disk keeps their login', async () => {
    const { tab } = await arrive('ana')
    const disk = vi.spyOn(IDBObjectStore.prototype, 'delete').mockImplementation(() => {
      throw new Error('The disk is broken')
    })
    await expect(tab.client.logout()).rejects.toThrow('broken')
    disk.mockRestore()
    expect([tab.client.isConnected, tab.client.currentUserId]).toEqual([false, ''])
  })

  test('a slow device that starts without a network connects when there is one', async () => {
    const ana = await arrive('ana')
    ana.tab.kill()
    ana.device.deviceNameDelay = 400
    const tab = ana.device.openTab()
    tab.goOffline()
    await tab.client.init('', imUserId(ana))
    setTimeout(() => tab.goOnline(), 200)
    await vi.waitFor(() => expect(tab.client.isConnected).toBe(true), 5000)
  })

  test('knows the time of the service, whatever the clock of the phone shows', async () => {
    const ana = await arrive('ana')
    ana.tab.dropConnection()
    ana.tab.pauseReceiving()
    // The service has answered, and the phone's clock is set before that arrives.
    await pause(1000)
    const { now } = Date
    const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 15 * 60_000)
    ana.tab.resumeReceiving()
    await vi.waitFor(() => expect(ana.tab.client.isConnected).toBe(true))
    expect(Math.abs(serverClock.now() - now())).toBeLessThan(5000)
    clock.mockRestore()
  })

  test('the tabs of a browser share one session, which passes on when its tab closes', async () => {
    const ben = await arrive('ben')
    const groupId = await groupCalled(ben, 'Apt 4B')
    const first = ben.tab
    const second = ben.device.openTab()
    const [toFirst, toSecond] = [listen(first), listen(second)]
    await second.client.init('', imUserId(ben))
    second.client.startCallbacks()
    await vi.waitFor(() => expect(toSecond).toEqual([['connected']]))

    await first.client.send(write(ben, groupId, 'from the first'))
    second.kill()
    ben.device.releaseLock()
    await first.client.send(write(ben, groupId, 'on its own'))

    const received = (told: unknown[][]) =>
      told.filter(([name]) => name === 'received').map(([, text]) => text)
    expect(received(toSecond)).toEqual(['from the first'])
    await vi.waitFor(() => expect(received(toFirst)).toEqual(['from the first', 'on its own']))
    expect(toFirst.flat()).not.toContain('kicked')

    // It may still be told of what was said just before.
    await pause(700)
    const third = ben.device.openTab()
    const toThird = listen(third)
    await third.client.init('', imUserId(ben))
    third.client.startCallbacks()
    await third.client.send(write(ben, groupId, 'from a new one'))
    await vi.waitFor(() => expect(received(toThird)).toEqual(['from a new one']))
  })

  test('reactions and recalls reach the earlier messages that a tab without the session has fetched', async () => {
    const ana = await arrive('ana')
    const groupId = await groupCalled(ana, 'Apt 4B')
    const old: ImMessage[] = []
    for (const content of ['voted', 'recalled', 'new'])
      old.push(await ana.tab.client.send(write(ana, groupId, content)))
    const ben = await arrive('ben')
    const second = ben.device.openTab()
    await second.client.init('', imUserId(ben))
    await vi.waitFor(() => expect(second.client.isConnected).toBe(true))
    const told = listen(ben.tab)

    const { items } = await ben.tab.client.fetchHistory(groupId)
    expect(items.slice(-3).map(({ id }) => id)).toEqual(old.map(({ id }) => id))
    const vote = { third_message_id: old[0]!.id, vote_type: '1' }
    await service.post('/api/group_chat/message_vote', vote, ana.bearer)
    const message_id = payloadOf(old[1]!).id
    await service.post('/api/group_chat/message_withdraw', { message_id }, ana.bearer)
    await vi.waitFor(() =>
      expect(told.slice(0, 2)).toEqual([
        ['changed', [{ vote_type: '1', count: 1 }]],
        ['recalled', 'recalled'],
      ]),
    )
  })

  const openTabWithPage = ({ device }: Person) => {
    const screen = Object.assign(new EventTarget(), { visibilityState: 'visible' })
    const network = new EventTarget()
    vi.stubGlobal('document', screen)
    vi.stubGlobal('window', network)
    const tab = device.openTab()
    vi.unstubAllGlobals()
    return { tab, screen, network }
  }

  test('what is written and taken back once the network is gone reaches nobody', async () => {
    const [ana, ben] = [await arrive('ana'), await arrive('ben')]
    const [groupId, toBen] = [await groupCalled(ana, 'Apt 4B'), listen(ben.tab)]
    const { tab, network } = openTabWithPage(ana)
    ana.tab = tab
    await tab.client.init('', imUserId(ana))
    await vi.waitFor(() => expect(tab.client.isConnected).toBe(true))
    ana.device.deviceNameDelay = 1000
    network.dispatchEvent(new Event('offline'))
    const message = write(ana, groupId, 'never mind')
    tab.client.send(message).catch(() => {})
    await pause(100)
    expect(await tab.client.cancelUnsent(message.id)).toBeUndefined()
    // A phone on a cable says that it has no network, and reaches the service all the same.
    await tab.client.send(write(ana, groupId, 'hello'))
    await vi.waitFor(() => expect(toBen).toEqual([['received', 'hello']]))
  })

  test('a tab that the network and the screen wake at once begins one session', async () => {
    const ben = await arrive('ben')
    const { tab, screen, network } = openTabWithPage(ben)
    for (const { client } of [tab, ben.device.openTab()]) {
      await client.init('', imUserId(ben))
      await vi.waitFor(() => expect(client.isConnected).toBe(true))
    }
    const told = listen(tab)
    screen.dispatchEvent(new Event('visibilitychange'))
    network.dispatchEvent(new Event('online'))
    await pause(1500)
    expect(told).toEqual([['connected']])
  })

  test('a tab that takes over without a network says so, whatever it hears of the connection before', async () => {
    const ben = await arrive('ben')
    const tab = ben.device.openTab()
    tab.goOffline()
    await tab.client.init('', imUserId(ben))
    await pause(100)
    expect(tab.client.isConnected).toBe(false)
  })

  test.each<[string, (device: TestDevice, userId: string) => unknown]>([
    ['one of them takes over', (device) => device.releaseLock()],
    ['a new one takes over', (device, userId) => device.openTab().client.init('', userId)],
  ])(
    'what a tab has taken in reaches the others when it is stopped before it tells them: %s',
    async (_, takeOver) => {
      const [ana, ben] = [await arrive('ana'), await arrive('ben')]
      const groupId = await groupCalled(ben, 'Apt 4B')
      const second = ben.device.openTab()
      const [toFirst, toSecond] = [listen(ben.tab), listen(second)]
      await second.client.init('', imUserId(ben))
      second.client.startCallbacks()
      await vi.waitFor(() => expect(toSecond).toEqual([['connected']]))
      second.leaveTabChannels()
      await ana.tab.client.send(write(ana, groupId, 'one'))
      await vi.waitFor(() => expect(toSecond).toContainEqual(['received', 'one']))
      expect(toFirst.flat()).not.toContain('received')

      second.kill()
      await takeOver(ben.device, imUserId(ben))
      await vi.waitFor(() => expect(toFirst).toContainEqual(['received', 'one']))
      await ana.tab.client.send(write(ana, groupId, 'two'))
      await vi.waitFor(() => expect(toFirst).toContainEqual(['received', 'two']))
      expect(toFirst.filter(([name]) => name === 'received')).toEqual([
        ['received', 'one'],
        ['received', 'two'],
      ])
    },
  )

  test('what was taken in just before the phone stopped the app is told at the next start, and once', async () => {
    const [ana, ben] = [await arrive('ana'), await arrive('ben')]
    const groupId = await groupCalled(ben, 'Apt 4B')
    await ana.tab.client.send(write(ana, groupId, 'before'))
    await vi.waitFor(async () => expect((await keptBy(ben, groupId)).length).toBeGreaterThan(1))
    const next = async (isHeard: boolean) => {
      await pause(400)
      ben.tab.kill()
      ben.device.releaseLock()
      ben.tab = ben.device.openTab()
      const told = listen(ben.tab)
      await ben.tab.client.init('', imUserId(ben))
      if (isHeard) ben.tab.client.startCallbacks()
      await vi.waitFor(() => expect(told).toContainEqual(['connected']))
      return () => told.filter(([name]) => name !== 'connected')
    }
    await next(false)
    const latest = async () => payloadOf((await keptBy(ben, groupId)).at(-1)!).content
    await ana.tab.client.send(write(ana, groupId, 'just now'))
    await vi.waitFor(async () => expect(await latest()).toBe('just now'))
    const toldNext = await next(true)
    await vi.waitFor(() => expect(toldNext()).toEqual([['received', 'just now']]))
    const toldAfterwards = await next(true)
    expect(toldAfterwards()).toEqual([])
  })

  test('a tab that was asleep while very much has happened begins anew', async () => {
    const ben = await arrive('ben')
    const groupId = await groupCalled(ben, 'Apt 4B')
    const awake = ben.device.openTab()
    await awake.client.init('', imUserId(ben))
    await vi.waitFor(() => expect(awake.client.isConnected).toBe(true))
    ben.tab.leaveTabChannels()
    const latest = async () => (await awake.client.messages(groupId)).at(-1)!
    const { id, from, order, serverTime: time, body } = await latest()
    const changes = Array.from({ length: 1100 }, (_, i) => {
      const revision = 1e6 + i
      return { kind: 'message', revision, message: { id, groupId, from, order, revision, time, ...body } }
    })
    awake.receive({ tell: 'changes', changes })
    await vi.waitFor(async () => expect((await latest()).revision).toBe(1e6 + 1099))

    awake.kill()
    ben.device.releaseLock()
    await vi.waitFor(() => expect(ben.tab.hasReloaded).toBe(true))
    expect(awake.hasReloaded).toBe(false)

    // Nor has its next start been told of that, and needs no other.
    const later = ben.device.openTab()
    const told = listen(later)
    await later.client.init('', imUserId(ben))
    later.client.startCallbacks()
    await vi.waitFor(() => expect(later.client.isConnected).toBe(true))
    await pause(50)
    expect([later.hasReloaded, told]).toEqual([false, [['connected']]])
  })

  test('an account is deleted without a new start in between, though news arrive meanwhile', async () => {
    const { tab } = await arrive('ana')
    const { latestMessage } = (await allConversations(tab)).find(({ latestMessage }) => latestMessage)!
    const { conversationId: groupId, serverTime: time, body, ...message } = latestMessage!
    await pause(100)
    const edit = (revision: number) => {
      const changed = { ...message, groupId, time, ...body, revision }
      tab.receive({ tell: 'changes', changes: [{ kind: 'message', revision, message: changed }] })
    }
    edit(1e6)
    const deleting = tab.client.deleteLocalData()
    edit(1e6 + 1)
    await deleting
    await tab.client.logout()
    await pause(100)
    expect(tab.hasReloaded).toBe(false)
  })

  test('signing in on another device ends the session here, also when this one was offline', async () => {
    const here = await arrive('ana')
    const told = listen(here.tab)
    const there = await arrive('ana')
    await vi.waitFor(() => expect(told).toEqual([['elsewhere', 'Test phone'], ['kicked']]))
    expect([here.tab.client.isConnected, there.tab.client.isConnected]).toEqual([false, true])

    there.tab.goOffline()
    await arrive('ana')
    const toThere = listen(there.tab)
    there.tab.goOnline()
    await vi.waitFor(() => expect(toThere).toEqual([['kicked']]))
  })
})

test('news is taken in whole or not at all, and does not come as history before', async () => {
  const store = new ImStore('ana', { indexedDB: new IDBFactory(), IDBKeyRange })
  const place = { id: 'm', groupId: 'flat', order: 1, revision: 1 }
  const message = { ...place, from: 'ben', time: 1, event: 'group_chat', params: {} }
  await store.saveHistory('flat', [message])
  expect(await store.mergeHistory('flat', [message])).toEqual([])
  const news: Change[] = [{ kind: 'message', revision: 1, message }]
  // Without the event that tells of it, no tab would ever hear of the message.
  vi.spyOn(IDBObjectStore.prototype, 'add').mockImplementationOnce(() => {
    throw new Error('The disk is full')
  })
  await expect(store.applyChanges(news)).rejects.toThrow('full')
  expect(await store.seenRevision()).toBe(0)
  await store.applyChanges(news)
  expect(await store.eventsAfter(0)).toMatchObject([{ event: { name: 'messagesReceived' } }])
  expect(await store.mergeHistory('flat', [message])).toMatchObject([{ id: 'm' }])
  // The service may fail after it has taken a message.
  await store.rejectMessage('m', createImError('refused'))
  expect(await store.messagesBefore('flat', undefined, 9)).toMatchObject([{ id: 'm' }])

  await store.deleteAll()
  expect([await store.messagesBefore('flat', undefined, 9), await store.eventsAfter(0)]).toEqual([[], []])
})

test('what is deleted with an account is not written anew by whoever is still at work', async () => {
  const disk = { indexedDB: new IDBFactory(), IDBKeyRange }
  const store = new ImStore('ana', disk)
  await store.set('seen', 1)
  disk.indexedDB.deleteDatabase('zorvi-im-ana')
  await pause(50)
  await store.set('seen', 2).catch(() => {})
  expect(await disk.indexedDB.databases()).toEqual([])
})

test('what arrives while others are marked as read stays unread', async () => {
  const store = new ImStore('ana', { indexedDB: new IDBFactory(), IDBKeyRange })
  const arrive = (id: string, order: number) => {
    const place = { id, groupId: 'flat', order, revision: order }
    const message = { ...place, from: 'ben', time: 1, event: 'group_chat', params: {} }
    return store.applyChanges([{ kind: 'message', revision: order, message }])
  }
  await arrive('heard', 1)
  await Promise.all([store.markRead('flat', ['heard']), arrive('new', 2)])
  expect((await store.conversation('flat')).unreadCount).toBe(1)
})

test('what was said before somebody came into a group is no news to them, though it has changed since', async () => {
  const store = new ImStore('ana', { indexedDB: new IDBFactory(), IDBKeyRange })
  const message = { groupId: 'flat', from: 'ben', time: 1, event: 'group_chat', params: {} }
  const group = { id: 'flat', name: 'Flat', extension: '', memberCount: 2 }
  await store.applyChanges([
    { kind: 'group', revision: 5, group, event: { name: 'joined', inviter: 'ben', text: '' } },
    { kind: 'message', revision: 6, message: { ...message, id: 'old', order: 2, revision: 6 } },
    { kind: 'message', revision: 7, message: { ...message, id: 'new', order: 7, revision: 7 } },
  ])
  const kept = async () => (await store.messagesBefore('flat', undefined, 9)).map(({ id }) => id)
  expect(await kept()).toEqual(['new'])

  // It was asked for before they came in, and would leave a gap.
  const page = [{ ...message, id: 'older', order: 1, revision: 1 }]
  await store.saveHistory('flat', page, 'gone')
  expect(await store.mergeHistory('flat', page)).toMatchObject([{ id: 'older' }])
  expect(await kept()).toEqual(['new'])
  await store.saveHistory('flat', page, 'new')
  expect(await kept()).toEqual(['older', 'new'])

  // Its writer was removed before they knew that it had gone out.
  const unsent = {
    id: 'own',
    to: 'flat',
    from: 'ana',
    serverTime: 1,
    body: { event: 'group_chat', params: {} },
  }
  await store.addToOutbox(unsent as ImMessage)
  await store.saveHistory('flat', [{ ...message, id: 'own', from: 'ana', order: 3, revision: 3 }], 'new')
  expect(await kept()).toEqual(['older', 'own', 'new'])
  expect((await store.conversation('flat')).latestMessage?.id).toBe('new')
  const told = (await store.eventsAfter(0)).slice(-2)
  expect(told.map(({ event }) => event.name)).toEqual(['success', 'messagesReceived'])
})

test('a service that has lost its memory asks for a new login, and the device begins anew', async () => {
  const service = new TestService()
  await service.start()
  const ana = await signIn(service, 'ana')
  const [old] = await allConversations(ana.tab)
  const expired = new Promise<void>((resolve) => {
    ana.tab.client.setHandlers('connection', 'test', { tokenDidExpire: resolve })
  })
  await service.stop()
  await service.start()

  await expired
  expect(await ana.tab.client.conversation(old!.id)).toEqual(old)
  await logIn(service, { ...ana, bearer: await service.signIn('ana@zorvi.test') })
  const conversations = await allConversations(ana.tab)
  expect(conversations.map(({ id }) => id)).not.toContain(old!.id)
  expect(conversations.map(({ name }) => name)).toContain('Apt 4B')
  ana.device.close()
  await service.stop()
})
