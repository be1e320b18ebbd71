// @vitest-environment jsdom
import { runInAction } from 'mobx'
import { beforeEach, expect, test, vi } from 'vitest'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { snackBar } from '../../core/feedback/SnackBar'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { openTestAgora, testConversation, testUserId } from '../../im/testing/openTestAgora'
import { type GameModel, getGameInfo, getReplySuggestions } from '../../model/game/gameEndpoints'
import { getGroupInfo } from '../../model/group/groupEndpoints'
import { testMessage } from '../../model/testing/testMessage'
import { GameLauncher } from '../../routes/GameLauncher'
import { gameRoomPage, teenModeDialog } from '../../routes/pages'
import { TeenModeLogic } from '../../user/TeenModeLogic'
import { VoicePlayerManagerMulti } from '../../voice/VoicePlayerManagerMulti'
import { gameAudioMixer } from '../GameAudioMixer'
import { gameSettingsSheet } from '../pages'
import { GameRoom } from './GameRoom'

/**
 * Finishes the latest pending creation of a game, so a test decides when that happens. It is set
 * when the room asks for a game, so call it only after that. Undefined stands for a creation that
 * failed.
 */
let resolveGame: (game: (GameModel & { isResumed?: boolean }) | undefined) => void

beforeEach(() => {
  // Forgets the calls of earlier tests, as several tests count calls exactly.
  vi.clearAllMocks()
  signInTestUser('ana')
  fakeBackend()
  for (const name of [
    'activateScene',
    'deactivateScene',
    'playMusic',
    'playBackgroundVideo',
    'setInterruptions',
    'setGeneratedVideo',
  ] as const) {
    // The mixer's effects are switched off, so no music or video plays, but the calls can still be
    // checked.
    vi.spyOn(gameAudioMixer, name).mockReturnValue(undefined as never)
  }
  vi.spyOn(gameAudioMixer, 'isActiveScene').mockReturnValue(true)
  vi.spyOn(GameLauncher, 'createOrResumeGame').mockImplementation(
    () =>
      new Promise((resolve) => {
        // The promise stays pending until the test calls `resolveGame`. A second request replaces
        // the function, and the first could then no longer be resolved.
        resolveGame = resolve
      }),
  )
})

/**
 * An empty `groupId` makes the room create a game. Tests that open an existing one override it
 * with "7".
 */
const roomProps = { groupId: '', game: { gameId: 'grey-point', gameName: 'Grey Point' } }
/**
 * The created group has the id "7", the same as the test conversations, so the room finds its
 * conversation after the creation.
 */
const createdGame = {
  third_chat_group_id: '7',
  cooperation_game_group_id: 'g7',
  game_group_share_code: 'c',
  payment_type: 'play_now',
}

test('does not open the conversation if the user has left while the game was being created', async () => {
  const room = new GameRoom(roomProps)
  room.open()
  expect(room.creationStatus).toBe('running')
  room.close()
  resolveGame(createdGame)
  // Gives the code that waits for the creation a chance to run. Without this the check below would
  // pass even if that code opened the conversation.
  await Promise.resolve()
  // The status stays "running" because a closed room ignores the result altogether.
  expect([room.conversation, room.creationStatus]).toEqual([undefined, 'running'])
  expect(gameAudioMixer.deactivateScene).toHaveBeenCalledOnce()
})

test('the introduction message gets the voice that was played while the game was being created', async () => {
  const { client } = await openTestAgora([testConversation('7')])
  // The message arrives with a recording of its own, different from the one in the game's info, so
  // the test can tell which of the two is kept.
  const introduction = {
    notification_type: 'game_introduction',
    voice: { uri: 'data:audio/wav,another-recording' },
  }
  client.receiveMessage(testMessage(introduction, { conversationId: '7' }))
  const uri = 'data:audio/wav,introduction'
  fakeBackend([getGameInfo, () => ({ success: true, data: { game_info: { game_intro_tts: { uri } } } })])
  const room = new GameRoom(roomProps)
  room.open()
  // The voice must be playing before the creation finishes, as this test is about a player who
  // already hears the introduction.
  await vi.waitFor(() => expect(VoicePlayerManagerMulti.instance.currentUrl).toBe(uri))
  resolveGame(createdGame)
  // The message now has the address from the game's info instead of "another-recording", so the
  // player doesn't get a second version of the same text.
  await vi.waitFor(() => expect(room.conversation?.controller.messageList[0]?.voice?.uri).toBe(uri))
  room.close()
})

test('can retry if creating the game has failed', async () => {
  const room = new GameRoom(roomProps)
  room.open()
  resolveGame(undefined)
  // No game and no call of `onNoResponse` gives "failed". The next test calls it first and gets
  // "lost".
  await vi.waitFor(() => expect(room.creationStatus).toBe('failed'))
  // Not awaited, because the new attempt stays pending. The status has to change at once.
  void room.createGame()
  expect(room.creationStatus).toBe('running')
  room.close()
})

test('shows an error only once if creating the game repeatedly gets no response', async () => {
  const show = vi.spyOn(snackBar, 'show').mockReturnValue()
  const room = new GameRoom(roomProps)
  room.open()
  // The first round ends the attempt that `open` has started, and the second ends an automatic
  // retry. Both get no response, but the retry has to stay silent.
  for (const isAutoRetry of [false, true]) {
    if (isAutoRetry) void room.createGame({ isAutoRetry })
    // Calls the callback that the room passed with its latest request, as the launcher is replaced
    // here and wouldn't do so itself.
    vi.mocked(GameLauncher.createOrResumeGame).mock.lastCall![0].onNoResponse!()
    resolveGame(undefined)
    await vi.waitFor(() => expect(room.creationStatus).toBe('lost'))
  }
  // Counted after both rounds: one message for the first attempt and none for the retry.
  expect(show).toHaveBeenCalledOnce()
  room.close()
})

test('neither creates nor restarts a game without an id', async () => {
  const open = vi.spyOn(GameLauncher, 'open').mockResolvedValue()
  // With neither a group nor a game there is no id to create or restart anything with.
  const room = new GameRoom({ groupId: '', game: undefined }, navigator.top)
  room.open()
  await room.restart()
  expect(GameLauncher.createOrResumeGame).not.toHaveBeenCalled()
  expect(open).not.toHaveBeenCalled()
  room.close()
})

test.each([
  { extension: {}, lock: undefined },
  { extension: { is_game_exp_group: true }, lock: undefined },
  { extension: { is_game_exp_group: true, is_game_exp_group_unlocked: false }, lock: 'experience' },
  {
    extension: { is_game_exp_group: true, is_game_exp_group_unlocked: false, is_new_version: false },
    lock: 'oldVersion',
  },
])(
  'a group with $extension has the lock $lock, and a friend who joins unlocks "experience"',
  async ({ extension, lock }) => {
    // The group already exists when the room opens, so the lock follows from its extension. Only
    // an explicit `is_game_exp_group_unlocked: false` locks the trial group: the second case lacks
    // the field and stays open. If the version is old as well, "oldVersion" takes precedence.
    const { agora } = await openTestAgora([testConversation('7', extension)])
    runInAction(() => {
      agora.isLoggedIn = true
    })
    const room = new GameRoom({ ...roomProps, groupId: '7' })
    room.open()
    await vi.waitFor(() => expect(room.lockReason).toBe(lock))

    const unlocked = { game_event_dict: { event_key: 'game_unlocked' } }
    // Reaches the room through the event bus, not through the message list.
    eventBus.fire(new AgoraMessageEvent(testMessage(unlocked, { conversationId: '7' })))
    // Only the "experience" lock goes away. A friend can't make an old game playable, and the
    // cases without a lock stay as they were.
    await vi.waitFor(() => expect(room.lockReason).toBe(lock === 'oldVersion' ? lock : undefined))
    room.close()
  },
)

test.each([
  { isResumed: false, lock: undefined },
  { isResumed: true, lock: 'experience' },
])('a game that waits for a friend has the lock $lock (resumed: $isResumed)', async ({ isResumed, lock }) => {
  const { agora } = await openTestAgora()
  // The same group data is used in both cases, so the difference can come only from `isResumed`. A
  // game that was just made can be played at once, while one that is resumed must wait for the
  // friend.
  agora.updateConversations([
    testConversation('7', { is_game_exp_group: true, is_game_exp_group_unlocked: false }),
  ])
  const room = new GameRoom(roomProps)
  room.open()
  resolveGame({ ...createdGame, isResumed })
  // Wait for the conversation first. Before that the lock would be undefined in both cases, and
  // the first would pass without testing anything.
  await vi.waitFor(() => expect(room.conversation).toBeDefined())
  expect(room.lockReason).toBe(lock)
  room.close()
})

test('if the host leaves before the start, the new host can play', async () => {
  const { agora } = await openTestAgora()
  // The group belongs to "ben", so the signed-in user starts out as a player who has to wait.
  agora.updateConversations([testConversation('7', { game_status: 0, owner_user: { user_id: 'ben' } })])
  const room = new GameRoom({ ...roomProps, groupId: '7' })
  room.open()
  expect([room.gameIdentity, room.gameState]).toEqual(['player', 'notStarted'])
  runInAction(() => {
    // Only the group's data changes. The room isn't opened again and no message arrives.
    agora.getGroup('7').extension = { owner_user: { user_id: testUserId } }
  })
  // Checked without waiting, so identity and state have to follow the group immediately. The new
  // host doesn't wait for a start: "notStarted" becomes "inProgress".
  expect([room.gameIdentity, room.gameState]).toEqual(['host', 'inProgress'])
  room.close()
})

test('plays an opening video without a file extension, and reports when the game was opened and closed', async () => {
  await openTestAgora([testConversation('7')])
  const event = vi.fn()
  // Replaces the shared analytics with one whose `event` is recorded. It has to be in place before
  // the room opens, since opening already reports an event.
  locator.put(AnalyticsManager, () => Object.assign(new AnalyticsManager(), { event }))
  const room = new GameRoom({
    groupId: '7',
    game: { gameId: 'g', gameOpeningAnimation: 'https://films.test/1' },
  })
  room.open()
  expect(gameAudioMixer.playBackgroundVideo).toHaveBeenCalledWith('https://films.test/1')
  room.close()
  const gameIds = { game_id: 'g', group_id: '7' }
  // Compares the whole list of calls, so an additional event or the wrong order fails too. The
  // times vary and are checked only for being numbers.
  expect(event.mock.calls).toEqual([
    ['game_page_duration', { ...gameIds, page_in: expect.any(Number) }],
    ['game_page_duration', { ...gameIds, page_out: expect.any(Number) }],
  ])
  // Removes the replacement, or later tests would report to this one's mock.
  locator.delete(AnalyticsManager)
})

test('shows generated videos that arrived while the game was closed or the app in the background', async () => {
  const { agora, client } = await openTestAgora([testConversation('7')])
  runInAction(() => {
    agora.isLoggedIn = true
  })
  const createVideoPayload = (uri: string) => ({
    message_type: 3,
    notification_type: 'game_aigc_generated',
    game_event_dict: { event_key: 'game_aigc_generated' },
    output_params: { type: 'video', uri },
  })
  const createMessage = (payload: object) =>
    testMessage({ message_type: 4, ...payload }, { conversationId: '7' })
  // The video arrives before there is a room to show it.
  client.receiveMessage(createMessage(createVideoPayload('missed.mp4')))
  // Twenty later messages bury the video, so it isn't enough for the room to look at the newest
  // one.
  for (let id = 0; id < 20; id++) client.receiveMessage(createMessage({ id: `${id}`, content: 'And then …' }))

  const room = new GameRoom({ ...roomProps, groupId: '7' })
  room.open()
  await vi.waitFor(() => expect(room.scene.generatedMedia.current?.url).toBe('missed.mp4'))
  // Closes the first video, so that the check below can tell whether the second is shown too
  // early.
  room.scene.generatedMedia.close()

  const visibilityState = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  // Replacing the property doesn't notify anybody, so the event is sent by hand.
  document.dispatchEvent(new Event('visibilitychange'))
  eventBus.fire(new AgoraMessageEvent(createMessage(createVideoPayload('new.mp4'))))
  await Promise.resolve()
  // The video has arrived but is held back while the app is hidden.
  expect(room.scene.generatedMedia.current).toBeUndefined()
  // Restored before the event, so that whoever reads the property in response sees the page as
  // visible again.
  visibilityState.mockRestore()
  document.dispatchEvent(new Event('visibilitychange'))
  expect(room.scene.generatedMedia.current?.url).toBe('new.mp4')
  room.close()
})

test('keeps suggested replies until the user has answered, or another player has and the story continues', async () => {
  const { client } = await openTestAgora([testConversation('7')])
  const sender_user = { id: testUserId }
  const room = new GameRoom({ ...roomProps, groupId: '7' })
  room.open()
  const receiveMessage = async (payload: object) => {
    const message = testMessage({ content_type: 1, ...payload }, { conversationId: '7' })
    client.receiveMessage(message)
    // Waits until the message is the newest in the list, so the checks that follow see its effect.
    // Each payload needs an id: without one, `false` would be expected and the wait would time
    // out.
    await vi.waitFor(() =>
      expect(room.conversation?.controller.messageList[0]?.id).toBe('id' in payload && payload.id),
    )
  }
  // An unfinished draft, but the field isn't focused.
  room.conversation!.composer.field.setText('Hm', [])
  await receiveMessage({ id: 'question', message_type: 4, preset_replies: { tabs: ['Hide', 'Run'] } })
  // The draft alone doesn't hold the replies back.
  expect(room.replySuggestions.showHintChips).toBe(true)
  // Comes from the user, but with type 3 instead of 1, so it doesn't count as an answer.
  await receiveMessage({ id: 'notice', message_type: 3, sender_user })
  expect(room.replySuggestions.presetReplies).toEqual(['Hide', 'Run'])
  // The user's own answer removes the replies at once, without waiting for the story.
  await receiveMessage({ id: 'answer', message_type: 1, sender_user })
  expect(room.replySuggestions.presetReplies).toEqual([])

  await receiveMessage({ id: 'next question', message_type: 4, preset_replies: { tabs: ['Stay', 'Go'] } })
  // A friend's answer isn't enough by itself, so the user can still choose "Stay" or "Go".
  await receiveMessage({ id: 'a friend', message_type: 1, sender_user: { id: 'a friend' } })
  expect(room.replySuggestions.presetReplies).toEqual(['Stay', 'Go'])
  // The story goes on after the friend's answer, which makes the question obsolete.
  await receiveMessage({ id: 'story', message_type: 4, sender_user: { id: '0' } })
  expect(room.replySuggestions.presetReplies).toEqual([])

  // The counterpart of the previous case: a character speaks instead of a friend. That is no
  // answer, so the story that follows leaves "Wait" in place.
  await receiveMessage({ id: 'last question', message_type: 4, preset_replies: { tabs: ['Wait'] } })
  await receiveMessage({
    id: 'a character',
    message_type: 4,
    sender_npc: { name: 'Edda' },
    sender_user: { id: 'edda' },
  })
  await receiveMessage({ id: 'more story', message_type: 4, sender_user: { id: '0' } })
  expect(room.replySuggestions.presetReplies).toEqual(['Wait'])
  room.close()
})

test('hides requested replies when the question is answered, the game is over, or there are none', async () => {
  const { client } = await openTestAgora([testConversation('7')])
  const showToast = vi.spyOn(snackBar, 'show').mockReturnValue()
  let replies = ['Run']
  // Reads `replies` on each request, so assigning the variable later changes the next response.
  fakeBackend([getReplySuggestions, () => ({ success: true, data: { replies } })])
  const room = new GameRoom({ ...roomProps, groupId: '7' })
  room.open()
  const receiveMessage = async (id: string, sender: string) => {
    const payload = { id, message_type: 1, content_type: 1, sender_user: { id: sender } }
    const message = testMessage(payload, { conversationId: '7' })
    client.receiveMessage(message)
    await vi.waitFor(() => expect(room.conversation?.controller.messageList[0]?.id).toBe(id))
    // Returns the listed message, because `replyForMe` is given a message from the conversation.
    return room.conversation!.controller.messageList[0]!
  }
  await receiveMessage('answer', testUserId)
  const question = await receiveMessage('question', '0')
  room.replyForMe(question)
  await vi.waitFor(() => expect(room.replySuggestions.helpMeReplyList).toEqual(['Run']))
  // More of the story without an answer in between leaves the requested replies open.
  await receiveMessage('more', '0')
  expect(room.replySuggestions.showHelpMeReply).toBe(true)
  // A friend answers and the story continues. Together these hide the replies, as with the presets
  // above.
  await receiveMessage('a friend', 'ben')
  await receiveMessage('what comes of it', '0')
  expect(room.replySuggestions.showHelpMeReply).toBe(false)

  replies = []
  room.replyForMe(await receiveMessage('another question', '0'))
  // Shown at once while the request is running, then hidden when the empty list arrives.
  expect(room.replySuggestions.showHelpMeReply).toBe(true)
  await vi.waitFor(() => expect(room.replySuggestions.showHelpMeReply).toBe(false))
  // One toast for the whole test so far: the user learns that there are no replies, and the
  // successful request showed none.
  expect(showToast).toHaveBeenCalledOnce()

  replies = ['Hide']
  room.replyForMe(question)
  expect(room.replySuggestions.showHelpMeReply).toBe(true)
  // The end of the game is the third reason to hide them. This time there are replies, so an empty
  // response can't be the cause.
  const over = testMessage({ game_event_dict: { event_key: 'game_finished' } }, { conversationId: '7' })
  eventBus.fire(new AgoraMessageEvent(over))
  await vi.waitFor(() => expect(room.replySuggestions.showHelpMeReply).toBe(false))
  room.close()
})

test.each([
  { isNew: true, owner: 'somebody', state: 'inProgress' },
  { isNew: false, owner: testUserId, state: 'inProgress' },
  { isNew: false, owner: 'somebody', state: 'notStarted' },
] as const)(
  'before the start, a game is $state (new: $isNew, host: $owner)',
  async ({ isNew, owner, state }) => {
    const { agora } = await openTestAgora()
    // `game_status` is 0 in all three cases. The state then depends on who owns the group and on
    // whether the game was just created here.
    agora.updateConversations([testConversation('7', { game_status: 0, owner_user: { user_id: owner } })])
    const room = new GameRoom({ ...roomProps, groupId: isNew ? '' : '7' })
    room.open()
    // An existing game requests no creation, so there would be nothing to resolve.
    if (isNew) resolveGame(createdGame)
    await vi.waitFor(() => expect(room.conversation).toBeDefined())
    expect(room.gameState).toBe(state)
    room.close()
  },
)

test.each([
  { parent: 'friends', parentGroupId: 'friends' },
  { parent: 'a chat of somebody else', parentGroupId: '' },
])(
  'after the end, creates one next game to invite friends to, announced in "$parentGroupId" if the parent is "$parent"',
  async ({ parent, parentGroupId }) => {
    const { agora } = await openTestAgora()
    const over = { game_status: 2, parent_agora_group_id: parent }
    // The list contains "friends" but no "a chat of somebody else". A parent that the user doesn't
    // have is left out, which gives an empty `parentGroupId`.
    agora.updateConversations([testConversation('7', over), testConversation('friends')])
    const open = vi.spyOn(gameSettingsSheet, 'open').mockResolvedValue()
    // The sheet itself is never shown. The test calls the function from the latest props, as the
    // sheet would.
    const fetchShareCode = () => open.mock.lastCall![0].fetchShareCode()
    const room = new GameRoom({ ...roomProps, groupId: '7' })
    room.open()
    room.openSettings()
    // Opening the settings creates nothing yet. The next game is made when its share code is
    // requested.
    expect(GameLauncher.createOrResumeGame).not.toHaveBeenCalled()
    const code = fetchShareCode()
    resolveGame(createdGame)
    expect(await code).toBe('c')
    room.invite()
    // The second invitation gets the same code without another call of `resolveGame`, so it must
    // come from the game that was already made.
    expect(await fetchShareCode()).toBe('c')
    const expectedOptions = { gameId: 'grey-point', parentGroupId, isForInviting: true }
    // Exactly one creation for both invitations, with the options expected for this parent.
    expect(vi.mocked(GameLauncher.createOrResumeGame).mock.calls).toEqual([[expectedOptions]])
    room.close()
  },
)

test('hides a next game to which nobody was invited until a message arrives there', async () => {
  const waiting = { is_game_exp_group_unlocked: false }
  // Three possible next games. The first and third differ only in whether an invitation is shared
  // below, and the second isn't waiting for a friend at all.
  const next = [
    testConversation('with friends invited', waiting),
    testConversation('begun in a group'),
    testConversation('with nobody invited', waiting),
  ]
  const { agora, client } = await openTestAgora(next)
  client.goOnline()
  agora.updateConversations([testConversation('7', { game_status: 2 }), ...next])
  const getListedIds = () => agora.conversationList.map(({ imGroupId }) => imGroupId)
  const open = vi.spyOn(gameSettingsSheet, 'open').mockResolvedValue()
  // With another page on top, sharing the link doesn't open the next game.
  void navigator.push({ name: '/Call', kind: 'page', render: () => null })
  // Uses a new room each time, because a room keeps the next game it has made.
  for (const { id } of next) {
    const room = new GameRoom({ ...roomProps, groupId: '7' })
    room.open()
    room.invite()
    const { fetchShareCode, onShared } = open.mock.lastCall![0]
    const code = fetchShareCode()
    // Gives the created game the id of the conversation that this round is about.
    resolveGame({ ...createdGame, third_chat_group_id: id })
    await code
    // Only the first round reports that the link was shared. The others close the room without
    // having invited anybody.
    if (id === 'with friends invited') onShared()
    room.close()
  }
  navigator.pop()
  await vi.waitFor(() => expect(getListedIds()).not.toContain('with nobody invited'))
  // The list may contain other conversations too, so only these two are required.
  expect(getListedIds()).toEqual(expect.arrayContaining(['with friends invited', 'begun in a group']))

  // A message shows that something is happening in the hidden group after all, so it returns to
  // the list.
  client.receiveMessage(testMessage({ message_type: 3 }, { conversationId: 'with nobody invited' }))
  await vi.waitFor(() => expect(getListedIds()).toContain('with nobody invited'))
})

test('the open settings show the share code of the next game once this one has ended', async () => {
  await openTestAgora([testConversation('7', { game_status: 1 })])
  fakeBackend([getGroupInfo, () => ({ data: { share_code: 'of this game' } })])
  const open = vi.spyOn(gameSettingsSheet, 'open').mockResolvedValue()
  const room = new GameRoom({ ...roomProps, groupId: '7' })
  room.open()
  room.openSettings()
  // Taken once and used until the end, as an open sheet keeps its props. The functions therefore
  // have to follow the room's state themselves.
  const { getShareCode, fetchShareCode } = open.mock.lastCall![0]
  await vi.waitFor(() => expect(getShareCode()).toBe('of this game'))
  const over = testMessage({ game_event_dict: { event_key: 'game_finished' } }, { conversationId: '7' })
  eventBus.fire(new AgoraMessageEvent(over))
  // The old code is dropped, as friends who used it would reach a game that is over.
  await vi.waitFor(() => expect(getShareCode()).toBeUndefined())
  const code = fetchShareCode()
  resolveGame(createdGame)
  // Once fetched, the new code is also available from `getShareCode`.
  expect([await code, getShareCode()]).toEqual(['c', 'c'])
  room.close()
})

test('restarts the game only once on a double tap', async () => {
  await openTestAgora([testConversation('7')])
  const open = vi.spyOn(GameLauncher, 'open').mockResolvedValue()
  // Puts a page on the navigator, so that `navigator.top` below is the entry the room belongs to.
  void gameRoomPage.open({ ...roomProps, groupId: '7' })
  const room = new GameRoom({ ...roomProps, groupId: '7' }, navigator.top)
  room.open()
  // Both calls start before either has finished, like two quick taps.
  await Promise.all([room.restart(), room.restart()])
  // A single launch, with an empty `groupId`: restarting makes a new group instead of opening "7"
  // again.
  expect(open.mock.calls.map(([{ groupId, pushType }]) => [groupId, pushType])).toEqual([['', 1]])
  room.close()
})

test('closes an open game when teen mode is turned on, if teens may not play it', async () => {
  await openTestAgora([testConversation('7')])
  const openTeenModeDialog = vi.spyOn(teenModeDialog, 'open').mockResolvedValue()
  const teenMode = locator.put(TeenModeLogic, () => new TeenModeLogic())
  // The order matters, because the dialog's calls add up over both rounds: 0 after the first, then
  // 1 after the second.
  for (const gameIsTeenMode of [false, true]) {
    // Turned off before the room opens, so that turning it on below is a change during the game.
    // The second round would otherwise start with it still on.
    teenMode.setIsOpenTeenMode(false, '1234')
    void gameRoomPage.open({ ...roomProps, groupId: '7' })
    const page = navigator.top!
    const room = new GameRoom({ groupId: '7', game: { ...roomProps.game, gameIsTeenMode } }, page)
    room.open()
    teenMode.setIsOpenTeenMode(true, '1234')
    // Only the game with `gameIsTeenMode` set is closed and explained by a dialog. The other stays
    // open without one.
    const expected = gameIsTeenMode ? { isOpen: false, dialogs: 1 } : { isOpen: true, dialogs: 0 }
    expect({ isOpen: !page.isClosing, dialogs: openTeenModeDialog.mock.calls.length }).toEqual(expected)
    room.close()
  }
})
