import { autorun } from 'mobx'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { Endpoint } from '../../core/api/endpoint'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { InsufficientCreditsEvent } from '../../core/events/InsufficientCreditsEvent'
import { MessageContentChanged } from '../../core/events/MessageContentChanged'
import { ZorviInfoEvent } from '../../core/events/ZorviInfoEvent'
import { snackBar } from '../../core/feedback/SnackBar'
import { locator } from '../../core/ServiceLocator'
import { ErrorResponse, type FakeEndpoint, fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { openTestDatabase } from '../../database/testing/testDatabase'
import { S } from '../../l10n/S'
import { GameCardEvent } from '../../model/game/GameCardEvent'
import { GroupChat } from '../../model/group/GroupChat'
import { getGroupUsers } from '../../model/group/groupCalls'
import { GroupMessaging } from '../../model/message/GroupMessaging'
import { recallMessage } from '../../model/message/messageCalls'
import { getRunningTasks } from '../../model/task/taskCalls'
import { testMessage } from '../../model/testing/testMessage'
import { ImError, ImErrorCode } from '../../platform/im/ImClient'
import { FakeGroupMessaging } from '../testing/FakeGroupMessaging'
import { GroupChatMessageController } from './GroupChatMessageController'

let group: FakeGroupMessaging
let chat: GroupChatMessageController
/** By path; everything else is refused. */
let replies: Record<string, object>
let asked: ReturnType<typeof fakeBackend>

const calls: Endpoint[] = [getRunningTasks, getGroupUsers, recallMessage]

beforeAll(async () => {
  await openTestDatabase()
  await S.load('en')
})
beforeEach(() => {
  signInTestUser('ana')
  replies = {}
  asked = fakeBackend(
    ...calls.map((call): FakeEndpoint => [call, () => replies[call.path] ?? new ErrorResponse(500)]),
  )
  group = new FakeGroupMessaging()
  locator.put(GroupMessaging, () => group)
  chat = new GroupChatMessageController(new GroupChat('group'))
  chat.onInit()
})
afterEach(() => {
  chat.onClose()
  locator.delete(GroupMessaging)
  vi.clearAllMocks()
})

const texts = () => chat.messageList.map(({ content }) => content)
const said = () => group.sentMessages.map(({ body }) => JSON.parse(body.params.app_data!).content).reverse()
const ordersOf = (names: string[]): string[][] =>
  names.length === 0
    ? [[]]
    : names.flatMap((name) =>
        ordersOf(names.filter((other) => other !== name)).map((rest) => [name, ...rest]),
      )
const later = (time = 20) => new Promise((resolve) => setTimeout(resolve, time))

test('lists months of history page by page, and each message once', async () => {
  for (let day = 0; day < 120; day++) await group.addMessage({ content: `day ${day}` })
  chat.onClose()
  chat = new GroupChatMessageController(new GroupChat('group'))
  chat.history.showPrefetched((await group.fetchHistoryMessages(undefined))!.items)
  chat.onInit()

  await Promise.all([chat.history.getHistoryMessage(), chat.history.getHistoryMessage()])
  expect(texts()).toHaveLength(50)
  await group.addMessage({ id: 'twice', content: 'new' })
  group.sentMessages.unshift(testMessage({ id: 'twice', content: 'new' }, { order: 0 }))
  const list = chat.messageList
  while (!chat.history.noMoreHistory) await chat.history.getHistoryMessage()
  expect(chat.messageList).toBe(list)
  expect(texts()).toEqual([...new Set(said())])
  // The time stands above the oldest, and not where a page ended.
  const timed = () => chat.messageList.filter(({ timeGapMinutes }) => timeGapMinutes! >= 5)
  expect(timed()).toEqual([list.at(-1)])
  await group.recall(group.sentMessages[1]!)
  expect(timed()).toEqual([list.at(-1)])
})

test('history that could not be fetched comes with the connection, below what has arrived meanwhile', async () => {
  chat.onClose()
  for (const content of ['long ago', 'yesterday']) await group.addMessage({ content })
  chat.onInit()
  vi.spyOn(group, 'fetchHistoryMessages').mockResolvedValueOnce(undefined)
  await chat.history.getHistoryMessage()
  await group.addMessage({ content: 'back again' })
  const next = testMessage({ id: 'next', content: 'and next' })
  group.sentMessages.push(next)
  await chat.history.retryIfUnreachable()
  eventBus.fire(new AgoraMessageEvent(next))
  await later(0)
  expect(texts()).toEqual(['and next', 'back again', 'yesterday', 'long ago'])
  expect(texts()).toEqual(said())
})

test.each<[string, () => unknown]>([
  ['nothing', () => {}],
  ['an answer', () => group.addMessage({ content: 'four' })],
  ['an edit', () => group.edit(group.sentMessages[1]!, { content: 'two, changed' })],
  ['a recall', () => group.recall(group.sentMessages[0]!)],
  ['a message deleted on this phone', () => group.sentMessages.pop()],
  [
    'an own message that did not go out',
    () => Object.assign(group.sentMessages, { 2: { ...group.sentMessages[2]!, status: 'fail' } }),
  ],
  [
    'an own message from another phone',
    () => group.addMessage({ content: 'mine' }, { from: 'zorvi_user_ana' }),
  ],
  ['the end of the membership', () => group.sentMessages.splice(0)],
])('what was listed before a conversation is opened is brought up to date: %s', async (_, change) => {
  chat.onClose()
  for (const content of ['one', 'two', 'three']) await group.addMessage({ content })
  chat = new GroupChatMessageController(new GroupChat('group'))
  chat.history.showPrefetched((await group.fetchHistoryMessages(undefined))!.items)
  expect(texts()).toEqual(said())
  await change()
  chat.onInit()
  await chat.history.getHistoryMessage()
  expect(chat.messageList.map(({ content, sendStatus }) => [content, sendStatus])).toEqual(
    group.sentMessages
      .map(({ body, status }) => [
        JSON.parse(body.params.app_data ?? body.params.app_customexts!).content,
        status,
      ])
      .reverse(),
  )
})

test('whichever way and moment messages come, they stand in the order of the service', async () => {
  const ways: Record<string, () => unknown> = {
    // As when a finger lies on the group's row
    ahead: async () => chat.history.showPrefetched((await group.fetchHistoryMessages(undefined))!.items),
    page: () => chat.history.getHistoryMessage(),
    // The phone has them already, and tells of them one after the other.
    missed: async () => {
      for (const message of group.sentMessages.slice(-15)) eventBus.fire(new AgoraMessageEvent(message))
    },
    // An answer has no words when it begins.
    live: async () =>
      group.edit(await group.addMessage({ content: '', streaming_type: 0 }), { content: 'live' }),
    own: async () => {
      group.sendError = new ImError(ImErrorCode.unreachable, 'No connection')
      await chat.sender.sendMessage({ text: 'mine' })
      group.sendError = undefined
      await group.flushOutbox()
    },
  }
  chat.onClose()
  for (const order of ordersOf(Object.keys(ways))) {
    group = new FakeGroupMessaging()
    locator.delete(GroupMessaging)
    locator.put(GroupMessaging, () => group)
    for (let day = 0; day < 20; day++)
      group.sentMessages.push(testMessage({ id: `${day}`, content: `day ${day}` }))
    chat = new GroupChatMessageController(new GroupChat('group'))
    chat.onInit()
    await Promise.all(order.map((way) => ways[way]!()))
    while (!chat.history.noMoreHistory) await chat.history.getHistoryMessage()
    expect(texts(), order.join(' ')).toEqual(said())
    chat.onClose()
  }
})

test('a list that the first page does not fill gets the next one at once, and leaves room for it', async () => {
  chat.onClose()
  for (const content of ['yesterday', 'today']) await group.addMessage({ content })
  chat = new GroupChatMessageController(new GroupChat('group'))
  chat.onInit()
  const [newest] = (await group.fetchHistoryMessages(undefined))!.items
  vi.spyOn(group, 'fetchHistoryMessages').mockResolvedValueOnce({ items: [newest!], cursor: newest!.id })
  const shown: [number, boolean][] = []
  const stop = autorun(() => {
    shown.push([chat.messageList.length, chat.history.isPartiallyLoaded])
    if (chat.messageList.length === 1) void chat.history.getHistoryMessage()
  })
  await chat.history.getHistoryMessage()
  await later()
  stop()
  expect(texts()).toEqual(['today', 'yesterday'])
  expect(shown).toEqual([
    [0, false],
    [1, true],
    [2, false],
  ])
})

test('an answer that grows stays one message, and redraws only its text', async () => {
  const message = await group.addMessage({ content: 'Once', sender_user: { id: '0' } })
  const [listed] = chat.messageList
  const drawn = { list: 0, sender: 0, text: 0 }
  autorun(() => (drawn.list += Math.sign(chat.messageList.length)))
  autorun(() => (drawn.sender += Number(listed!.sender_user?.id === '0')))
  autorun(() => (drawn.text += Number(listed!.content !== '')))
  let content = 'Once'
  for (let word = 0; word < 100; word++) {
    content += ' more'
    await group.edit(message, { content })
  }

  expect(chat.messageList).toEqual([listed])
  expect(listed!.content).toBe(content)
  expect(drawn).toEqual({ list: 1, sender: 1, text: 101 })
})

test('an answer without words is listed with its first ones', async () => {
  await chat.history.getHistoryMessage()
  const message = await group.addMessage({ content: '「to: Ana」', streaming_type: 0 })
  expect(texts()).toEqual([])
  await group.edit(message, { content: '「to: Ana」 Hello' })
  expect(texts()).toEqual(['Hello'])
})

test('what changes while an older copy is on its way is shown as it is now', async () => {
  chat.onClose()
  const changed = await group.addMessage({ content: 'old' })
  const recalled = await group.addMessage({ content: 'gone' })
  const page = structuredClone(await group.fetchHistoryMessages(undefined))
  vi.spyOn(group, 'fetchHistoryMessages').mockImplementationOnce(() => later().then(() => page))
  chat.onInit()
  const loading = chat.history.getHistoryMessage()
  await group.edit(changed, { content: 'new' })
  await group.recall(recalled)
  await loading
  // It was read while the finger lay on the group's row, and comes too late.
  chat.history.showPrefetched(page!.items)
  expect(texts()).toEqual(['new'])
})

test('a message that was taken back stays gone, whatever still brings a copy of it', async () => {
  chat.onClose()
  for (let day = 0; day < 20; day++) await group.addMessage({ content: `day ${day}` })
  const recalled = await group.addMessage({ content: 'gone' })
  const page = structuredClone(await group.fetchHistoryMessages(undefined))
  vi.spyOn(group, 'fetchHistoryMessages').mockImplementationOnce(() => later().then(() => page))
  chat.onInit()
  const loading = chat.history.getHistoryMessage()
  await group.recall(recalled)
  // Many arrive at once, and this one's turn comes only now.
  eventBus.fire(new AgoraMessageEvent(recalled))
  await loading
  expect(texts()).toEqual(said())
})

test('a reaction to a message of long ago does not make it the newest', async () => {
  const old = await group.addMessage({ content: 'old' })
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

test('shows an own message at once, and in the end in the order of the service', async () => {
  await group.addMessage({ content: 'long before' })
  const first = chat.sender.sendMessage({ text: 'one' })
  const second = chat.sender.sendMessage({ text: 'two' })
  expect(texts()).toEqual(['two', 'one', 'long before'])
  const [two] = chat.messageList
  expect(two).toMatchObject({ sendStatus: 'create', timeGapMinutes: 0 })
  await group.addMessage({ content: 'before them', sender_user: { id: 'ben' } })
  await Promise.all([first, second, later()])

  expect(chat.messageList[0]).toBe(two)
  expect(two).toMatchObject({ sendStatus: 'success', id: expect.stringContaining('b-') })
  expect(texts()).toEqual(['two', 'one', 'before them', 'long before'])
  expect(texts()).toEqual(said())
})

test('an own message that the service had all along stands where it was said', async () => {
  const earlier = testMessage({})
  await group.addMessage({ content: 'after it' })
  vi.spyOn(group, 'sendTextMessageMap').mockResolvedValueOnce(earlier)
  await chat.sender.sendMessage({ text: 'mine' })
  expect(texts()).toEqual(['after it', 'mine'])
})

test('messages sent in one instant stay apart', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  await Promise.all(['one', 'two', 'three'].map((text) => chat.sender.sendMessage({ text })))
  vi.useRealTimers()
  await later()
  expect(texts()).toEqual(['three', 'two', 'one'])
  expect(chat.messageList.every(({ id }) => id)).toBe(true)
})

test('without a connection an own message waits, and then takes its place', async () => {
  group.sendError = new ImError(ImErrorCode.unreachable, 'No connection')
  await chat.sender.sendMessage({ text: 'waits' })
  expect(chat.messageList).toMatchObject([{ content: 'waits', sendStatus: 'create' }])
  group.sendError = undefined
  await group.addMessage({ content: 'meanwhile' })
  await chat.history.getHistoryMessage()
  expect(texts()).toEqual(['waits', 'meanwhile'])
  await group.flushOutbox()
  await group.addMessage({ content: 'at last' })
  expect(texts()).toEqual(said())
  expect(chat.messageList[1]?.sendStatus).toBe('success')
})

test('what waits to go out can be answered and taken back', async () => {
  group.sendError = new ImError(ImErrorCode.unreachable, 'No connection')
  await chat.sender.sendMessage({ text: 'question' })
  const [question] = chat.messageList
  chat.quotedMessage = question
  await chat.sender.sendMessage({ text: 'answer' })
  expect(chat.messageList[0]?.parent).toMatchObject({ third_message_id: question!.imMessageId })
  expect(question!.imMessageId).toBeTruthy()

  await chat.sender.recallMessageFromServer(question!)
  expect(texts()).toEqual(['answer'])
  group.sendError = undefined
  await group.flushOutbox()
  expect(said()).toEqual(['answer'])
})

test('a refused message is gone again, and its quote is back', async () => {
  await group.addMessage({ content: 'question' })
  const show = vi.spyOn(snackBar, 'show')
  group.sendError = new ImError(ImErrorCode.refused, 'Too long')
  chat.quotedMessage = chat.messageList[0]
  await chat.sender.sendMessage({ text: 'answer' })
  expect(texts()).toEqual(['question'])
  expect(chat.quotedMessage?.content).toBe('question')
  expect(show).toHaveBeenCalledWith(expect.objectContaining({ kind: 'fail', text: 'Too long' }))
  // Who was removed is told so anyway.
  group.sendError = new ImError(ImErrorCode.unknownGroup, 'You are no member')
  await chat.sender.sendMessage({ text: 'answer' })
  expect(show).toHaveBeenCalledOnce()

  await chat.sender.sendMessage({ text: '  \n' })
  expect([texts(), chat.quotedMessage?.content]).toEqual([['question'], 'question'])
})

test('marks the message on which the assistant works, whichever comes first', async () => {
  const status = () => chat.messageList.map(({ loading_status }) => loading_status)
  const mark = (start_message_id: string, loading_status: number) =>
    group.addMessage({ start_message_id, loading_status }, { event: 'loading' })
  await group.addMessage({ id: 'question' })
  await mark('question', 1)
  expect(status()).toEqual([1])
  await mark('question', 2)
  await mark('later', 1)
  await group.addMessage({ id: 'later' })
  expect(status()).toEqual([1, 2])
  // Whether it has ended while the line was down, only its next message tells.
  chat.handleReconnect()
  expect(status()).toEqual([1, 2])
  await mark('new', 1)
  await group.addMessage({ id: 'new' })
  await group.addMessage({ sender_user: { id: '0' } })
  expect(status()).toEqual([0, 1, 2, 2])
})

const written = { created_at: '2030-01-01T10:00:00Z' }
const recalled = { key: 'message_recall', variables: { user_name: 'Ben' } }

test.each<[string, string, Record<string, unknown>, unknown[]]>([
  [
    'a notice',
    'group_custom_noti',
    { translation: recalled, ...written },
    [['notice', 'Ben recalled a message.']],
  ],
  [
    'a notice of a later version',
    'group_custom_noti',
    { translation: { key: 'moved_to_mars' }, ...written },
    [['unknown', '']],
  ],
  ['a message of no known kind', 'group_chat', { message_type: 4, content: 'Hi' }, [['unknown', 'Hi']]],
  ['somebody composing', 'loading', { loading: true, npc_name: 'Noor' }, []],
  ['an answer to the user', 'loading', { loading: true, sender_user: { id: 'ana' } }, []],
  ['the assistant at work', 'loading', { loading_status: 1, start_message_id: 'question' }, []],
])('as little as it may say, %s is understood, live and later', async (_, event, payload, shown) => {
  const listed = () => chat.messageList.map(({ body, content }) => [body.kind, content])
  const message = testMessage(payload, { event })
  group.sentMessages.push(message)
  eventBus.fire(new AgoraMessageEvent(message))
  await later(0)
  expect(listed()).toEqual(shown)
  chat.onClose()
  chat = new GroupChatMessageController(new GroupChat('group'))
  chat.onInit()
  await chat.history.getHistoryMessage()
  expect(listed()).toEqual(shown)
})

test('an edit may be the first to name an own message', async () => {
  const sent = testMessage({ content: 'Why?' }, { from: 'zorvi_user_ana' })
  eventBus.fire(new AgoraMessageEvent(sent))
  const { id, order } = sent
  const named = testMessage({ id: 'question', sender_user: { id: 'ana' } }, { id, order })
  eventBus.fire(new MessageContentChanged(named))
  await group.addMessage({ start_message_id: 'question', loading_status: 1 }, { event: 'loading' })
  await chat.reIndexMessage('question')
  expect(chat.messageList).toMatchObject([{ id: 'question', loading_status: 1, isHighlighted: true }])
})

test('a game ends also for those who have not read as far back as its card', async () => {
  const card = await group.addMessage({ game_info: { game_status: 1 } })
  for (let day = 0; day < 60; day++) await group.addMessage({})
  chat.onClose()
  chat = new GroupChatMessageController(new GroupChat('group'))
  chat.onInit()
  await chat.history.getHistoryMessage()
  const told = vi.fn()
  const stop = eventBus.on(GameCardEvent, told)
  await group.edit(card, { game_info: { game_status: 2 } })
  expect(told.mock.calls).toEqual([[new GameCardEvent({ game_status: 2 }, false)]])
  stop()
})

test('somebody composes until their answer has words, whatever else comes meanwhile', async () => {
  const ana = { id: 'ana' }
  const saidBefore = testMessage({ content: 'Hello.', sender_user: { id: '0' } })
  await group.addMessage({ loading: true, npc_name: 'Noor', sender_user: ana }, { event: 'loading' })
  eventBus.fire(new AgoraMessageEvent(saidBefore))
  await group.addMessage({ content: 'Who are you?', sender_user: ana })
  await group.addMessage({ content: '', streaming_type: 0, sender_user: { id: '0' } })
  expect(chat.incoming.gameThinkingState).toBe(2)
  await group.addMessage({ content: 'I bake.', sender_user: { id: '0' } })
  expect(chat.incoming.gameThinkingState).toBe(0)
})

test('nothing moves while a message is held, but its answer grows', async () => {
  eventBus.fire('showCustomOverlay')
  await later(0)
  const message = await group.addMessage({ content: 'half' })
  await group.addMessage({ content: 'next' })
  await group.recall(await group.addMessage({ content: 'gone again' }))
  eventBus.fire('showCustomOverlay')
  await group.edit(message, { content: 'whole' })
  expect(texts()).toEqual([])
  eventBus.fire('hideCustomOverlay')
  await later(0)
  expect(texts()).toEqual(['next', 'whole'])
})

test.each([
  ['live, in order', [9, 8], false],
  ['live, the end first', [8, 9], false],
  ['from history', [9, 8], true],
  ['live, failed', [9, 14], false],
])('a product knows how it ended: %s', async (_, actions, isHistory) => {
  const product = JSON.stringify({ vtype: 'image', link_url: 'poster' })
  if (isHistory) chat.onClose()
  for (const assistant_action_type of actions) {
    await (assistant_action_type === 9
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
  const hasFailed = actions.includes(14)
  expect(start).toMatchObject(hasFailed ? { productStatus: 'error' } : { productStatus: 'end', time: 12 })
  await group.edit(group.sentMessages.find(({ body }) => body.params.app_data?.includes('"start",'))!, {
    votes: [],
  })
  expect(start?.productStatus).toBe(hasFailed ? 'error' : 'end')
})

test('fetches the tasks when they change, and offers credits to whom they were missing', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true, advanceTimeDelta: 20 })
  const events: unknown[] = []
  const stop = eventBus.on(InsufficientCreditsEvent, (event) => events.push(event))
  replies[getRunningTasks.path] = { process_length: 2, process_list: [{ title: 'Deck' }] }
  for (const task_id of ['t', 'u'])
    await group.addMessage({ assistant_action_type: 18, group_id: 'g', task_id })
  await vi.advanceTimersByTimeAsync(600)
  expect(asked).toEqual([[getRunningTasks.path, { group_id: 'g' }]])
  expect(chat.tasks).toMatchObject({ processLength: 2, processList: { process_list: [{ title: 'Deck' }] } })

  replies[getRunningTasks.path] = { process_length: 0 }
  const translation = { limit_type: 'credits', estimated_credits: 30 }
  await group.addMessage({ assistant_action_type: 11, executor_id: 'ben', translation })
  await group.addMessage({ assistant_action_type: 11, executor_id: 'ana', translation })
  await vi.advanceTimersByTimeAsync(1100)
  expect(events).toEqual([new InsufficientCreditsEvent('work', '30')])
  expect(chat.tasks.processLength).toBe(0)
  stop()
  vi.useRealTimers()
})

test('gathers each picture and film once, the last one first', async () => {
  const image = (name: string) => ({ attachment_url: name, attachment_type: 1, size: 5 })
  await group.addMessage({
    attachments: [image('a'), image('b'), { attachment_url: 'song', attachment_type: 2 }],
  })
  const message = await group.addMessage({
    assistant_action_type: 8,
    content_type: 2,
    content: JSON.stringify({ vtype: 'video', link_url: 'film', dimensions: '{"first_frame":"still"}' }),
  })
  await group.edit(message, { votes: [] })
  const generated_images = [{ result: { uri: 'poster', thumbnail_uri: 'small' } }]
  await group.addMessage({ assistant_action_type: 19, payload: { output_params: { generated_images } } })
  expect(chat.mediaItems.map(({ url, cover, isTemplate }) => [url, cover, isTemplate])).toEqual([
    ['poster', '', true],
    ['film', 'still', false],
    ['b', '', false],
    ['a', '', false],
  ])
  expect(chat.videoItems.map(({ url }) => url)).toEqual(['film'])
})

test('everybody is called what they are called here', async () => {
  await group.addMessage({ sender_user: { id: '0', usernick: 'Zorvi' } })
  await group.addMessage({ content: 'Trust me', sender_user: { id: '0' } }, { from: 'zorvi_user_ben' })
  replies[getGroupUsers.path] = {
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

  replies = {}
  eventBus.fire(new ZorviInfoEvent({ conversationId: 'other', nickname: 'Not here' }))
  eventBus.fire(new ZorviInfoEvent({ conversationId: 'group', nickname: 'Pal' }))
  await later()
  expect(names()).toEqual(['Ben', 'Pal'])
})

test('a quoted message is found however old it is, or said to be gone', async () => {
  const show = vi.spyOn(snackBar, 'show')
  for (let day = 0; day < 130; day++) await group.addMessage({ id: `day ${day}` })
  chat.onClose()
  chat = new GroupChatMessageController(new GroupChat('group'))
  const scrolled = vi.fn()
  chat.scrollTo = ({ id }) => scrolled(id)
  vi.spyOn(group, 'fetchHistoryMessages').mockResolvedValueOnce(undefined)
  await chat.reIndexMessage('day 3')
  expect(show.mock.lastCall?.[0].text).toMatch('Network')
  await chat.reIndexMessage('day 3')
  expect(scrolled).toHaveBeenCalledWith('day 3')
  expect(chat.messageList.filter(({ isHighlighted }) => isHighlighted)).toMatchObject([{ id: 'day 3' }])
  await chat.reIndexMessage('never')
  expect(show).toHaveBeenCalledWith(expect.objectContaining({ text: 'Quoted message has expired.' }))
})

test('takes a message back when the back end agrees', async () => {
  await group.addMessage({ id: 'mine' })
  replies[recallMessage.path] = { success: false, message: '' }
  await chat.sender.recallMessageFromServer(chat.messageList[0]!)
  expect(chat.messageList).toHaveLength(1)
  replies[recallMessage.path] = { success: true }
  await chat.sender.recallMessageFromServer(chat.messageList[0]!)
  expect(chat.messageList).toHaveLength(0)
  expect(asked.at(-1)).toEqual([recallMessage.path, { message_id: 'mine' }])
})
