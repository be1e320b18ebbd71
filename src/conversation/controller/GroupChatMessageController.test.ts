/*
 * Drives one group chat message controller between a fake messaging service and a fake back end,
 * and checks what its observable list shows. Before a test, ana is signed in, and both fakes and
 * the controller are created and wired together; afterwards the current controller is closed.
 * Messages reach the controller live through the event bus, or as history pages that it fetches
 * from the fake service. Tests about history close the first controller, fill the service, and
 * then open a controller, so that the messages can arrive only as pages or as a prefetch. Order is
 * checked by comparing the list, newest first, with the service's own sequence reversed.
 */
import { autorun } from 'mobx'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { Endpoint } from '../../core/api/endpoint'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { InsufficientCreditsEvent } from '../../core/events/InsufficientCreditsEvent'
import { MessageUpdated } from '../../core/events/MessageUpdated'
import { ZorviInfoEvent } from '../../core/events/ZorviInfoEvent'
import { snackBar } from '../../core/feedback/SnackBar'
import { locator } from '../../core/ServiceLocator'
import { ErrorResponse, type FakeEndpoint, fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { openTestDatabase } from '../../database/testing/testDatabase'
import { S } from '../../l10n/S'
import { GameCardMessageEvent } from '../../model/game/GameCardMessageEvent'
import { GroupChat } from '../../model/group/GroupChat'
import { getGroupUsers } from '../../model/group/groupEndpoints'
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import { GroupMessaging } from '../../model/message/GroupMessaging'
import { recallMessage } from '../../model/message/messageEndpoints'
import { getRunningTasks } from '../../model/task/taskEndpoints'
import { testMessage } from '../../model/testing/testMessage'
import { ImError, ImErrorCode } from '../../platform/im/ImClient'
import { FakeGroupMessaging } from '../testing/FakeGroupMessaging'
import { GroupChatMessageController } from './GroupChatMessageController'

/**
 * Tests may replace this and `chat`. The helpers and the teardown read the variables when they
 * run, so they work with the current instances.
 */
let group: FakeGroupMessaging
let chat: GroupChatMessageController
/** By path. All other requests fail with status 500. */
let responses: Record<string, object>
/**
 * The recorded back-end calls, as pairs of path and request body in the order they were made.
 */
let requests: ReturnType<typeof fakeBackend>

const endpoints: Endpoint[] = [getRunningTasks, getGroupUsers, recallMessage]

// The language must be loaded because tests compare displayed English text, such as "Ben recalled
// a message." The database is opened once and shared by the tests.
beforeAll(async () => {
  await openTestDatabase()
  await S.load('en')
})
beforeEach(() => {
  signInTestUser('ana')
  responses = {}
  // The handler looks up `responses` when a request arrives, so a test can set or replace an
  // answer long after this setup. A path without an entry gets the 500 response, which means that
  // a test has to opt in to a working back end.
  requests = fakeBackend(
    ...endpoints.map(
      (endpoint): FakeEndpoint => [endpoint, () => responses[endpoint.path] ?? new ErrorResponse(500)],
    ),
  )
  group = new FakeGroupMessaging()
  // Registered before the controller is created, so that the controller finds this fake no matter
  // when it looks up the service.
  locator.put(GroupMessaging, () => group)
  chat = new GroupChatMessageController(new GroupChat('group'))
  chat.onInit()
})
afterEach(() => {
  // This may be the second close of the same controller, or the close of one that was never
  // initialised, so `onClose` has to tolerate both.
  chat.onClose()
  locator.delete(GroupMessaging)
  // Clears the recorded calls of spies on shared objects such as `snackBar`. Otherwise a check
  // like `toHaveBeenCalledOnce` would count calls from earlier tests, too.
  vi.clearAllMocks()
})

/**
 * Newest first, as the list is displayed.
 */
const texts = () => chat.messageList.map(({ content }) => content)
/**
 * The service stores its messages oldest first. `map` creates a new array, so reversing it leaves
 * `sentMessages` untouched. This needs `app_data` in all stored messages, because parsing a
 * missing value throws.
 */
const sentTexts = () =>
  group.sentMessages.map(({ body }) => JSON.parse(body.params.app_data!).content).reverse()
/**
 * Puts each name first in turn and appends the permutations of the others, so a and b give [a, b]
 * and [b, a]. The empty list must give one empty permutation, because with none `flatMap` would
 * have nothing to extend and the result would be empty. Names must be distinct, since the filter
 * drops all equal ones.
 */
const permutations = (names: string[]): string[][] =>
  names.length === 0
    ? [[]]
    : names.flatMap((name) =>
        permutations(names.filter((other) => other !== name)).map((rest) => [name, ...rest]),
      )
/**
 * Lets pending work finish. With 0 it just yields to the event loop once, which is enough for
 * events that were already fired.
 */
const wait = (time = 20) => new Promise((resolve) => setTimeout(resolve, time))

test('loads a long history page by page and lists each message once', async () => {
  for (let day = 0; day < 120; day++) await group.addMessage({ content: `day ${day}` })
  chat.onClose()
  chat = new GroupChatMessageController(new GroupChat('group'))
  chat.history.showPrefetched((await group.fetchHistoryMessages(undefined))!.items)
  chat.onInit()

  // The prefetched page and two simultaneous requests must together give one page of 50 messages,
  // not 100 or more.
  await Promise.all([chat.history.getHistoryMessage(), chat.history.getHistoryMessage()])
  expect(texts()).toHaveLength(50)
  await group.addMessage({ id: 'twice', content: 'new' })
  // Puts a second copy of the live message at the very start of the history. Paging back reaches
  // it last, and the list must keep the copy at the newest end. The `Set` below keeps the first
  // occurrence as well, so 122 stored messages become 121 listed ones.
  group.sentMessages.unshift(testMessage({ id: 'twice', content: 'new' }, { order: 0 }))
  const list = chat.messageList
  while (!chat.history.noMoreHistory) await chat.history.getHistoryMessage()
  // Loading pages must change the same array rather than replace it. The later `list.at(-1)`
  // relies on this, too.
  expect(chat.messageList).toBe(list)
  expect(texts()).toEqual([...new Set(sentTexts())])
  // The time header is above the oldest message, not at a page boundary.
  const withTimeHeader = () => chat.messageList.filter(({ timeGapMinutes }) => timeGapMinutes! >= 5)
  expect(withTimeHeader()).toEqual([list.at(-1)])
  // Index 0 is the inserted duplicate, so this recalls "day 0", the oldest listed message. The
  // header must then move to "day 1", which is the last entry now.
  await group.recall(group.sentMessages[1]!)
  expect(withTimeHeader()).toEqual([list.at(-1)])
})

test('after a reconnect, loads history that was unreachable and keeps everything in order', async () => {
  chat.onClose()
  for (const content of ['long ago', 'yesterday']) await group.addMessage({ content })
  chat.onInit()
  // A page of undefined stands for a service that can't be reached. An empty page would mean that
  // there is no history.
  vi.spyOn(group, 'fetchHistoryMessages').mockResolvedValueOnce(undefined)
  await chat.history.getHistoryMessage()
  await group.addMessage({ content: 'back again' })
  const next = testMessage({ id: 'next', content: 'and next' })
  // Stored without an announcement, so the retry below can already load it as part of the page.
  // The event that follows then brings the same message again, and it must not be listed twice.
  group.sentMessages.push(next)
  await chat.history.retryIfUnreachable()
  eventBus.fire(new AgoraMessageEvent(next))
  await wait(0)
  expect(texts()).toEqual(['and next', 'back again', 'yesterday', 'long ago'])
  expect(texts()).toEqual(sentTexts())
})

// Each row changes the service between the prefetch and the opening of the conversation. The
// failed message is replaced by a changed copy instead of being modified, so that the prefetched
// object keeps its old status.
test.each<[string, () => unknown]>([
  ['no change', () => {}],
  ['a new message', () => group.addMessage({ content: 'four' })],
  ['an edit', () => group.edit(group.sentMessages[1]!, { content: 'two, changed' })],
  ['a recall', () => group.recall(group.sentMessages[0]!)],
  ['a deletion on this device', () => group.sentMessages.pop()],
  [
    'an own message that failed to send',
    () => Object.assign(group.sentMessages, { 2: { ...group.sentMessages[2]!, status: 'fail' } }),
  ],
  [
    'an own message from another device',
    () => group.addMessage({ content: 'mine' }, { from: 'zorvi_user_ana' }),
  ],
  ['leaving the group', () => group.sentMessages.splice(0)],
])('opening a conversation updates its prefetched messages after %s', async (_, change) => {
  chat.onClose()
  for (const content of ['one', 'two', 'three']) await group.addMessage({ content })
  chat = new GroupChatMessageController(new GroupChat('group'))
  chat.history.showPrefetched((await group.fetchHistoryMessages(undefined))!.items)
  expect(texts()).toEqual(sentTexts())
  // The controller isn't initialised yet, so the prefetched messages are out of date now, and
  // loading the first page has to correct them. After leaving the group, for example, the three
  // listed messages must disappear.
  await change()
  chat.onInit()
  await chat.history.getHistoryMessage()
  // Compares the send status as well, because a prefetched message may have failed since. The
  // content is read from `app_customexts` if a body has no `app_data`.
  expect(chat.messageList.map(({ content, sendStatus }) => [content, sendStatus])).toEqual(
    group.sentMessages
      .map(({ body, status }) => [
        JSON.parse(body.params.app_data ?? body.params.app_customexts!).content,
        status,
      ])
      .reverse(),
  )
})

test('sorts messages in the order of the messaging service, no matter how and when they arrive', async () => {
  // The ways in which a message can reach the list. They overlap on purpose: the last 15 messages
  // are announced although the prefetch and the page can contain them, too.
  const deliveries: Record<string, () => unknown> = {
    // On touchstart, before the conversation is opened
    prefetched: async () => chat.history.showPrefetched((await group.fetchHistoryMessages(undefined))!.items),
    page: () => chat.history.getHistoryMessage(),
    // Already stored on the device, then announced one by one
    missed: async () => {
      for (const message of group.sentMessages.slice(-15)) eventBus.fire(new AgoraMessageEvent(message))
    },
    // A streamed answer starts without text.
    live: async () =>
      group.edit(await group.addMessage({ content: '', streaming_type: 0 }), { content: 'live' }),
    // The message first waits in the outbox because the service is unreachable. It gets its final
    // position only when the outbox is flushed, possibly after other deliveries have arrived.
    own: async () => {
      group.sendError = new ImError(ImErrorCode.unreachable, 'No connection')
      await chat.sender.sendMessage({ text: 'mine' })
      group.sendError = undefined
      await group.flushOutbox()
    },
  }
  chat.onClose()
  // Five deliveries give 120 orders. Each one starts with a new service and a new controller, so
  // that no message carries over.
  for (const order of permutations(Object.keys(deliveries))) {
    group = new FakeGroupMessaging()
    locator.delete(GroupMessaging)
    locator.put(GroupMessaging, () => group)
    for (let day = 0; day < 20; day++)
      group.sentMessages.push(testMessage({ id: `${day}`, content: `day ${day}` }))
    chat = new GroupChatMessageController(new GroupChat('group'))
    chat.onInit()
    // Starts the deliveries in this order without waiting in between, so their asynchronous steps
    // interleave.
    await Promise.all(order.map((delivery) => deliveries[delivery]!()))
    while (!chat.history.noMoreHistory) await chat.history.getHistoryMessage()
    // The second argument names the order of deliveries in the failure message, because all orders
    // share one test.
    expect(texts(), order.join(' ')).toEqual(sentTexts())
    chat.onClose()
  }
})

test('loads the next page immediately if the first one does not fill the list', async () => {
  chat.onClose()
  for (const content of ['yesterday', 'today']) await group.addMessage({ content })
  chat = new GroupChatMessageController(new GroupChat('group'))
  chat.onInit()
  const [newest] = (await group.fetchHistoryMessages(undefined))!.items
  // Returns a page with just one message and a cursor that points to more. The call above had to
  // come first, because it reads the messages from the fake itself.
  vi.spyOn(group, 'fetchHistoryMessages').mockResolvedValueOnce({ items: [newest!], cursor: newest!.id })
  const shown: [number, boolean][] = []
  // Acts like a view that requests more as soon as it sees a list that is too short. This request
  // starts in reaction to the first page, possibly before the call that loaded it has finished,
  // and must not be ignored.
  const stop = autorun(() => {
    shown.push([chat.messageList.length, chat.history.isPartiallyLoaded])
    if (chat.messageList.length === 1) void chat.history.getHistoryMessage()
  })
  await chat.history.getHistoryMessage()
  await wait()
  stop()
  expect(texts()).toEqual(['today', 'yesterday'])
  // The length and the flag must change together. If they were updated separately, the autorun
  // would record an extra state such as [1, false].
  expect(shown).toEqual([
    [0, false],
    [1, true],
    [2, false],
  ])
})

test('a streamed answer stays one message and only re-renders its text', async () => {
  const message = await group.addMessage({ content: 'Once', sender_user: { id: '0' } })
  const [listed] = chat.messageList
  // Each autorun adds 1 whenever it runs, so the counters show which observers an edit wakes up.
  // The text is observed once at the start and again for each of the 100 edits, which makes 101,
  // while the list and the sender stay at 1.
  const renderCounts = { list: 0, sender: 0, text: 0 }
  autorun(() => (renderCounts.list += Math.sign(chat.messageList.length)))
  autorun(() => (renderCounts.sender += Number(listed!.sender_user?.id === '0')))
  autorun(() => (renderCounts.text += Number(listed!.content !== '')))
  let content = 'Once'
  for (let word = 0; word < 100; word++) {
    content += ' more'
    await group.edit(message, { content })
  }

  expect(chat.messageList).toEqual([listed])
  expect(listed!.content).toBe(content)
  expect(renderCounts).toEqual({ list: 1, sender: 1, text: 101 })
})

test('lists a streamed answer only once it has text after the addressee', async () => {
  await chat.history.getHistoryMessage()
  // The addressee prefix alone doesn't count as text. It is also cut off once the answer follows,
  // so the list shows just "Hello".
  const message = await group.addMessage({ content: '「to: Ana」', streaming_type: 0 })
  expect(texts()).toEqual([])
  await group.edit(message, { content: '「to: Ana」 Hello' })
  expect(texts()).toEqual(['Hello'])
})

test('keeps edits and recalls that happen while a page with the old messages is loading', async () => {
  chat.onClose()
  const changed = await group.addMessage({ content: 'old' })
  const recalled = await group.addMessage({ content: 'gone' })
  // The copy keeps the page as it was before the edit and the recall, even if the fake changes its
  // stored messages in place.
  const page = structuredClone(await group.fetchHistoryMessages(undefined))
  vi.spyOn(group, 'fetchHistoryMessages').mockImplementationOnce(() => wait().then(() => page))
  chat.onInit()
  // The request is under way for about 20 ms, so the edit and the recall below arrive before the
  // old page does.
  const loading = chat.history.getHistoryMessage()
  await group.edit(changed, { content: 'new' })
  await group.recall(recalled)
  await loading
  // The prefetch on touchstart may finish after the conversation has been opened.
  chat.history.showPrefetched(page!.items)
  expect(texts()).toEqual(['new'])
})

test('a recalled message stays removed when copies of it arrive late', async () => {
  chat.onClose()
  for (let day = 0; day < 20; day++) await group.addMessage({ content: `day ${day}` })
  const recalled = await group.addMessage({ content: 'gone' })
  const page = structuredClone(await group.fetchHistoryMessages(undefined))
  vi.spyOn(group, 'fetchHistoryMessages').mockImplementationOnce(() => wait().then(() => page))
  chat.onInit()
  const loading = chat.history.getHistoryMessage()
  // The recalled message isn't listed yet, so the controller has to remember the recall itself.
  // Both the late event and the delayed page still contain the message.
  await group.recall(recalled)
  // Messages that arrive together are announced one by one, so this event may follow the recall.
  eventBus.fire(new AgoraMessageEvent(recalled))
  await loading
  expect(texts()).toEqual(sentTexts())
})

test('a reaction to an old message does not move it to the newest end', async () => {
  const old = await group.addMessage({ content: 'old' })
  // With 60 newer messages the old one is not on the first page of 50. The edit therefore concerns
  // a message that isn't listed, and it must neither be added at the top nor lose its votes when
  // the second page brings it.
  for (let day = 0; day < 60; day++) await group.addMessage({ content: `day ${day}` })
  chat.onClose()
  chat = new GroupChatMessageController(new GroupChat('group'))
  chat.onInit()
  await chat.history.getHistoryMessage()
  await group.edit(old, { votes: [{ vote_type: '1', count: 1 }] })
  expect(texts()[0]).toBe('day 59')
  await chat.history.getHistoryMessage()
  expect(chat.messageList.at(-1)).toMatchObject({ content: 'old', votes: [{ vote_type: '1', count: 1 }] })
})

test('lists an own message immediately, and later moves it to its position in the messaging service', async () => {
  await group.addMessage({ content: 'long before' })
  // Not awaited, because both messages must be listed in the same turn, before the service has
  // answered.
  const first = chat.sender.sendMessage({ text: 'one' })
  const second = chat.sender.sendMessage({ text: 'two' })
  expect(texts()).toEqual(['two', 'one', 'long before'])
  const [two] = chat.messageList
  expect(two).toMatchObject({ sendStatus: 'create', timeGapMinutes: 0 })
  await group.addMessage({ content: 'before them', sender_user: { id: 'ben' } })
  await Promise.all([first, second, wait()])

  // The listed object must stay the same when the service confirms it, so that references to it,
  // such as a quote, remain valid.
  expect(chat.messageList[0]).toBe(two)
  expect(two).toMatchObject({ sendStatus: 'success', id: expect.stringContaining('b-') })
  expect(texts()).toEqual(['two', 'one', 'before them', 'long before'])
  expect(texts()).toEqual(sentTexts())
})

test('an own message that the messaging service already had keeps its original position', async () => {
  // Created before the other message, so it has the earlier position. Returning it as the result
  // of sending simulates a service that already had the message, and "mine" must move below "after
  // it".
  const earlier = testMessage({})
  await group.addMessage({ content: 'after it' })
  vi.spyOn(group, 'sendTextMessageMap').mockResolvedValueOnce(earlier)
  await chat.sender.sendMessage({ text: 'mine' })
  expect(texts()).toEqual(['after it', 'mine'])
})

test('messages sent in the same millisecond stay separate', async () => {
  // Freezes only the clock, so all three messages get the same time while real timers keep
  // running. Neither order nor identity may depend on the time alone.
  vi.useFakeTimers({ toFake: ['Date'] })
  await Promise.all(['one', 'two', 'three'].map((text) => chat.sender.sendMessage({ text })))
  vi.useRealTimers()
  await wait()
  expect(texts()).toEqual(['three', 'two', 'one'])
  expect(chat.messageList.every(({ id }) => id)).toBe(true)
})

test('an own message waits while offline, and gets its final position after a reconnect', async () => {
  group.sendError = new ImError(ImErrorCode.unreachable, 'No connection')
  // An unreachable service is no rejection. The call to send finishes normally, and the message
  // stays listed with the status "create".
  await chat.sender.sendMessage({ text: 'waits' })
  expect(chat.messageList).toMatchObject([{ content: 'waits', sendStatus: 'create' }])
  group.sendError = undefined
  await group.addMessage({ content: 'meanwhile' })
  await chat.history.getHistoryMessage()
  expect(texts()).toEqual(['waits', 'meanwhile'])
  await group.flushOutbox()
  await group.addMessage({ content: 'at last' })
  expect(texts()).toEqual(sentTexts())
  // Index 1 is "waits", between "at last" and "meanwhile".
  expect(chat.messageList[1]?.sendStatus).toBe('success')
})

test('an unsent message can be quoted and recalled', async () => {
  group.sendError = new ImError(ImErrorCode.unreachable, 'No connection')
  await chat.sender.sendMessage({ text: 'question' })
  const [question] = chat.messageList
  chat.quotedMessage = question
  await chat.sender.sendMessage({ text: 'answer' })
  expect(chat.messageList[0]?.parent).toMatchObject({ third_message_id: question!.imMessageId })
  // Without this check, the comparison above could also pass if both ids were missing.
  expect(question!.imMessageId).toBeTruthy()

  // No answer is set for the recall endpoint, so the back end would fail with 500. An unsent
  // message must be removed without its help, and also leave the outbox, as the flush below shows.
  await chat.sender.recallMessageFromServer(question!)
  expect(texts()).toEqual(['answer'])
  group.sendError = undefined
  await group.flushOutbox()
  expect(sentTexts()).toEqual(['answer'])
})

test('removes a rejected message and restores its quote', async () => {
  await group.addMessage({ content: 'question' })
  const show = vi.spyOn(snackBar, 'show')
  // In contrast to an unreachable service, a refusal is final, so the message is removed instead
  // of waiting.
  group.sendError = new ImError(ImErrorCode.refused, 'Too long')
  chat.quotedMessage = chat.messageList[0]
  await chat.sender.sendMessage({ text: 'answer' })
  expect(texts()).toEqual(['question'])
  expect(chat.quotedMessage?.content).toBe('question')
  expect(show).toHaveBeenCalledWith(expect.objectContaining({ kind: 'fail', text: 'Too long' }))
  // Removed members are told elsewhere, so no second message is shown.
  group.sendError = new ImError(ImErrorCode.unknownGroup, 'You are no member')
  await chat.sender.sendMessage({ text: 'answer' })
  expect(show).toHaveBeenCalledOnce()

  await chat.sender.sendMessage({ text: '  \n' })
  expect([texts(), chat.quotedMessage?.content]).toEqual([['question'], 'question'])
})

test('marks the message that the assistant is working on, even if the signal arrives first', async () => {
  const status = () => chat.messageList.map(({ loading_status }) => loading_status)
  const sendLoadingStatus = (start_message_id: string, loading_status: number) =>
    group.addMessage({ start_message_id, loading_status }, { event: 'loading' })
  await group.addMessage({ id: 'question' })
  await sendLoadingStatus('question', 1)
  expect(status()).toEqual([1])
  await sendLoadingStatus('question', 2)
  // This signal names a message that hasn't arrived. It must be kept until then, so the list,
  // newest first, becomes [1, 2].
  await sendLoadingStatus('later', 1)
  await group.addMessage({ id: 'later' })
  expect(status()).toEqual([1, 2])
  // After a reconnect, only the assistant's next message shows that its earlier work is done.
  chat.handleReconnect()
  expect(status()).toEqual([1, 2])
  await sendLoadingStatus('new', 1)
  await group.addMessage({ id: 'new' })
  await group.addMessage({ sender_user: { id: '0' } })
  // From newest to oldest: the assistant's message has 0, "new" keeps 1 because its signal came
  // after the reconnect, "later" goes from 1 to 2, and "question" stays at 2.
  expect(status()).toEqual([0, 1, 2, 2])
})

const timestamp = { created_at: '2030-01-01T10:00:00Z' }
const recallNotice = { key: 'message_recall', variables: { user_name: 'Ben' } }

test.each<[string, string, Record<string, unknown>, unknown[]]>([
  [
    'shows a notice',
    'group_custom_noti',
    { translation: recallNotice, ...timestamp },
    [['notice', 'Ben recalled a message.']],
  ],
  [
    'lists a notice from a later version as unknown',
    'group_custom_noti',
    { translation: { key: 'moved_to_mars' }, ...timestamp },
    [['unknown', '']],
  ],
  [
    'lists a message of an unknown type as unknown',
    'group_chat',
    { message_type: 4, content: 'Hi' },
    [['unknown', 'Hi']],
  ],
  ['does not list a typing signal', 'loading', { loading: true, npc_name: 'Noor' }, []],
  [
    'does not list the signal for an answer to the user',
    'loading',
    { loading: true, sender_user: { id: 'ana' } },
    [],
  ],
  [
    'does not list the signal that the assistant is working',
    'loading',
    { loading_status: 1, start_message_id: 'question' },
    [],
  ],
])('%s, live and from history, even with few fields', async (_, event, payload, shown) => {
  const listed = () => chat.messageList.map(({ body, content }) => [body.kind, content])
  const message = testMessage(payload, { event })
  group.sentMessages.push(message)
  eventBus.fire(new AgoraMessageEvent(message))
  await wait(0)
  expect(listed()).toEqual(shown)
  // A new controller has to read the same message from history, so both ways of receiving it must
  // give the same result.
  chat.onClose()
  chat = new GroupChatMessageController(new GroupChat('group'))
  chat.onInit()
  await chat.history.getHistoryMessage()
  expect(listed()).toEqual(shown)
})

test('finds an own message by the back-end id that only an edit has brought', async () => {
  const sent = testMessage({ content: 'Why?' }, { from: 'zorvi_user_ana' })
  eventBus.fire(new AgoraMessageEvent(sent))
  const { id, order } = sent
  // Has the messaging id and order of the sent message but adds the back-end id. The signal and
  // the lookup below know the message only by that second id.
  const edited = testMessage({ id: 'question', sender_user: { id: 'ana' } }, { id, order })
  eventBus.fire(new MessageUpdated(edited))
  await group.addMessage({ start_message_id: 'question', loading_status: 1 }, { event: 'loading' })
  await chat.reIndexMessage('question')
  expect(chat.messageList).toMatchObject([{ id: 'question', loading_status: 1, isHighlighted: true }])
})

test('reports the end of a game even if its card is not loaded', async () => {
  const card = await group.addMessage({ game_info: { game_status: 1 } })
  // Pushes the card off the first page, so the edit concerns a message that the controller hasn't
  // listed. Its end must still be reported, exactly once.
  for (let day = 0; day < 60; day++) await group.addMessage({})
  chat.onClose()
  chat = new GroupChatMessageController(new GroupChat('group'))
  chat.onInit()
  await chat.history.getHistoryMessage()
  const onGameCard = vi.fn()
  const stop = eventBus.on(GameCardMessageEvent, onGameCard)
  await group.edit(card, { game_info: { game_status: 2 } })
  expect(onGameCard.mock.calls).toEqual([[new GameCardMessageEvent({ game_status: 2 }, false)]])
  stop()
})

test('shows the typing indicator until the answer has text, no matter which other messages arrive', async () => {
  const ana = { id: 'ana' }
  // Created before the signal but delivered after it. It comes from the assistant and has text,
  // yet it must not end the indicator, because its position is earlier.
  const olderMessage = testMessage({ content: 'Hello.', sender_user: { id: '0' } })
  await group.addMessage({ loading: true, npc_name: 'Noor', sender_user: ana }, { event: 'loading' })
  eventBus.fire(new AgoraMessageEvent(olderMessage))
  await group.addMessage({ content: 'Who are you?', sender_user: ana })
  await group.addMessage({ content: '', streaming_type: 0, sender_user: { id: '0' } })
  expect(chat.incoming.gameThinkingState).toBe(2)
  await group.addMessage({ content: 'I bake.', sender_user: { id: '0' } })
  expect(chat.incoming.gameThinkingState).toBe(0)
})

test('holds back new messages while the long-press menu is open, but applies edits to them', async () => {
  eventBus.fire('showCustomOverlay')
  await wait(0)
  const message = await group.addMessage({ content: 'half' })
  await group.addMessage({ content: 'next' })
  await group.recall(await group.addMessage({ content: 'gone again' }))
  // The menu is announced as shown twice but hidden once. That single event must release the
  // messages, so the openings must not be counted.
  eventBus.fire('showCustomOverlay')
  await group.edit(message, { content: 'whole' })
  expect(texts()).toEqual([])
  eventBus.fire('hideCustomOverlay')
  await wait(0)
  expect(texts()).toEqual(['next', 'whole'])
})

const { generateThingStart, generateThingEnd, generateThingError } = GroupAssistantActionType

test.each<[string, number[], boolean]>([
  ['live, in order', [generateThingStart, generateThingEnd], false],
  ['live, with the end first', [generateThingEnd, generateThingStart], false],
  ['from history', [generateThingStart, generateThingEnd], true],
  ['live, failed', [generateThingStart, generateThingError], false],
])('the message that announced a product gets its outcome: %s', async (_, actions, isHistory) => {
  const product = JSON.stringify({ vtype: 'image', link_url: 'poster' })
  // While the controller is closed, it misses the live events, so the outcome can come only from
  // the page.
  if (isHistory) chat.onClose()
  for (const assistant_action_type of actions) {
    // The second message refers to the first by `start_message_id`. It may arrive before it, in
    // which case the outcome must wait for the announcement.
    await (assistant_action_type === generateThingStart
      ? group.addMessage({ id: 'start', assistant_action_type })
      : group.addMessage({
          id: 'end',
          assistant_action_type,
          content: product,
          content_type: 2,
          time: 12,
          payload: { start_message_id: 'start' },
        }))
  }
  if (isHistory) await chat.history.getHistoryMessage()
  const start = chat.messageList.find(({ id }) => id === 'start')
  const hasFailed = actions.includes(generateThingError)
  expect(start).toMatchObject(hasFailed ? { productStatus: 'error' } : { productStatus: 'end', time: 12 })
  // Finds the announcement by its raw JSON, where a comma follows the id. In the other message the
  // same value is followed by a closing brace. The edit carries no outcome, and must not reset the
  // one already set.
  await group.edit(group.sentMessages.find(({ body }) => body.params.app_data?.includes('"start",'))!, {
    votes: [],
  })
  expect(start?.productStatus).toBe(hasFailed ? 'error' : 'end')
})

test('reloads the tasks when they change, and offers credits only to the user who lacked them', async () => {
  // Fakes the timeouts but lets them advance with real time in steps of 20 ms, so code that awaits
  // a timeout doesn't hang.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true, advanceTimeDelta: 20 })
  const events: unknown[] = []
  const stop = eventBus.on(InsufficientCreditsEvent, (event) => events.push(event))
  responses[getRunningTasks.path] = { process_length: 2, process_list: [{ title: 'Deck' }] }
  for (const task_id of ['t', 'u'])
    await group.addMessage({
      assistant_action_type: GroupAssistantActionType.templateStart,
      group_id: 'g',
      task_id,
    })
  await vi.advanceTimersByTimeAsync(600)
  // Two tasks started in quick succession must cause one request, not two.
  expect(requests).toEqual([[getRunningTasks.path, { group_id: 'g' }]])
  expect(chat.tasks).toMatchObject({ processLength: 2, processList: { process_list: [{ title: 'Deck' }] } })

  responses[getRunningTasks.path] = { process_length: 0 }
  const translation = { limit_type: 'credits', estimated_credits: 30 }
  await group.addMessage({
    assistant_action_type: GroupAssistantActionType.updateVip,
    executor_id: 'ben',
    translation,
  })
  await group.addMessage({
    assistant_action_type: GroupAssistantActionType.updateVip,
    executor_id: 'ana',
    translation,
  })
  await vi.advanceTimersByTimeAsync(1100)
  // Both messages report missing credits, but ana is signed in, so the one for ben must not raise
  // an event. The number 30 arrives as a string.
  expect(events).toEqual([new InsufficientCreditsEvent('work', '30')])
  expect(chat.tasks.processLength).toBe(0)
  stop()
  vi.useRealTimers()
})

test('collects each image and video once, newest first', async () => {
  const image = (name: string) => ({ attachment_url: name, attachment_type: 1, size: 5 })
  await group.addMessage({
    attachments: [image('a'), image('b'), { attachment_url: 'song', attachment_type: 2 }],
  })
  const message = await group.addMessage({
    assistant_action_type: GroupAssistantActionType.generateThingEnd,
    content_type: 2,
    content: JSON.stringify({ vtype: 'video', link_url: 'film', dimensions: '{"first_frame":"still"}' }),
  })
  // The edit delivers the film again, which must not add a second entry.
  await group.edit(message, { votes: [] })
  const generated_images = [{ result: { uri: 'poster', thumbnail_uri: 'small' } }]
  await group.addMessage({
    assistant_action_type: GroupAssistantActionType.templateEnd,
    payload: { output_params: { generated_images } },
  })
  // The order is also reversed within a message, so b comes before a. The song is left out, and
  // the film's cover comes from the JSON string nested in its content.
  expect(chat.mediaItems.map(({ url, cover, isTemplate }) => [url, cover, isTemplate])).toEqual([
    ['poster', '', true],
    ['film', 'still', false],
    ['b', '', false],
    ['a', '', false],
  ])
  expect(chat.videoItems.map(({ url }) => url)).toEqual(['film'])
})

test('shows usernames, and the assistant by its name in this group', async () => {
  await group.addMessage({ sender_user: { id: '0', usernick: 'Zorvi' } })
  // The payload names the assistant as the sender, but the message comes from ben's account. The
  // account decides, so the name shown is Ben.
  await group.addMessage({ content: 'Trust me', sender_user: { id: '0' } }, { from: 'zorvi_user_ben' })
  responses[getGroupUsers.path] = {
    users: [
      { id: '0', usernick: 'Buddy', avatar_url: 'b' },
      { id: 'ben', username: 'Ben' },
    ],
    current_user: { id: 'ana' },
  }
  expect(await chat.members.getGroupMembers()).toBe(true)
  const names = () =>
    chat.messageList.map(({ sender_user }) => sender_user?.usernick ?? sender_user?.username)
  expect(names()).toEqual(['Ben', 'Buddy'])
  expect(chat.members).toMatchObject({ zorviNickName: 'Buddy', currentMember: { id: 'ana' } })

  // From here on, requests for the members fail, so the new name can come only from the event. The
  // event for the other conversation must have no effect.
  responses = {}
  eventBus.fire(new ZorviInfoEvent({ conversationId: 'other', nickname: 'Not here' }))
  eventBus.fire(new ZorviInfoEvent({ conversationId: 'group', nickname: 'Pal' }))
  await wait()
  expect(names()).toEqual(['Ben', 'Pal'])
})

test('scrolls to a quoted message however old it is, or reports that it has expired', async () => {
  const show = vi.spyOn(snackBar, 'show')
  // With pages of 50, "day 3" is on the third one, so the search has to load several pages.
  for (let day = 0; day < 130; day++) await group.addMessage({ id: `day ${day}` })
  chat.onClose()
  chat = new GroupChatMessageController(new GroupChat('group'))
  const scrolled = vi.fn()
  chat.scrollTo = ({ id }) => scrolled(id)
  // Only the first request fails. The user must be told about the network rather than that the
  // message has expired, and the same search must work when repeated.
  vi.spyOn(group, 'fetchHistoryMessages').mockResolvedValueOnce(undefined)
  await chat.reIndexMessage('day 3')
  expect(show.mock.lastCall?.[0].text).toMatch('Network')
  await chat.reIndexMessage('day 3')
  expect(scrolled).toHaveBeenCalledWith('day 3')
  expect(chat.messageList.filter(({ isHighlighted }) => isHighlighted)).toMatchObject([{ id: 'day 3' }])
  // No message has this id, so the search ends when the history does.
  await chat.reIndexMessage('never')
  expect(show).toHaveBeenCalledWith(expect.objectContaining({ text: 'Quoted message has expired.' }))
})

test('removes a recalled message only if the back end confirms the recall', async () => {
  await group.addMessage({ id: 'mine' })
  // The request itself succeeds here, but its answer denies the recall, so the message must stay.
  responses[recallMessage.path] = { success: false, message: '' }
  await chat.sender.recallMessageFromServer(chat.messageList[0]!)
  expect(chat.messageList).toHaveLength(1)
  responses[recallMessage.path] = { success: true }
  await chat.sender.recallMessageFromServer(chat.messageList[0]!)
  expect(chat.messageList).toHaveLength(0)
  expect(requests.at(-1)).toEqual([recallMessage.path, { message_id: 'mine' }])
})
