/*
 * Runs IM clients against a `TestService` and checks what they store, report and send when
 * connections drop, tabs are killed, or the user signs in and out. `signIn` gets a bearer token,
 * opens a device with one tab and logs its client in. Tests then act through `tab.client`, through
 * back-end requests with the bearer, or through switches on the tab such as `goOffline`. Results
 * arrive asynchronously, so tests poll recorded events or stored messages with `vi.waitFor`. The
 * tests inside `describe` share one service, whose groups and messages carry over from test to
 * test. The import below must stay, as it provides IndexedDB in Node.
 */
import 'fake-indexeddb/auto'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest'
import { serverClock } from '../serverClock'
import { type ImConversation, ImErrorCode, type ImMessage } from './ImClient'
import { ImStore } from './ImStore'
import { type Change, createImError } from './protocol'
import { createRandom } from './testing/createRandom'
import { TestDevice, type TestTab } from './testing/TestDevice'
import { TestService } from './testing/TestService'

/**
 * An account with the device and tab that a test currently uses. Some tests assign a new `tab`
 * after opening one, so helpers take the whole user and look the client up on each call. A
 * `client` that was destructured earlier still belongs to the old tab.
 */
interface TestUser {
  id: string
  bearer: string
  device: TestDevice
  tab: TestTab
}

/** Ids of accounts in the demo back end. */
const demoUserIds = { ana: '1000000001', ben: '1000000002' }

/**
 * Every call creates a new device, so a second call with the same name stands for the same account
 * on another phone.
 */
async function signIn(service: TestService, name: keyof typeof demoUserIds): Promise<TestUser> {
  const bearer = await service.signIn(`${name}@zorvi.test`)
  const device = new TestDevice(service)
  const user = { id: demoUserIds[name], bearer, device, tab: device.openTab() }
  await logIn(service, user)
  return user
}

/**
 * Exchanges the bearer for an IM token, then initializes the client and logs it in.
 * `startCallbacks` comes last, when the login has succeeded. Tests also call this again for an
 * existing tab: `{ ...ben, bearer }` copies the user but shares the tab, so the same client gets
 * the new session.
 */
async function logIn(service: TestService, { bearer, tab }: TestUser): Promise<void> {
  const { agora_user_id: userId, token } = await service.post('/api/agora/generate_user_token', {}, bearer)
  await tab.client.init('', String(userId))
  await tab.client.login(String(userId), String(token))
  tab.client.startCallbacks()
}

/**
 * The id for `init` in a tab that is opened later. Such tabs skip `login` and rely on what the
 * device has kept from an earlier one. Ana's is `zorvi_user_1000000001`.
 */
const imUserId = ({ id }: TestUser) => `zorvi_user_${id}`

/**
 * Only builds the message; the caller has to pass it to `send`. The payload goes out in
 * `app_customexts`, but is read back from `app_data` by `payloadOf`.
 */
const createTextMessage = ({ id, tab: { client } }: TestUser, groupId: string, content: string) => {
  const payload = JSON.stringify({ sender_user: { id }, content, message_type: 1, content_type: 1 })
  return client.createMessage(groupId, 'group_chat', { app_customexts: payload })
}

/**
 * A message without `app_data` counts as an empty payload, so reading its `content` gives
 * undefined instead of throwing.
 */
const payloadOf = (message: ImMessage) => JSON.parse(message.body.params.app_data ?? '{}')

/** All messages of a conversation that are stored on the device, oldest first. */
async function storedMessages({ tab: { client } }: TestUser, groupId: string): Promise<ImMessage[]> {
  const messages: ImMessage[] = []
  for (;;) {
    // The first call passes undefined and gets the newest page. After that, the oldest message so
    // far marks where the next page ends. With pages [c, d], [a, b] and [], the list grows from
    // [c, d] to [a, b, c, d].
    const page = await client.messages(groupId, messages[0]?.id)
    // Only an empty page ends the loop, so a short page doesn't hide the messages before it.
    if (page.length === 0) return messages
    messages.unshift(...page)
  }
}

/**
 * Takes a tab instead of a user, because one test looks up a user's data in a tab on somebody
 * else's device.
 */
async function allConversations({ client }: TestUser['tab']): Promise<ImConversation[]> {
  const all: ImConversation[] = []
  for await (const part of client.conversationBatches()) all.push(...part)
  return all
}

/**
 * Throws if there is no such conversation. Inside `vi.waitFor`, that makes it a way to wait until
 * the group has arrived.
 */
const findGroupId = async ({ tab }: TestUser, name: string) =>
  (await allConversations(tab)).find((conversation) => conversation.name === name)!.id

/**
 * For moments that no event marks, and for giving an unwanted event the time to show up.
 */
const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

// Random users write messages while connections, tabs and the service fail around them.
// Afterwards, both devices must hold the same messages in the same order.
test.each([1, 2, 3])(
  'both sides end up with the same messages despite random incidents (seed %i)',
  async (seed) => {
    // All random choices below come from `roll`, so the seed decides them. Its results are used as
    // array indexes, which means that `roll(n)` has to stay below n.
    const roll = createRandom(seed)
    const folder = mkdtempSync(join(tmpdir(), 'zorvi-im-'))
    // The state file lets the service keep its accounts and messages when an incident restarts it.
    // The last test of this file omits the path to get the opposite.
    const service = new TestService(join(folder, 'state.jsonl'))
    await service.start()
    const both = [await signIn(service, 'ana'), await signIn(service, 'ben')]
    const groupId = await findGroupId(both[0]!, 'Apt 4B')
    // Ids of the messages that must survive: added before sending, and removed once a recall has
    // succeeded.
    const expected = new Set<string>()

    // Replaces `user.tab`, so the following rounds use the new tab. It doesn't log in again,
    // because the device still has the login. The old tab may still be alive, in which case the
    // device has two.
    const reopen = async (user: TestUser) => {
      user.tab = user.device.openTab()
      await user.tab.client.init('', imUserId(user))
    }
    // Each incident gets the user whose turn it is. One that closes the tab can leave it dead,
    // which the loop below repairs before it writes a message.
    const incidents: ((user: TestUser) => unknown)[] = [
      ({ tab }) => tab.dropConnection(),
      ({ tab }) => tab.kill(),
      // Opens a second tab, which takes over the session.
      reopen,
      async () => {
        // Both steps are awaited, so that later incidents find a running service for their
        // requests.
        await service.stop()
        await service.start()
      },
      // Reacts to the latest message.
      async ({ tab, bearer }) => {
        // Messages without `app_data` are skipped. This needs at least one message with it among
        // the newest ones, which the demo group has to provide at the start.
        const latest = (await tab.client.messages(groupId)).findLast(({ body }) => body.params.app_data)!
        const vote = { third_message_id: latest.id, vote_type: `${roll(6)}` }
        await service.post('/api/group_chat/message_vote', vote, bearer)
      },
      // Recalls the user's latest message.
      async ({ id, tab, bearer }) => {
        // The loop below uses the sender's id as the content, which distinguishes its messages
        // from those of the demo data and from messages of the other user.
        const own = (await tab.client.messages(groupId)).findLast(
          (message) => payloadOf(message).content === `${id}`,
        )
        // The user may not have written anything yet, or may have recalled everything on this
        // page.
        if (!own) return
        // The back end wants its own id from the payload, not the IM id of the message.
        // `expected`, on the other hand, holds IM ids.
        await service.post('/api/group_chat/message_withdraw', { message_id: payloadOf(own).id }, bearer)
        expected.delete(own.id)
      },
    ]
    for (let i = 0; i < 80; i++) {
      const user = both[roll(2)]!
      // One round in four has an incident, if `roll` is even. It is awaited, but the sends of
      // earlier rounds may still be under way, which is the point of the test.
      if (roll(4) === 0) await incidents[roll(incidents.length)]!(user)
      // A killed tab can't send, so the user opens the app again first.
      if (!user.tab.isAlive) await reopen(user)
      const message = createTextMessage(user, groupId, user.id)
      // Must be noted before sending: even if `send` rejects, the message stays on the device and
      // has to arrive later.
      expected.add(message.id)
      // Rejections are expected while the connection is down. Without the handler, they would fail
      // the test run as unhandled. Whether the message arrived is checked at the end.
      user.tab.client.send(message).catch(() => {})
      // Waits 0 to 14 ms, so that incidents hit messages at different stages of sending.
      await wait(roll(15))
    }

    // Retries for up to 10 seconds, because the last messages may have to wait for a new
    // connection or for a tab to sync what it missed.
    await vi.waitFor(
      async () => {
        const [ana, ben] = await Promise.all(both.map((user) => storedMessages(user, groupId)))
        // Leaves out the demo messages and whatever recalls put into the conversation. Only
        // messages from the loop have a user id as their content.
        const written = ana!.filter((message) =>
          Object.values(demoUserIds).includes(payloadOf(message).content),
        )
        // Sorted by id, since `expected` is in the order of writing, which can differ from the
        // order of delivery. Comparing arrays instead of sets also detects a message that was
        // stored twice.
        expect(written.map(({ id }) => id).toSorted()).toEqual([...expected].toSorted())
        // Not sorted, because both sides must agree on the order, too. Comparing the bodies
        // includes the reactions.
        expect(ben!.map(({ id, body }) => [id, body])).toEqual(ana!.map(({ id, body }) => [id, body]))
      },
      { timeout: 10_000, interval: 100 },
    )
    // Close the devices first, so that they don't try to reconnect to a stopped service, and
    // delete the folder when the service no longer writes to it.
    for (const { device } of both) device.close()
    await service.stop()
    rmSync(folder, { recursive: true })
  },
  60_000,
)

// Because the service isn't reset between tests, the group “Apt 4B” gathers messages. Tests
// therefore mark it as read first, look at the last entries, or compare with what was there
// before.
describe('with the service running', () => {
  const service = new TestService()
  const signedIn: TestUser[] = []
  // Like `signIn`, but has the device closed after the test. Signing in to an account again ends
  // the session on its previous device, which many tests below use to make a device miss changes.
  const openDevice = async (name: keyof typeof demoUserIds) => {
    const user = await signIn(service, name)
    signedIn.push(user)
    return user
  }
  /** Records a tab's events, with a short name and the part that tests check. */
  const recordEvents = ({ client }: TestTab) => {
    const events: unknown[][] = []
    // Reduces messages to their contents, so that expected events stay readable. A message without
    // content shows up as undefined.
    const names = (messages: ImMessage[]) => messages.map((message) => payloadOf(message).content)
    client.setHandlers('chat', 'test', {
      messagesReceived: (messages) => events.push(['received', ...names(messages)]),
      messagesRecalled: (messages) => events.push(['recalled', ...names(messages)]),
      messageContentChanged: (message) => events.push(['changed', payloadOf(message).votes]),
      olderMessageChanged: (message) => events.push(['older message changed', payloadOf(message).votes]),
      groupMessagesRead: (receipts) => events.push(['read', receipts[0]!.userId]),
    })
    client.setHandlers('connection', 'test', {
      connected: () => events.push(['connected']),
      loggedInOnOtherDevice: (device) => events.push(['other device', device]),
      kickedByOtherDevice: () => events.push(['kicked']),
    })
    client.setHandlers('send', 'test', {
      success: () => events.push(['sent']),
      error: (_id, _message, { code }) => events.push(['failed', code]),
    })
    // The array keeps growing after it is returned. Tests can poll it, and events from before the
    // call are missing from it.
    return events
  }

  /** Creates a group for Ana, to which `addBen` adds Ben. */
  const createGroup = async ({ bearer }: TestUser) => {
    // The back end and the IM client use different ids for a group. `group_id` is for requests to
    // the back end, and `groupId`, converted to a string, is for the client.
    const groupRequest = { source: 1, is_pre_existing_artifact: false, cardinality: 2, group_name: 'Sailing' }
    const made = await service.post('/api/group_chat/create_group', groupRequest, bearer)
    const user_infos = [{ registration_credential: 'ben@zorvi.test', auth_type: 'email', role_id: '' }]
    const { cooperation_group_id: group_id, third_chat_group_id } = made
    // A function, so that a test can decide what happens before Ben joins.
    const addBen = () => service.post('/api/group_chat/add_members', { group_id, user_infos }, bearer)
    return { group_id, groupId: String(third_chat_group_id), addBen }
  }
  /** Delays writing changes to the database. */
  const delayWrites = () => {
    // Keep the original before spying on it. Otherwise the delayed version would call itself. As
    // the spy sits on the prototype, it slows down the stores of all devices.
    const { applyChanges } = ImStore.prototype
    const applying = vi.spyOn(ImStore.prototype, 'applyChanges')
    // Runs even if the test fails, so that later tests don't get slow writes.
    onTestFinished(() => applying.mockRestore())
    // Not an arrow function, because `this` has to be the store on which the method was called.
    // The spy is returned so that a test can wait for the first write to begin.
    return applying.mockImplementation(async function (this: ImStore, ...args) {
      await wait(100)
      return applyChanges.apply(this, args)
    })
  }

  beforeAll(() => service.start())
  afterEach(() => {
    // `splice(0)` also empties the list, so no device is closed again after the next test.
    for (const { device } of signedIn.splice(0)) device.close()
  })
  afterAll(() => service.stop())

  test('delivers a message, which the back end completes, and its reaction and recall to both sides', async () => {
    const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
    const groupId = await findGroupId(ana, 'Apt 4B')
    const [anaEvents, benEvents] = [recordEvents(ana.tab), recordEvents(ben.tab)]

    const sent = await ana.tab.client.send(createTextMessage(ana, groupId, 'hello'))
    // `send` resolves before the handlers are called. The event for the sender follows, which is
    // why the next check has to wait.
    expect(anaEvents).toEqual([])
    // The sender gets back the completed message: the back end has added its own `id`, and
    // `third_message_id` refers to the IM message.
    expect(payloadOf(sent)).toMatchObject({
      id: expect.any(String),
      third_message_id: sent.id,
      content: 'hello',
    })
    // The sender's own message is also reported as received, after its success.
    await vi.waitFor(() => expect(anaEvents).toEqual([['sent'], ['received', 'hello']]))

    const vote = { third_message_id: sent.id, vote_type: '1' }
    await service.post('/api/group_chat/message_vote', vote, ben.bearer)
    // It's too late to cancel, so the sent message is returned. For a message that is really
    // canceled, the result is undefined.
    expect(await ana.tab.client.cancelUnsent(sent.id)).toMatchObject({ id: sent.id })
    await service.post('/api/group_chat/message_withdraw', { message_id: payloadOf(sent).id }, ana.bearer)
    await ben.tab.client.sendReadReceipt(groupId)

    // The recall is followed by another message, which has no `content`.
    const newEvents = [
      ['changed', [{ vote_type: '1', count: 1 }]],
      ['recalled', 'hello'],
      ['received', undefined],
    ]
    await vi.waitFor(() => expect(benEvents).toEqual([['received', 'hello'], ...newEvents]))
    const isRead = ['read', ben.tab.client.currentUserId]
    // The read receipt comes from Ben's client, while the other events come from back-end
    // requests, so its position isn't fixed. Both lists are sorted to ignore it. The first two
    // events were checked above.
    await vi.waitFor(() => expect(anaEvents.slice(2).toSorted()).toEqual([...newEvents, isRead].toSorted()))
  })

  test('reports changes to messages that a new device does not have, but does not store them', async () => {
    const ana = await openDevice('ana')
    const groupId = await findGroupId(ana, 'Apt 4B')
    // The elements are awaited one after the other, so “old” is sent before “new”. The pattern
    // takes the id of “old”.
    const [{ id }] = [
      await ana.tab.client.send(createTextMessage(ana, groupId, 'old')),
      await ana.tab.client.send(createTextMessage(ana, groupId, 'new')),
    ]
    const ben = await openDevice('ben')
    const benEvents = recordEvents(ben.tab)
    // Ben's new device starts with just the newest message, so this reaction belongs to a message
    // that it doesn't have.
    await service.post('/api/group_chat/message_vote', { third_message_id: id, vote_type: '1' }, ana.bearer)
    await vi.waitFor(() =>
      expect(benEvents).toEqual([['older message changed', [{ vote_type: '1', count: 1 }]]]),
    )
    // Storing “old” because of the reaction would leave a message on the device without those
    // around it.
    expect((await ben.tab.client.messages(groupId, undefined, 10)).map(payloadOf)).toMatchObject([
      { content: 'new' },
    ])
  })

  test('a message that is sent twice keeps its first position', async () => {
    const ana = await openDevice('ana')
    const { client } = ana.tab
    const groupId = await findGroupId(ana, 'Apt 4B')
    const sent = await client.send(createTextMessage(ana, groupId, 'once'))
    await client.send(createTextMessage(ana, groupId, 'later'))
    // Deletes the message on this device, so that the repeated one has to be reported as received
    // again.
    await client.deleteMessage(groupId, sent.id)
    ana.tab.dropConnection()
    const events = recordEvents(ana.tab)
    // Sends the same id again with a wrong order and no payload. The service must recognize the
    // id, and answer with the order and payload of the first time instead of accepting a second
    // message.
    const again = await client.send({ ...sent, order: 0, body: { event: 'group_chat', params: {} } })
    expect([again.order, payloadOf(again)]).toEqual([sent.order, payloadOf(sent)])
    await vi.waitFor(() => expect(events.slice(-2)).toEqual([['sent'], ['received', 'once']]))
  })

  test('rejects a message to an unknown group', async () => {
    const ana = await openDevice('ana')
    const { client } = ana.tab
    // Takes the code from `createImError`, so the test doesn't have to repeat it.
    const { code } = createImError('unknownGroup')
    await expect(client.send(createTextMessage(ana, 'nowhere', 'lost'))).rejects.toMatchObject({ code })
  })

  test('skips malformed messages, and still receives the next ones', async () => {
    const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
    const groupId = await findGroupId(ana, 'Apt 4B')
    const benEvents = recordEvents(ben.tab)
    // Lacks `params`, so it is malformed despite its name. The variants in the next line have
    // `params`, but the first of them has no id.
    const whole = { id: 'x', groupId, from: 'y', order: 1e9, revision: 1e9, time: 1, event: 'group_chat' }
    const damaged = [whole, { ...whole, params: {}, id: undefined }, { ...whole, params: {}, groupId: '' }]
    const changes = damaged.map((message) => ({ kind: 'message', revision: 1e9, message }))
    // Passes the data to the client as if the service had sent it. The null at the start must not
    // keep the client from processing the rest.
    ben.tab.receive({ tell: 'changes', changes: [null, ...changes] })
    ben.tab.receive({ tell: 'signal', message: { ...whole, event: 'loading' } })

    await ana.tab.client.send(createTextMessage(ana, groupId, 'still there?'))
    // The exact comparison proves two things: none of the damaged messages caused an event, and
    // the connection still works after them.
    await vi.waitFor(() => expect(benEvents).toEqual([['received', 'still there?']]))
  })

  test('counts unread messages, and syncs read, pinned and muted state between devices', async () => {
    const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
    const groupId = await findGroupId(ana, 'Apt 4B')
    const unread = async ({ tab }: TestUser) => (await tab.client.conversation(groupId)).unreadCount
    // Earlier tests have left messages in this group, so the counts have to start at zero.
    for (const { tab } of [ana, ben]) await tab.client.markAllRead(groupId)
    await ben.tab.client.setPinned(groupId, true)
    const info = await service.post(
      '/api/group_chat/get_group_info',
      { third_chat_group_id: groupId },
      ben.bearer,
    )
    // Muting needs the group id of the back end, which this request finds from the IM id.
    const { id: group_id } = info.data as { id: string }
    const mute = ({ bearer }: TestUser, is_disturb: number) =>
      service.post('/api/group_chat/set_group_disturb', { group_id, is_disturb }, bearer)
    await mute(ben, 1)
    const first = await ana.tab.client.send(createTextMessage(ana, groupId, '1'))
    for (const content of ['2', '3']) await ana.tab.client.send(createTextMessage(ana, groupId, content))

    await vi.waitFor(async () => expect(await unread(ben)).toBe(3))
    await ben.tab.client.markRead(groupId, [first.id])
    // One of three messages was marked as read, so Ben has two left. Ana has none, because her own
    // messages don't count as unread.
    expect([await unread(ben), await unread(ana)]).toEqual([2, 0])

    const newDevice = await openDevice('ben')
    // Still three: marking a single message as read stays on the device, unlike pinning and
    // muting, which the service knows about.
    expect(await newDevice.tab.client.conversation(groupId)).toMatchObject({
      unreadCount: 3,
      isPinned: true,
      extension: { silence: '1' },
    })
    await mute(newDevice, 0)
    // A new device only has the newest message. Only a read receipt marks the others as read, too.
    await newDevice.tab.client.markStoredRead(groupId)
    // Three unread messages, minus the newest one, which is the only one stored here.
    expect(await unread(newDevice)).toBe(2)
    await newDevice.tab.client.setPinned(groupId, false)
    await newDevice.tab.client.sendReadReceipt(groupId)
    expect(await unread(newDevice)).toBe(0)

    // The first device lost its session when the new one signed in. It keeps its old count until
    // the next login, which then brings the read, pinned and muted state up to date.
    expect(await unread(ben)).toBe(2)
    await logIn(service, { ...ben, bearer: await service.signIn('ben@zorvi.test') })
    expect(await ben.tab.client.conversation(groupId)).toMatchObject({
      unreadCount: 0,
      isPinned: false,
      extension: { silence: '0' },
    })
  })

  test('syncs the state of a group that was joined on another device, and keeps it muted after deleting it', async () => {
    const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
    const { group_id, groupId, addBen } = await createGroup(ana)

    // Takes over Ben's session before he joins, so the first device learns nothing about the group
    // until it signs in again.
    const otherDevice = await openDevice('ben')
    await addBen()
    await ana.tab.client.send(createTextMessage(ana, groupId, 'Sunday?'))
    const { client } = otherDevice.tab
    await vi.waitFor(async () => expect((await client.conversation(groupId)).unreadCount).toBe(1))
    await service.post('/api/group_chat/set_group_disturb', { group_id, is_disturb: 1 }, otherDevice.bearer)
    await client.setPinned(groupId, true)
    await client.sendReadReceipt(groupId)

    // Needs a new bearer, because the sign-in on the other device has ended this session.
    await logIn(service, { ...ben, bearer: await service.signIn('ben@zorvi.test') })
    const getConversation = () => ben.tab.client.conversation(groupId)
    const syncedState = { isPinned: true, unreadCount: 0, extension: { silence: '1' } }
    await vi.waitFor(async () =>
      expect(await getConversation()).toMatchObject({ name: 'Sailing', ...syncedState }),
    )

    // Deletes the conversation, but Ben remains a member. Ana's next message brings it back with
    // one unread message, and it must still be muted.
    await ben.tab.client.deleteConversation(groupId, { withMessages: true })
    await ana.tab.client.send(createTextMessage(ana, groupId, 'Monday?'))
    await vi.waitFor(async () =>
      expect(await getConversation()).toMatchObject({
        name: 'Sailing',
        unreadCount: 1,
        extension: { silence: '1' },
      }),
    )
  })

  test('loads earlier messages if the user opens a group right after joining it', async () => {
    const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
    const { groupId, addBen } = await createGroup(ana)
    await ana.tab.client.send(createTextMessage(ana, groupId, 'Sunday?'))
    // From here on, a store takes 100 ms longer to write a change. That leaves time to open the
    // group while the join isn't stored yet.
    delayWrites()
    await addBen()
    await ben.tab.client.fetchGroup(groupId)
    // The history must contain the message from before the join, even though the client hasn't
    // finished writing that join.
    const { items } = await ben.tab.client.fetchHistory(groupId)
    expect(items.map((message) => payloadOf(message).content)).toContain('Sunday?')
  })

  test('loads earlier messages of a group that was joined while offline, except for recalled ones', async () => {
    const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
    const { groupId, addBen } = await createGroup(ana)
    // Ben has to be offline before the messages are sent and before he is added, so that he finds
    // out about all of it at once when he reconnects.
    ben.tab.goOffline()
    await ana.tab.client.send(createTextMessage(ana, groupId, 'Sunday?'))
    const secret = await ana.tab.client.send(createTextMessage(ana, groupId, 'secret'))
    await addBen()

    const applying = delayWrites()
    const { client } = ben.tab
    // Requests the history from within the `connected` handler, the earliest moment possible. The
    // handler is set before going online, so it can't miss the event.
    const history = new Promise<ImMessage[]>((resolve) => {
      client.setHandlers('connection', 'once', {
        connected: () => resolve(client.fetchHistory(groupId).then(({ items }) => items)),
      })
    })
    ben.tab.goOnline()
    // The delayed write has begun but isn't finished. Recalling the message now makes the recall
    // overlap with loading the history.
    await vi.waitFor(() => expect(applying).toHaveBeenCalled())
    await service.post('/api/group_chat/message_withdraw', { message_id: payloadOf(secret).id }, ana.bearer)
    const said = (await history).map((message) => payloadOf(message).content)
    // “Sunday?” shows that the history was loaded at all. Without it, an empty result would also
    // pass as having no recalled message.
    expect([said.includes('Sunday?'), said.includes('secret')]).toEqual([true, false])
  })

  test('keeps messages that arrive while their conversation is being deleted', async () => {
    const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
    const groupId = await findGroupId(ana, 'Apt 4B')
    await ben.tab.client.send(createTextMessage(ben, groupId, 'before'))
    // A new device has one message of the group, so more than one means that “before” has arrived.
    await vi.waitFor(async () => expect((await storedMessages(ana, groupId)).length).toBeGreaterThan(1))
    // Holds back what the service sends. “meanwhile” is thus already on the service when the
    // deletion starts, but Ana's device doesn't know it yet.
    ana.tab.pauseReceiving()
    await ben.tab.client.send(createTextMessage(ben, groupId, 'meanwhile'))
    // Not awaited, because the deletion has to be under way when the held-back message comes in.
    const deleted = ana.tab.client.deleteConversation(groupId, { withMessages: true })
    await wait(50)
    ana.tab.resumeReceiving()
    await deleted

    const conversation = await ana.tab.client.conversation(groupId)
    expect(conversation).toMatchObject({ name: 'Apt 4B', unreadCount: 1 })
    expect(payloadOf(conversation.latestMessage!).content).toBe('meanwhile')
    // The service must have drawn the same line as the first device: on a new device, the older
    // messages are gone as well, and “meanwhile” is still unread.
    const newDevice = await openDevice('ana')
    expect(await newDevice.tab.client.conversation(groupId)).toMatchObject({ unreadCount: 1 })
    for (const user of [ana, newDevice])
      expect((await storedMessages(user, groupId)).map((message) => payloadOf(message).content)).toEqual([
        'meanwhile',
      ])
    // Fetching history must not bring the deleted messages back either.
    expect((await newDevice.tab.client.fetchHistory(groupId)).items).toHaveLength(1)

    await newDevice.tab.client.deleteConversation(groupId, { withMessages: true })
    // This time there is no newer message, so the whole conversation disappears. The next message
    // makes it reappear, including its name.
    expect(await newDevice.tab.client.conversations([groupId])).toEqual([])
    await ben.tab.client.send(createTextMessage(ben, groupId, 'after'))
    await vi.waitFor(async () => expect(await findGroupId(newDevice, 'Apt 4B')).toBe(groupId))
  })

  test('deletes a conversation that was deleted on another device, but keeps newer and unsent messages', async () => {
    const [ben, oldDevice] = [await openDevice('ben'), await openDevice('ana')]
    const oldGroupId = await findGroupId(ben, 'Apt 4B')
    const sendAsBen = (groupId: string, content: string) =>
      ben.tab.client.send(createTextMessage(ben, groupId, content))
    const contents = async (groupId: string) =>
      (await storedMessages(oldDevice, groupId)).map((message) => payloadOf(message).content)
    await sendAsBen(oldGroupId, 'before')
    await vi.waitFor(async () => expect(await contents(oldGroupId)).toContain('before'))

    const newDevice = await openDevice('ana')
    const { groupId: newGroupId, addBen } = await createGroup(newDevice)
    await addBen()
    // Ben's message must be on the new device before the deletion. Otherwise it would count as
    // newer and be kept.
    const deleteOnNewDevice = async (groupId: string) => {
      const { id } = await sendAsBen(groupId, 'meanwhile')
      await vi.waitFor(async () => expect(await newDevice.tab.client.hasMessage(id)).toBe(true))
      await newDevice.tab.client.deleteConversation(groupId, { withMessages: true })
    }
    // Both devices share one account, so signing in to one ends the session of the other. The user
    // is copied with a new bearer, but keeps its tab.
    const signInAgain = async (user: TestUser) =>
      logIn(service, { ...user, bearer: await service.signIn('ana@zorvi.test') })
    // The old device knows the first group, and has never heard of the second one. It must delete
    // the first and not create the second.
    for (const groupId of [oldGroupId, newGroupId]) await deleteOnNewDevice(groupId)
    await signInAgain(oldDevice)
    await sendAsBen(oldGroupId, 'after')
    // “before” and “meanwhile” were covered by the deletion. “after” was sent later and remains.
    await vi.waitFor(async () => expect(await contents(oldGroupId)).toEqual(['after']))
    expect(await oldDevice.tab.client.conversation(oldGroupId)).toMatchObject({ unreadCount: 1 })
    expect(await oldDevice.tab.client.conversations([newGroupId])).toEqual([])

    oldDevice.tab.goOffline()
    // Written without a connection, so the service doesn't know this message when the conversation
    // is deleted on the other device.
    oldDevice.tab.client.send(createTextMessage(oldDevice, oldGroupId, 'unsent')).catch(() => {})
    await signInAgain(newDevice)
    await deleteOnNewDevice(oldGroupId)
    const { id } = await sendAsBen(oldGroupId, 'read on the new device')
    await vi.waitFor(async () => expect(await newDevice.tab.client.hasMessage(id)).toBe(true))
    // Reads the message that is newer than the deletion, so the old device should end up with the
    // message but without an unread count.
    await newDevice.tab.client.sendReadReceipt(oldGroupId)
    oldDevice.tab.goOnline()
    await signInAgain(oldDevice)
    // The deletion removes “after” and the second “meanwhile”, but neither the message that
    // followed it nor the one that was never sent.
    await vi.waitFor(async () =>
      expect(await contents(oldGroupId)).toEqual(['read on the new device', 'unsent']),
    )
    expect(await oldDevice.tab.client.conversation(oldGroupId)).toMatchObject({ unreadCount: 0 })
  })

  test('sends offline messages once and in order, even if the tab was killed', async () => {
    const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
    const groupId = await findGroupId(ana, 'Apt 4B')
    const [events, benEvents] = [recordEvents(ana.tab), recordEvents(ben.tab)]
    ana.tab.goOffline()

    // Both messages are written before the first one fails, so their order depends on the client
    // and not on the test waiting in between.
    const sends = ['a', 'b'].map((content) => ana.tab.client.send(createTextMessage(ana, groupId, content)))
    for (const send of sends) await expect(send).rejects.toMatchObject({ code: ImErrorCode.unreachable })
    // They count as failed for the user, but stay on the device, which sends them after the
    // restart below.
    expect((await ana.tab.client.messages(groupId)).slice(-2)).toMatchObject([
      { status: 'fail' },
      { status: 'fail' },
    ])
    await vi.waitFor(() =>
      expect(events).toEqual([
        ['failed', ImErrorCode.unreachable],
        ['failed', ImErrorCode.unreachable],
      ]),
    )

    ana.tab.kill()
    await ana.device.openTab().client.init('', imUserId(ana))
    // Comparing the complete list shows that each message came once, and “a” before “b”.
    await vi.waitFor(() => expect(benEvents.flat()).toEqual(['received', 'a', 'received', 'b']))
  })

  // The steps are keys of `actions` and run in this order. In the first case, Ben's client sends
  // without knowing of its removal. In the second, the removal follows the delivery, and the
  // connection drops before the client has handled the ack.
  test.each([
    ['before sending it', ['remove and add', 'send', 'resume']],
    ['before receiving the ack', ['send', 'remove and add', 'disconnect']],
  ])(
    'keeps a delivered message if its sender was removed from the group and added again %s',
    async (_, steps) => {
      const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
      const groupId = await findGroupId(ben, 'Apt 4B')
      const events = recordEvents(ben.tab)
      const groupRequest = { third_chat_group_id: groupId }
      const { data } = await service.post('/api/group_chat/get_group_info', groupRequest, ana.bearer)
      const user_infos = [{ registration_credential: 'ben@zorvi.test', auth_type: 'email', role_id: '' }]
      const change = { group_id: (data as { id: string }).id, user_infos }
      const message = createTextMessage(ben, groupId, 'Still here')
      let sent: Promise<ImMessage> | undefined
      const actions: Record<string, () => unknown> = {
        'remove and add': async () => {
          await service.post('/api/group_chat/delete_members', change, ana.bearer)
          await service.post('/api/group_chat/add_members', change, ana.bearer)
        },
        send: async () => {
          sent = ben.tab.client.send(message)
          // Looks at Ana's device, because Ben's can't tell yet: nothing reaches it while
          // receiving is paused. Once Ana has the message, the service has accepted it.
          const arrived = async () => (await storedMessages(ana, groupId)).map(({ id }) => id)
          await vi.waitFor(async () => expect(await arrived()).toContain(message.id))
        },
        resume: () => ben.tab.resumeReceiving(),
        disconnect: () => ben.tab.dropConnection(),
      }
      // Ben's client must not learn of the removal or the ack until the steps have run.
      ben.tab.pauseReceiving()
      for (const step of steps) await actions[step]!()
      // `send` has to resolve with the completed message, although the group was gone for its
      // sender for a moment.
      expect(payloadOf((await sent)!).content).toBe('Still here')
      await vi.waitFor(() => expect(events.slice(-2)).toEqual([['sent'], ['received', 'Still here']]))
    },
  )

  // The name must be the one that the member last saw, no matter whether the group was renamed
  // before or after the removal.
  test.each([[['rename', 'remove']], [['remove', 'rename']]])(
    'tells a member who was removed while offline the group’s old name: %j',
    async (steps) => {
      const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
      const group = { group_name: 'Friends', source: 1, is_pre_existing_artifact: false, cardinality: 1 }
      const { cooperation_group_id: group_id } = await service.post(
        '/api/group_chat/create_group',
        group,
        ana.bearer,
      )
      const user_infos = [{ registration_credential: 'ben@zorvi.test', auth_type: 'email' }]
      const change = { group_id, user_infos }
      await service.post('/api/group_chat/add_members', change, ana.bearer)
      // Ben has to know the group by its old name before he goes offline. `findGroupId` throws
      // until then, so `waitFor` tries again.
      await vi.waitFor(() => findGroupId(ben, 'Friends'))
      let shownName = ''
      ben.tab.client.setHandlers('group', 'test', { userRemoved: (_, name) => (shownName = name) })
      ben.tab.goOffline()
      for (const step of steps) {
        if (step === 'remove') await service.post('/api/group_chat/delete_members', change, ana.bearer)
        else await service.put(`/api/group_chat/rename_group/${group_id}`, { new_name: 'Party' }, ana.bearer)
      }
      ben.tab.goOnline()
      await vi.waitFor(() => expect(shownName).toBe('Friends'))
    },
  )

  test('after a sign-in, sends messages that were written before it, but never as another user', async () => {
    const ana = await openDevice('ana')
    const groupId = await findGroupId(ana, 'Apt 4B')
    const kept = await ana.tab.client.messages(groupId)
    ana.tab.goOffline()
    const waiting = ana.tab.client.send(createTextMessage(ana, groupId, 'waiting'))
    // Both are awaited together, so that the rejection has a handler while the sign-out is still
    // running.
    await Promise.all([
      ana.tab.client.logout(),
      expect(waiting).rejects.toMatchObject({ code: ImErrorCode.unreachable }),
    ])
    const ben = await openDevice('ben')
    const benEvents = recordEvents(ben.tab)

    ana.tab = ana.device.openTab()
    await ana.tab.client.init('', imUserId(ana))
    // Without a login, the tab still shows what is stored for this user, including the message
    // that could not be sent.
    expect(await ana.tab.client.messages(groupId)).toEqual([
      ...kept,
      expect.objectContaining({ direction: 'send' }),
    ])
    // Sent before there is a session. It must neither fail nor overtake “waiting”, and is
    // completed by the login below.
    const early = ana.tab.client.send(createTextMessage(ana, groupId, 'early'))
    await logIn(service, ana)
    expect(payloadOf(await early).content).toBe('early')
    await vi.waitFor(() => expect(benEvents.flat()).toEqual(['received', 'waiting', 'received', 'early']))

    const tab = ben.device.openTab()
    await tab.client.init('', imUserId(ana))
    // Ben's device has never had a login for Ana, so her id alone must not give access to a
    // session or to conversations.
    expect([tab.client.isLoginBefore, await allConversations(tab)]).toEqual([false, []])
  })

  test('keeps messages that are written during a sign-out until the user signs in again', async () => {
    const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
    const [groupId, benEvents] = [await findGroupId(ana, 'Apt 4B'), recordEvents(ben.tab)]
    // Without answers from the service, the sign-out takes longer, which leaves time to write a
    // message in the meantime.
    ana.tab.pauseReceiving()
    const leaving = ana.tab.client.logout()
    const sent = ana.tab.client.send(createTextMessage(ana, groupId, 'one more thing'))
    await wait(100)
    ana.tab.resumeReceiving()
    await Promise.all([leaving, expect(sent).rejects.toMatchObject({ code: ImErrorCode.unreachable })])

    await logIn(service, ana)
    // The promise was rejected, but the message was kept, and the next login sends it exactly
    // once.
    await vi.waitFor(() => expect(benEvents).toEqual([['received', 'one more thing']]))
  })

  test.each(['decrypt', 'encrypt'] as const)('signs out even while the login is being %sed', async (work) => {
    const ana = await openDevice('ana')
    const { client } = ana.device.openTab()
    const original = crypto.subtle[work].bind(crypto.subtle)
    const workStarted = new Promise<void>((resolve) => {
      // Slows down the first call only. `workStarted` tells the test when the client is in the
      // middle of it, so that the sign-out falls into these 100 ms.
      vi.spyOn(crypto.subtle, work).mockImplementationOnce(async (...data) => {
        resolve()
        await wait(100)
        return original(...data)
      })
    })
    const starting = client.init('', imUserId(ana))
    // Encrypting happens when a login is saved, so that case also has to log in. For “decrypt”
    // this is `false`, which `Promise.allSettled` accepts as well.
    const entering = work === 'encrypt' && starting.then(() => client.login(imUserId(ana), 'token'))
    await workStarted
    await client.logout()
    await Promise.allSettled([starting, entering])
    // The delayed work finishes after the sign-out, and must not bring the user back.
    expect(client.currentUserId).toBe('')
  })

  test('signs out even if the login can not be deleted from disk', async () => {
    const { tab } = await openDevice('ana')
    const disk = vi.spyOn(IDBObjectStore.prototype, 'delete').mockImplementation(() => {
      throw new Error('The disk is broken')
    })
    // The caller learns of the error, but the session has to end regardless, as the next check
    // shows.
    await expect(tab.client.logout()).rejects.toThrow('broken')
    disk.mockRestore()
    expect([tab.client.isConnected, tab.client.currentUserId]).toEqual([false, ''])
  })

  test('connects a slow device that was started offline as soon as it is online', async () => {
    const ana = await openDevice('ana')
    ana.tab.kill()
    // Getting the device name takes 400 ms, and the network returns after 200 ms. The `online`
    // state therefore changes while the client is still preparing to connect.
    ana.device.deviceNameDelay = 400
    const tab = ana.device.openTab()
    tab.goOffline()
    await tab.client.init('', imUserId(ana))
    setTimeout(() => tab.goOnline(), 200)
    await vi.waitFor(() => expect(tab.client.isConnected).toBe(true), 5000)
  })

  test('knows the time of the service even if the clock of the phone is changed', async () => {
    const ana = await openDevice('ana')
    ana.tab.dropConnection()
    // The client reconnects, but the answer is held back until the clock has changed.
    ana.tab.pauseReceiving()
    // Change the phone's clock while the response is on its way.
    await wait(1000)
    const { now } = Date
    // Moves the clock 15 minutes ahead. `now` still is the original function, so it can serve for
    // comparison.
    const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 15 * 60_000)
    ana.tab.resumeReceiving()
    await vi.waitFor(() => expect(ana.tab.client.isConnected).toBe(true))
    // The request was made before the change and the answer is handled after it. Calculating with
    // `Date.now` across the two would be off by minutes, far more than the tolerance of 5 seconds.
    expect(Math.abs(serverClock.now() - now())).toBeLessThan(5000)
    clock.mockRestore()
  })

  test('shares one session between tabs, and passes it on when the leader is killed', async () => {
    const ben = await openDevice('ben')
    const groupId = await findGroupId(ben, 'Apt 4B')
    const first = ben.tab
    const second = ben.device.openTab()
    const [firstEvents, secondEvents] = [recordEvents(first), recordEvents(second)]
    // The newest tab takes over the session, so the first tab now sends through the second one.
    await second.client.init('', imUserId(ben))
    second.client.startCallbacks()
    await vi.waitFor(() => expect(secondEvents).toEqual([['connected']]))

    await first.client.send(createTextMessage(ben, groupId, 'from the first'))
    second.kill()
    // Killing a tab in these tests doesn't free its lock, so the test does it. Only then can the
    // first tab become the leader.
    ben.device.releaseLock()
    await first.client.send(createTextMessage(ben, groupId, 'on its own'))

    const received = (events: unknown[][]) =>
      events.filter(([name]) => name === 'received').map(([, text]) => text)
    expect(received(secondEvents)).toEqual(['from the first'])
    await vi.waitFor(() => expect(received(firstEvents)).toEqual(['from the first', 'on its own']))
    // Passing the session between tabs of one device must not look like a sign-in on another
    // device.
    expect(firstEvents.flat()).not.toContain('kicked')

    // Wait until these events are saved as delivered. Otherwise the next tab would get them again.
    await wait(700)
    const third = ben.device.openTab()
    const thirdEvents = recordEvents(third)
    await third.client.init('', imUserId(ben))
    third.client.startCallbacks()
    await third.client.send(createTextMessage(ben, groupId, 'from a new one'))
    // The new tab must not repeat the two messages that the first tab has already shown.
    await vi.waitFor(() => expect(received(thirdEvents)).toEqual(['from a new one']))
  })

  test('applies reactions and recalls to history that was fetched by a tab without the session', async () => {
    const ana = await openDevice('ana')
    const groupId = await findGroupId(ana, 'Apt 4B')
    const old: ImMessage[] = []
    for (const content of ['voted', 'recalled', 'new'])
      old.push(await ana.tab.client.send(createTextMessage(ana, groupId, content)))
    const ben = await openDevice('ben')
    // This tab takes the session away from `ben.tab`, which then fetches the history without
    // having a connection of its own.
    const second = ben.device.openTab()
    await second.client.init('', imUserId(ben))
    await vi.waitFor(() => expect(second.client.isConnected).toBe(true))
    const events = recordEvents(ben.tab)

    const { items } = await ben.tab.client.fetchHistory(groupId)
    expect(items.slice(-3).map(({ id }) => id)).toEqual(old.map(({ id }) => id))
    const vote = { third_message_id: old[0]!.id, vote_type: '1' }
    await service.post('/api/group_chat/message_vote', vote, ana.bearer)
    const message_id = payloadOf(old[1]!).id
    await service.post('/api/group_chat/message_withdraw', { message_id }, ana.bearer)
    // The events have to reach the tab that fetched the history. “changed”, and not “older message
    // changed”, shows that the fetched message counts as stored. More events may follow the
    // recall, so only two are compared.
    await vi.waitFor(() =>
      expect(events.slice(0, 2)).toEqual([
        ['changed', [{ vote_type: '1', count: 1 }]],
        ['recalled', 'recalled'],
      ]),
    )
  })

  // Gives one tab a page whose events a test can dispatch. The globals exist only while the tab is
  // being opened, so other tabs of the test don't react to these events.
  const openTabWithPage = ({ device }: TestUser) => {
    const screen = Object.assign(new EventTarget(), { visibilityState: 'visible' })
    const network = new EventTarget()
    vi.stubGlobal('document', screen)
    vi.stubGlobal('window', network)
    const tab = device.openTab()
    vi.unstubAllGlobals()
    return { tab, screen, network }
  }

  test('never sends a message that is written and canceled offline', async () => {
    const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
    const [groupId, benEvents] = [await findGroupId(ana, 'Apt 4B'), recordEvents(ben.tab)]
    const { tab, network } = openTabWithPage(ana)
    ana.tab = tab
    await tab.client.init('', imUserId(ana))
    await vi.waitFor(() => expect(tab.client.isConnected).toBe(true))
    // Makes the client take a second to connect again, which leaves time to cancel the message
    // before it could be sent.
    ana.device.deviceNameDelay = 1000
    network.dispatchEvent(new Event('offline'))
    const message = createTextMessage(ana, groupId, 'never mind')
    tab.client.send(message).catch(() => {})
    await wait(100)
    // Undefined means that the message was still unsent and is now removed.
    expect(await tab.client.cancelUnsent(message.id)).toBeUndefined()
    // A phone that is connected by cable may claim to be offline, but still reaches the service.
    await tab.client.send(createTextMessage(ana, groupId, 'hello'))
    // “hello” was written later, so “never mind” would have come before it if it had been sent at
    // all.
    await vi.waitFor(() => expect(benEvents).toEqual([['received', 'hello']]))
  })

  test('starts only one session if a tab becomes visible and online at the same time', async () => {
    const ben = await openDevice('ben')
    const { tab, screen, network } = openTabWithPage(ben)
    // Opening the second tab moves the session there. The tab with the page is then one that has
    // to take it back.
    for (const { client } of [tab, ben.device.openTab()]) {
      await client.init('', imUserId(ben))
      await vi.waitFor(() => expect(client.isConnected).toBe(true))
    }
    const events = recordEvents(tab)
    screen.dispatchEvent(new Event('visibilitychange'))
    network.dispatchEvent(new Event('online'))
    // A second session would report “connected” again, so the test has to wait long enough to see
    // that.
    await wait(1500)
    expect(events).toEqual([['connected']])
  })

  test('reports a new leader without a network as disconnected, despite the state of the previous one', async () => {
    const ben = await openDevice('ben')
    const tab = ben.device.openTab()
    tab.goOffline()
    await tab.client.init('', imUserId(ben))
    await wait(100)
    // The previous leader was connected. The new one must not adopt that state, as it has no
    // network itself.
    expect(tab.client.isConnected).toBe(false)
  })

  test.each<[string, (device: TestDevice, userId: string) => unknown]>([
    ['another tab takes over', (device) => device.releaseLock()],
    ['a new tab takes over', (device, userId) => device.openTab().client.init('', userId)],
  ])(
    'if the leading tab is killed before it announces a stored event, delivers the event when %s',
    async (_, takeOver) => {
      const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
      const groupId = await findGroupId(ben, 'Apt 4B')
      const second = ben.device.openTab()
      const [firstEvents, secondEvents] = [recordEvents(ben.tab), recordEvents(second)]
      await second.client.init('', imUserId(ben))
      second.client.startCallbacks()
      await vi.waitFor(() => expect(secondEvents).toEqual([['connected']]))
      // The second tab leads, but can no longer tell the first one about events. It stores “one”
      // and then dies without announcing it.
      second.leaveTabChannels()
      await ana.tab.client.send(createTextMessage(ana, groupId, 'one'))
      await vi.waitFor(() => expect(secondEvents).toContainEqual(['received', 'one']))
      // Makes sure that the event really is pending. Otherwise the rest of the test would prove
      // nothing.
      expect(firstEvents.flat()).not.toContain('received')

      second.kill()
      await takeOver(ben.device, imUserId(ben))
      await vi.waitFor(() => expect(firstEvents).toContainEqual(['received', 'one']))
      await ana.tab.client.send(createTextMessage(ana, groupId, 'two'))
      await vi.waitFor(() => expect(firstEvents).toContainEqual(['received', 'two']))
      // “one” must not be repeated along with “two”, whichever tab took over.
      expect(firstEvents.filter(([name]) => name === 'received')).toEqual([
        ['received', 'one'],
        ['received', 'two'],
      ])
    },
  )

  test('delivers an event at the next start, and only once, if the app was killed right after storing it', async () => {
    const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
    const groupId = await findGroupId(ben, 'Apt 4B')
    await ana.tab.client.send(createTextMessage(ana, groupId, 'before'))
    // The device starts with one message of this group, so a second one means that “before” is
    // stored.
    await vi.waitFor(async () => expect((await storedMessages(ben, groupId)).length).toBeGreaterThan(1))
    const restartApp = async (startsCallbacks: boolean) => {
      // Longer than `saveDelay`, after which delivered events don't come again.
      await wait(400)
      ben.tab.kill()
      ben.device.releaseLock()
      ben.tab = ben.device.openTab()
      const events = recordEvents(ben.tab)
      await ben.tab.client.init('', imUserId(ben))
      if (startsCallbacks) ben.tab.client.startCallbacks()
      await vi.waitFor(() => expect(events).toContainEqual(['connected']))
      // Filters on each call, so that the result includes events that came after the restart.
      // “connected” is left out, because every start reports it.
      return () => events.filter(([name]) => name !== 'connected')
    }
    // Runs without callbacks, so “just now” is stored but not delivered, as if the app had been
    // killed between the two.
    await restartApp(false)
    const latest = async () => payloadOf((await storedMessages(ben, groupId)).at(-1)!).content
    await ana.tab.client.send(createTextMessage(ana, groupId, 'just now'))
    await vi.waitFor(async () => expect(await latest()).toBe('just now'))
    const nextEvents = await restartApp(true)
    await vi.waitFor(() => expect(nextEvents()).toEqual([['received', 'just now']]))
    const laterEvents = await restartApp(true)
    // The previous start has delivered the event and had time to save that, so it must not come
    // again.
    expect(laterEvents()).toEqual([])
  })

  test('loses no missed messages if a write fails while later ones are being fetched, and counts it once', async () => {
    const [ana, ben] = [await openDevice('ana'), await openDevice('ben')]
    const groupId = await findGroupId(ana, 'Apt 4B')
    const storageFailed = vi.fn()
    ben.tab.client.setHandlers('connection', 'test', { storageFailed })
    ben.tab.goOffline()
    const sent = Array.from({ length: 150 }, (_, i) => createTextMessage(ana, groupId, `missed ${i}`))
    await Promise.all(sent.map((message) => ana.tab.client.send(message)))

    const { applyChanges } = ImStore.prototype
    const applying = vi.spyOn(ImStore.prototype, 'applyChanges')
    onTestFinished(() => applying.mockRestore())
    let hasFailed = false
    applying.mockImplementation(async function (this: ImStore, ...args) {
      // Ana's store uses the same prototype, so the failure is limited to Ben's, and to the first
      // write.
      if (hasFailed || this.userId !== imUserId(ben)) return applyChanges.apply(this, args)
      hasFailed = true
      // The delay lets later messages arrive before the write fails. If the client continued after
      // them, the failed ones would be lost.
      await wait(200)
      throw new Error('The disk is full')
    })
    ben.tab.goOnline()
    const storedIds = async () => (await storedMessages(ben, groupId)).map(({ id }) => id)
    await vi.waitFor(
      async () => expect((await storedIds()).slice(-150)).toEqual(sent.map(({ id }) => id)),
      5000,
    )
    // The first value proves that the write has failed. One failure that the client recovers from
    // must not be reported through `storageFailed`.
    expect([hasFailed, storageFailed.mock.calls.length]).toEqual([true, 0])
  })

  test('reloads a tab that was frozen until the events it has missed were deleted', async () => {
    const ben = await openDevice('ben')
    const groupId = await findGroupId(ben, 'Apt 4B')
    const awake = ben.device.openTab()
    await awake.client.init('', imUserId(ben))
    await vi.waitFor(() => expect(awake.client.isConnected).toBe(true))
    // Stands for a frozen tab: it hears nothing about the events that the other tab stores.
    ben.tab.leaveTabChannels()
    const latest = async () => (await awake.client.messages(groupId)).at(-1)!
    const { id, from, order, serverTime: time, body } = await latest()
    // The first events are deleted after more than twice `maxStoredEvents`.
    const changes = Array.from({ length: 4100 }, (_, i) => {
      // Every change is a new version of the same message, with revisions from 1,000,000 to
      // 1,004,099. That creates many events without adding messages.
      const revision = 1e6 + i
      return { kind: 'message', revision, message: { id, groupId, from, order, revision, time, ...body } }
    })
    awake.receive({ tell: 'changes', changes })
    await vi.waitFor(async () => expect((await latest()).revision).toBe(1e6 + 4099))

    awake.kill()
    ben.device.releaseLock()
    // The tab now has to lead, but the events after the last one it saw are gone. It can't catch
    // up one by one, so it has to reload.
    await vi.waitFor(() => expect(ben.tab.hasReloaded).toBe(true))
    expect(awake.hasReloaded).toBe(false)

    // The next start doesn't get the missed events, and doesn't have to reload.
    const later = ben.device.openTab()
    const events = recordEvents(later)
    await later.client.init('', imUserId(ben))
    later.client.startCallbacks()
    await vi.waitFor(() => expect(later.client.isConnected).toBe(true))
    await wait(50)
    // A new tab reads the current state when it starts, so missing old events are no gap for it.
    expect([later.hasReloaded, events]).toEqual([false, [['connected']]])
  })

  test('deletes local data without a reload, even if changes arrive in the meantime', async () => {
    const { tab } = await openDevice('ana')
    const { latestMessage } = (await allConversations(tab)).find(({ latestMessage }) => latestMessage)!
    // Turns the stored message back into the form in which the service sends it, with `groupId`
    // and `time`.
    const { conversationId: groupId, serverTime: time, body, ...message } = latestMessage!
    await wait(100)
    const edit = (revision: number) => {
      const changed = { ...message, groupId, time, ...body, revision }
      tab.receive({ tell: 'changes', changes: [{ kind: 'message', revision, message: changed }] })
    }
    edit(1e6)
    const deleting = tab.client.deleteLocalData()
    // Arrives while the data is being deleted. Its event must not make the tab believe that it has
    // missed earlier ones and needs a reload.
    edit(1e6 + 1)
    await deleting
    await tab.client.logout()
    await wait(100)
    expect(tab.hasReloaded).toBe(false)
  })

  test('ends the session after a sign-in on another device, even if this device was offline', async () => {
    const first = await openDevice('ana')
    const events = recordEvents(first.tab)
    const second = await openDevice('ana')
    // While connected, the device first learns which other device has signed in, and then that its
    // session is over.
    await vi.waitFor(() => expect(events).toEqual([['other device', 'Test phone'], ['kicked']]))
    expect([first.tab.client.isConnected, second.tab.client.isConnected]).toEqual([false, true])

    second.tab.goOffline()
    await openDevice('ana')
    const secondEvents = recordEvents(second.tab)
    second.tab.goOnline()
    // This device was offline during the sign-in, so it only finds out that its session has ended.
    await vi.waitFor(() => expect(secondEvents).toEqual([['kicked']]))
  })
})

test('applies changes atomically, and does not show new messages as history before that', async () => {
  // A separate factory gives the store an empty database that no other test shares.
  const store = new ImStore('ana', { indexedDB: new IDBFactory(), IDBKeyRange })
  const position = { id: 'm', groupId: 'flat', order: 1, revision: 1 }
  const message = { ...position, from: 'ben', time: 1, event: 'group_chat', params: {} }
  await store.saveHistory('flat', [message])
  // The message is newer than the last synced revision, so it has to come as a change with its
  // event. Returning it as history would show it too early.
  expect(await store.withNewerStoredVersions('flat', [message])).toEqual([])
  const changes: Change[] = [{ kind: 'message', revision: 1, message }]
  // If its event can't be stored, the message must not be stored either, because no tab would show it.
  vi.spyOn(IDBObjectStore.prototype, 'add').mockImplementationOnce(() => {
    // Fails the first `add`, which is the one that stores the event, so that the whole transaction
    // has to be undone.
    throw new Error('The disk is full')
  })
  await expect(store.applyChanges(changes)).rejects.toThrow('full')
  // The revision must not advance either. That way the same change can be applied again, as the
  // next line does.
  expect(await store.lastSyncedRevision()).toBe(0)
  await store.applyChanges(changes)
  expect(await store.eventsAfter(0)).toMatchObject([{ event: { name: 'messagesReceived' } }])
  expect(await store.withNewerStoredVersions('flat', [message])).toMatchObject([{ id: 'm' }])
  // The service may report an error after it has accepted a message.
  await store.rejectMessage('m', createImError('refused'))
  // The message was already confirmed by a change, so the late error must not remove it.
  expect(await store.messagesBefore('flat', undefined, 9)).toMatchObject([{ id: 'm' }])

  await store.deleteAll()
  expect([await store.messagesBefore('flat', undefined, 9), await store.eventsAfter(0)]).toEqual([[], []])
})

test('does not recreate a deleted database if there is still something to write', async () => {
  const disk = { indexedDB: new IDBFactory(), IDBKeyRange }
  const store = new ImStore('ana', disk)
  // The first write creates the database and keeps it open, so the store has a connection when the
  // deletion is requested.
  await store.setValue('seen', 1)
  disk.indexedDB.deleteDatabase('zorvi-im-ana')
  await wait(50)
  // The write may fail, but it must not open the database again and thereby create a new one.
  await store.setValue('seen', 2).catch(() => {})
  expect(await disk.indexedDB.databases()).toEqual([])
})

test('keeps a message unread that arrives while others are being marked as read', async () => {
  const store = new ImStore('ana', { indexedDB: new IDBFactory(), IDBKeyRange })
  const receiveMessage = (id: string, order: number) => {
    const position = { id, groupId: 'flat', order, revision: order }
    const message = { ...position, from: 'ben', time: 1, event: 'group_chat', params: {} }
    return store.applyChanges([{ kind: 'message', revision: order, message }])
  }
  await receiveMessage('heard', 1)
  // Starts both without waiting in between. If marking as read wrote back a count from before the
  // new message, the result would be 0 instead of 1.
  await Promise.all([store.markRead('flat', ['heard']), receiveMessage('new', 2)])
  expect((await store.conversation('flat')).unreadCount).toBe(1)
})

test('does not treat messages from before the user joined as new, even if they have changed since', async () => {
  const store = new ImStore('ana', { indexedDB: new IDBFactory(), IDBKeyRange })
  const message = { groupId: 'flat', from: 'ben', time: 1, event: 'group_chat', params: {} }
  const group = { id: 'flat', name: 'Flat', extension: '', memberCount: 2 }
  // The user joins at revision 5. “old” has changed at revision 6, but its order of 2 places it
  // before the join, so it isn't new. “new” has order 7 and is kept.
  await store.applyChanges([
    { kind: 'group', revision: 5, group, event: { name: 'joined', inviter: 'ben', text: '' } },
    { kind: 'message', revision: 6, message: { ...message, id: 'old', order: 2, revision: 6 } },
    { kind: 'message', revision: 7, message: { ...message, id: 'new', order: 7, revision: 7 } },
  ])
  const kept = async () => (await store.messagesBefore('flat', undefined, 9)).map(({ id }) => id)
  expect(await kept()).toEqual(['new'])

  // This page was requested before the user joined, and would leave a gap.
  const page = [{ ...message, id: 'older', order: 1, revision: 1 }]
  // The last argument is the id of the message before which the page was requested. “gone” isn't
  // stored, so the page doesn't connect to anything and must not be saved.
  await store.saveHistory('flat', page, 'gone')
  // The page can still be shown, even though it isn't stored.
  expect(await store.withNewerStoredVersions('flat', page)).toMatchObject([{ id: 'older' }])
  expect(await kept()).toEqual(['new'])
  // “new” is stored, so the page continues the history without a gap.
  await store.saveHistory('flat', page, 'new')
  expect(await kept()).toEqual(['older', 'new'])

  // The user was removed from the group before this message was acknowledged.
  const unsent = {
    id: 'own',
    to: 'flat',
    from: 'ana',
    serverTime: 1,
    body: { event: 'group_chat', params: {} },
  }
  await store.addToOutbox(unsent as ImMessage)
  // Finding the message in the history proves that the service has accepted it, which replaces the
  // missing ack.
  await store.saveHistory('flat', [{ ...message, id: 'own', from: 'ana', order: 3, revision: 3 }], 'new')
  expect(await kept()).toEqual(['older', 'own', 'new'])
  // Order 3 puts the message before “new”, which has order 7, so it must not become the latest
  // one.
  expect((await store.conversation('flat')).latestMessage?.id).toBe('new')
  const events = (await store.eventsAfter(0)).slice(-2)
  // The sender still has to learn of the success, in the same order of events as after a normal
  // ack.
  expect(events.map(({ event }) => event.name)).toEqual(['success', 'messagesReceived'])
})

test('requires a new login and resets local data if the service has lost its data', async () => {
  // Without a state file, the restart below loses all accounts, sessions and messages.
  const service = new TestService()
  await service.start()
  const ana = await signIn(service, 'ana')
  const [old] = await allConversations(ana.tab)
  // Set before the restart, because the client may notice the rejected session as soon as it
  // reconnects.
  const expired = new Promise<void>((resolve) => {
    ana.tab.client.setHandlers('connection', 'test', { tokenDidExpire: resolve })
  })
  await service.stop()
  await service.start()

  await expired
  // The expired login alone deletes nothing, so the user can still read old messages.
  expect(await ana.tab.client.conversation(old!.id)).toEqual(old)
  await logIn(service, { ...ana, bearer: await service.signIn('ana@zorvi.test') })
  const conversations = await allConversations(ana.tab)
  // After the new login, conversations of the lost state must be gone, and those of the new state
  // must be there.
  expect(conversations.map(({ id }) => id)).not.toContain(old!.id)
  expect(conversations.map(({ name }) => name)).toContain('Apt 4B')
  ana.device.close()
  await service.stop()
})
