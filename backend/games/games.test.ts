import fastify, { type FastifyInstance } from 'fastify'
import { beforeAll, expect, test, vi } from 'vitest'
import { GroupType } from '../../src/model/group/GroupExtension'
import { createDemoAccounts, demoPassword } from '../accounts/demoAccounts'
import { Backend } from '../Backend'
import { createApp } from '../createApp'
import { GroupMembership } from '../groups/GroupMembership'
import { creditsPerTask } from '../membership/plans'
import { imUserId } from '../messaging/imUserId'
import { Store } from '../Store'
import { type Game, games } from './catalog'
import { GameGroups } from './GameGroups'
import { suggestPlayerMessages } from './improviseBeat'
import { availableReplies, matchReply } from './Story'
import { StoryEngine, type StoryEngineCallbacks } from './StoryEngine'
import { TextToSpeech } from './voices/TextToSpeech'

let app: FastifyInstance
const store = new Store()
const tokens: Record<string, string> = {}
beforeAll(async () => {
  app = createApp(store, { skipsDelays: true })
  for (const name of ['ana', 'ben', 'chloe']) {
    const payload = { email: `${name}@zorvi.test`, password: demoPassword }
    const reply = await app.inject({ method: 'POST', url: '/api/auth/token_by_email', payload })
    tokens[name] = reply.json().access_token
  }
})

async function callApi(user: string, endpoint: string, payload?: object) {
  const [method, path] = endpoint.split(' ') as ['GET' | 'POST', string]
  const headers = { authorization: `Bearer ${tokens[user]}` }
  const url = `/api/group_chat/${path}`
  const reply = await app.inject({ method, url, headers, ...(payload && { payload }) })
  return { status: reply.statusCode, body: reply.json() }
}

const createGameParams = { source: 2, is_pre_existing_artifact: false, cardinality: 1, game_id: 'grey-point' }
const startGame = async (user: string, options: object = {}) => {
  const { body } = await callApi(user, 'POST create_game_group', { ...createGameParams, ...options })
  return { id: body.cooperation_game_group_id, imId: body.third_chat_group_id }
}
const user_infos = [{ registration_credential: '', auth_type: '' }]
const groupExtension = (id: string) =>
  store.collection<{ extension: Record<string, unknown> }>('groups').get(id)!.extension

test('creates a game with its current state for the app, and starts the story', async () => {
  const { id, imId } = await startGame('ana')

  expect(groupExtension(id)).toMatchObject({ game_status: 1, owner_user: { user_id: '1000000001' } })
  // The story asks its first question after six beats.
  await vi.waitFor(() => expect(store.collection<{ beat: number }>('games.plays').get(id)!.beat).toBe(6))
  const { body } = await callApi('ana', 'GET get_game_list?page=1&page_size=20&game_category=script')
  expect(body.data[0]).toMatchObject({ game_id: 'grey-point', last_game_third_chat_group_id: imId })
  expect(
    (await callApi('ana', 'POST create_game_group', { ...createGameParams, game_id: 'gone' })).status,
  ).toBe(404)
})

test('creates no game if the user leaves the group while it is being created', async () => {
  const { body: newGroup } = await callApi('ana', 'POST create_group', {
    ...createGameParams,
    group_name: 'Short',
  })
  const parent_agora_group_id = newGroup.third_chat_group_id
  const countGames = () => store.collection('games.plays').all().length
  const countBefore = countGames()
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const gameRequest = callApi('ana', 'POST create_game_group', { ...createGameParams, parent_agora_group_id })
  while (vi.getTimerCount() === 0) await new Promise(setImmediate)
  await callApi('ana', `GET quit_group?group_id=${newGroup.cooperation_group_id}`)
  vi.runAllTimers()
  vi.useRealTimers()
  expect([(await gameRequest).status, countGames()]).toEqual([404, countBefore])
})

/** Starts a story whose host can't pay for videos, unless `chargeForVideo` returns true. */
function startStory(
  game: Game,
  players: string[],
  chargeForVideo = () => false,
  closingController = new AbortController(),
) {
  const backend = new Backend(fastify(), new Store(), { skipsDelays: true })
  createDemoAccounts(backend)
  const callbacks: StoryEngineCallbacks = {
    gameById: () => game,
    updateExtension: () => {},
    mediaUrl: (_, file) => file,
    chargeForVideo,
    createPoster: (_group, _game, ending) => ending,
    consumePortraitSuggestion: () => false,
  }
  const createStoryEngine = ({ signal }: AbortController) =>
    new StoryEngine(backend, callbacks, new TextToSpeech(backend.store), signal)
  const storyEngine = createStoryEngine(closingController)
  const [host, ...members] = players
  const group = backend.groups.create(host!, game.name, { type: GroupType.game, members })
  const texts: string[] = []
  const notificationTypes: (string | undefined)[] = []
  backend.messaging.onMessage((message) => {
    const {
      content = '',
      preset_replies: replies,
      notification_type,
    } = backend.groupMessages.parsePayload(message)
    texts.push(`${content}${replies ? ' ?' : ''}`)
    notificationTypes.push(notification_type)
  })
  /** Names of players who saw a typing indicator for an answer to them. */
  const answeredPlayers = new Set<string>()
  vi.spyOn(backend.messaging, 'sendEphemeral').mockImplementation(({ params }) => {
    const { sender_user: sender } = JSON.parse(params.app_data!)
    if (sender) answeredPlayers.add(sender.username)
  })
  storyEngine.start(group, game, 'Ana')
  const say = (userId: string, content: string) =>
    storyEngine.handlePlayerMessage(group, { from: imUserId(userId) }, { content })
  const sendPicture = (userId: string) =>
    storyEngine.handlePlayerMessage(group, { from: imUserId(userId) }, { attachments: [{}] })
  const waitForQuestion = (since = 0) => vi.waitFor(() => expect(texts.slice(since).at(-1)).toMatch(/\?$/))
  const restart = () => createStoryEngine(new AbortController()).resume()
  return { texts, notificationTypes, answeredPlayers, say, sendPicture, waitForQuestion, restart }
}

const [ana, ben] = ['1000000001', '1000000002'] as const

test('continues the story with the answer that matches a reply, and mentions the other player’s answer', async () => {
  const { texts, answeredPlayers, say, waitForQuestion } = startStory(games[0]!, [ana, ben])
  await waitForQuestion()
  expect([...answeredPlayers]).toEqual([])
  say(ana, 'I sing a song to the sea')
  say(ben, 'I grab that old lantern, we need light')
  await vi.waitFor(() => expect(texts.join()).toContain('The lantern hisses'))
  expect(texts.join()).toContain('Ana has another idea: “I sing a song to the sea.”')

  await waitForQuestion()
  for (const text of ['And who are you?', 'I won’t answer that ship']) {
    const countBefore = texts.length
    say(ana, text)
    await waitForQuestion(countBefore)
  }
  expect(texts.join()).toContain('I’m Edda. And you’re Ana.')
  expect(texts.join()).not.toContain('You press the button')
  expect([...answeredPlayers]).toEqual(['Ana', 'Ben'])
})

test('mentions that the other player shows a picture', async () => {
  const { texts, say, sendPicture, waitForQuestion } = startStory(games[0]!, [ana, ben])
  await waitForQuestion()
  sendPicture(ana)
  say(ben, 'I grab that old lantern, we need light')
  await vi.waitFor(() => expect(texts.join()).toContain('Ana shows a picture.'))
})

test('the narrator describes a picture instead of quoting it if the story’s character can’t speak', async () => {
  const game = games.find(({ name }) => name === 'Amália')!
  const { texts, sendPicture, waitForQuestion } = startStory(game, [ana])
  await waitForQuestion()
  sendPicture(ana)
  await vi.waitFor(() => expect(texts.join()).toContain('Ana holds up a picture.'))
})

test('continues the story without videos if the host can’t pay for them', async () => {
  const { texts, notificationTypes, say, waitForQuestion } = startStory(games[1]!, [ana, ben])
  await waitForQuestion()
  for (const answer of ['Taste a slice', 'Say nothing, and eat up', 'Take her hand and run to the tram']) {
    const countBefore = texts.length
    say(ana, answer)
    await waitForQuestion(countBefore)
  }
  say(ana, '“She waited. Every night.”')
  await vi.waitFor(() => expect(notificationTypes.at(-1)).toBe('game_finished'))
  expect(texts.join()).toContain('Thank you for playing, Ana and Ben.')
  expect(notificationTypes).toContain('game_aigc_insufficient_credits')
  expect(notificationTypes).not.toContain('game_aigc_generated_start')
})

test('shows a paid video after a restart, without charging for it again', async () => {
  const beats = [{ film: 'dawn.mp4', still: 'dawn.webp' }, 'The sun is up.']
  const game = { ...games[0]!, story: { cast: {}, scenes: { dawn: { beats } } } }
  const closingController = new AbortController()
  const chargeForVideo = vi.fn(() => {
    closingController.abort()
    return true
  })
  const { notificationTypes, restart } = startStory(game, [ana], chargeForVideo, closingController)
  expect(notificationTypes.at(-1)).toBe('game_aigc_generated_start')
  restart()
  await vi.waitFor(() => expect(notificationTypes.at(-1)).toBe('game_finished'))
  expect(notificationTypes.filter((type) => type === 'game_aigc_generated')).toHaveLength(1)
  expect(chargeForVideo).toHaveBeenCalledOnce()
})

test('only members of a group can join its game, and the invitation card shows the current host', async () => {
  const parent = await callApi('ana', 'POST create_group', { ...createGameParams, group_name: 'Friends' })
  const parentId = parent.body.third_chat_group_id
  const { id, imId } = await startGame('ana', { parent_agora_group_id: parentId })
  const getRunningGames = async () => {
    const { body } = await callApi('ana', 'POST get_group_game_info', { agora_group_id: parentId })
    return body.data.map((game: { game_group_info: object }) => game.game_group_info)
  }
  expect(await getRunningGames()).toMatchObject([
    { game_group_id: id, game_member_count: 1, is_in_game: true },
  ])

  const rejected = await callApi('ben', 'POST join_game_group', { group_id: id, user_infos })
  expect(rejected.status).toBe(403)
  const invitees = [{ registration_credential: 'ben@zorvi.test', auth_type: 'email' }]
  await callApi('ana', 'POST add_members', {
    group_id: parent.body.cooperation_group_id,
    user_infos: invitees,
  })
  expect((await callApi('ben', 'POST join_game_group', { group_id: id, user_infos })).status).toBe(200)
  expect(await getRunningGames()).toMatchObject([{ game_member_count: 2 }])

  const getCard = () => {
    const messages = store.collection<{ params: { app_data: string } }>('im.messages').all()
    return messages.map(({ params }) => JSON.parse(params.app_data ?? '{}').game_info).find(Boolean)
  }
  for (const [name, host] of [
    ['ana', ana],
    ['ben', ben],
  ] as const) {
    expect(getCard()).toMatchObject({ game_status: 1, owner_user: { user_id: host } })
    expect(groupExtension(id).owner_user).toEqual({ user_id: host })
    await callApi(name, 'POST quit_single_game_group', { third_chat_group_id: imId })
  }
  expect(getCard()).toMatchObject({ game_status: 2, game_member_count: 0 })
  // A retry after a lost response.
  const retry = await callApi('ben', 'POST quit_single_game_group', { third_chat_group_id: imId })
  expect(retry.body.success).toBe(true)
  // Recordings are deleted with the game.
  const storedTexts = () => store.collection<{ groupId?: string }>('games.lines').all()
  await vi.waitFor(() => expect(storedTexts().filter(({ groupId }) => groupId === id)).toEqual([]))
})

test('nobody can join a game from the group after its invitation was recalled', async () => {
  const { body: parent } = await callApi('ana', 'POST create_group', createGameParams)
  const user_infos = [{ registration_credential: 'ben@zorvi.test', auth_type: 'email' }]
  await callApi('ana', 'POST add_members', { group_id: parent.cooperation_group_id, user_infos })
  const parent_agora_group_id = parent.third_chat_group_id
  const { id } = await startGame('ana', { parent_agora_group_id })
  const running = () => callApi('ben', 'POST get_group_game_info', { agora_group_id: parent_agora_group_id })
  const [{ game_group_info }] = (await running()).body.data
  const { reference } = store
    .collection<{ reference: string }>('im.messages')
    .get(game_group_info.game_card_message_id)!
  await callApi('ana', 'POST message_withdraw', { message_id: reference })
  expect((await running()).body.data).toEqual([])
  expect((await callApi('ben', 'POST join_game_group', { group_id: id, user_infos })).status).toBe(403)
})

test('removing a user from a group removes them from its games, except from those that nobody else plays', async () => {
  const { body: parent } = await callApi('ana', 'POST create_group', createGameParams)
  const parent_agora_group_id = parent.third_chat_group_id
  const changeMembers = (action: string) =>
    callApi('ana', `POST ${action}`, {
      group_id: parent.cooperation_group_id,
      user_infos: [{ registration_credential: 'ben@zorvi.test', auth_type: 'email' }],
    })
  await changeMembers('add_members')
  const sharedGame = await startGame('ana', { parent_agora_group_id })
  const ownGame = await startGame('ben', { parent_agora_group_id, game_id: 'night-baker' })
  const join = async (user: string, { id }: { id: string }) =>
    (await callApi(user, 'POST join_game_group', { group_id: id, user_infos })).status
  expect(await join('ben', sharedGame)).toBe(200)

  await changeMembers('delete_members')
  // A notice in each game would bring old games back to the top of the list of chats.
  const messages = store.collection<{ groupId: string }>('im.messages').all()
  const gameMessages = messages.filter(({ groupId }) => groupId === sharedGame.imId)
  expect(JSON.stringify(gameMessages)).not.toContain('quit_game_group')
  const canRead = async ({ imId }: { imId: string }) =>
    (await callApi('ben', `GET group_users?group_id=${imId}`)).status === 200
  expect([await canRead(sharedGame), await canRead(ownGame)]).toEqual([false, true])
  // “Play now” doesn't continue a game that was started in a group.
  const { body: info } = await callApi('ben', 'GET get_game_info?game_id=night-baker')
  expect(info.data.game_group_id).toBe('')
  expect([await join('ben', sharedGame), await join('ana', ownGame)]).toEqual([403, 403])
  await changeMembers('add_members')
  expect(await join('ben', sharedGame)).toBe(200)
})

test.each([
  ['private chat with the assistant', 'create_group_zorvi'],
  ['group chat', 'create_group'],
])('friends who join a game with its link don’t get access to the host’s %s', async (_, endpoint) => {
  const { body: chat } = await callApi('ana', `POST ${endpoint}`, createGameParams)
  const parent_agora_group_id = chat.third_chat_group_id
  const { id } = await startGame('ana', { parent_agora_group_id })
  const code = store.collection<{ shareCode: string }>('groups').get(id)!.shareCode
  const getParentGroupId = async (name: string) => {
    const { body } = await callApi(name, 'POST get_group_info_by_share_code', {
      code,
      code_type: 'game_code',
    })
    return body.parent_third_chat_group_id
  }
  expect([await getParentGroupId('ana'), await getParentGroupId('ben')]).toEqual([
    parent_agora_group_id,
    null,
  ])
  const joined = await callApi('ben', 'POST join_game_group', { group_share_code: code, user_infos })
  expect([joined.status, joined.body.data.parent_agora_group_id]).toEqual([200, null])
  expect(await getParentGroupId('ben')).toBeNull()
  expect((await callApi('ben', `GET group_users?group_id=${parent_agora_group_id}`)).status).toBe(404)
})

test('starting the same game at the same time creates and charges only one', async () => {
  const parent = await callApi('ana', 'POST create_group', { ...createGameParams, group_name: 'Readers' })
  const parentId = parent.body.third_chat_group_id
  const invitees = [{ registration_credential: 'ben@zorvi.test', auth_type: 'email' }]
  await callApi('ana', 'POST add_members', {
    group_id: parent.body.cooperation_group_id,
    user_infos: invitees,
  })
  const countPaidGames = () => {
    const creditAccounts = store.collection<{ movements: { kind: string }[] }>('credits').all()
    return creditAccounts.flatMap(({ movements }) => movements.filter(({ kind }) => kind === 'game')).length
  }
  for (const [users, options] of [
    [['ana', 'ben'], { parent_agora_group_id: parentId }],
    // The same user retries after a lost response.
    [['ana', 'ana'], {}],
  ] as const) {
    const countBefore = countPaidGames()
    const created = await Promise.all(users.map((name) => startGame(name, options)))
    expect([created[0], countPaidGames() - countBefore]).toEqual([created[1], 1])
    const members = store.collection<{ members: { userId: string }[] }>('groups').get(created[0]!.id)!.members
    expect(members).toHaveLength(new Set(users).size + 1)
    // Starting the game again later creates a new one, although the first one is still running.
    const createdLater = await Promise.all(users.map((name) => startGame(name, options)))
    expect([createdLater[0], createdLater[0]!.id === created[0]!.id]).toEqual([createdLater[1], false])
  }
  // Ben starts the same game shortly after Ana, before hers has shown up on his phone.
  const options = { game_id: 'night-baker', parent_agora_group_id: parentId }
  const created = await startGame('ana', options)
  expect(await startGame('ben', options)).toEqual(created)
  expect(await startGame('ben', options)).not.toEqual(created)
})

test('when the host has left, nobody pays for videos, and a notice says who left', async () => {
  const backend = new Backend(fastify(), new Store(), { skipsDelays: true })
  createDemoAccounts(backend)
  const gameGroups = new GameGroups(backend)
  const game = games[1]!
  const getGroup = () => backend.groups.byId(id)!
  const { id } = gameGroups.create(game, { id: ana, username: 'Ana' }, undefined, { origin: '' })
  const membership = new GroupMembership(backend)
  membership.join(getGroup(), backend.accounts.byId(ben)!, 'share_code')
  expect(gameGroups.chargeForVideo(getGroup(), game)).toBe(true)

  membership.removeMember(getGroup(), ana)
  expect(gameGroups.chargeForVideo(getGroup(), game)).toBeUndefined()
  const notices = backend.messaging
    .allMessages()
    .map((message) => backend.groupMessages.parsePayload(message))
  expect(notices).toContainEqual(
    expect.objectContaining({
      notification_type: 'quit_group',
      translation: { key: 'quit_game_group', variables: expect.objectContaining({ username: 'Ana' }) },
    }),
  )
})

test('a solo game whose messages the player has deleted isn’t resumed until a new message arrives', () => {
  const backend = new Backend(fastify(), new Store(), { skipsDelays: true })
  createDemoAccounts(backend)
  const gameGroups = new GameGroups(backend)
  const game = games[0]!
  const group = gameGroups.create(game, { id: ana, username: 'Ana' }, undefined, { origin: '' })
  const postAndFindGame = () => {
    backend.groupMessages.post(group, { content: 'The lamp is dark.' })
    return gameGroups.findSoloGroup(ana, game.id)?.id
  }
  expect(postAndFindGame()).toBe(group.id)
  const deletion = { groupId: group.imId, withMessages: true, upTo: Number.POSITIVE_INFINITY }
  backend.messaging.forget(imUserId(ana), deletion)
  expect(gameGroups.findSoloGroup(ana, game.id)).toBeUndefined()
  expect(postAndFindGame()).toBe(group.id)
})

test('a game for invited friends starts, and is charged, when the first one joins', async () => {
  const createGameForFriends = () =>
    callApi('ana', 'POST create_game_group', { ...createGameParams, group_type: GroupType.game })
  const getCredits = () => {
    const { pots } = store.collection<{ pots: { credits: number }[] }>('credits').get('1000000001')!
    return pots.reduce((sum, pool) => sum + pool.credits, 0)
  }
  await createGameForFriends()
  const creditsBefore = getCredits()
  const { body } = await createGameForFriends()
  expect(getCredits()).toBe(creditsBefore)
  const id = body.cooperation_game_group_id
  const getBeatIndex = () => store.collection<{ beat: number }>('games.plays').get(id)!.beat
  expect([groupExtension(id).is_game_exp_group_unlocked, getBeatIndex()]).toEqual([false, 0])

  await callApi('ben', 'POST join_game_group', { group_share_code: body.game_group_share_code, user_infos })
  await vi.waitFor(() => expect(getBeatIndex()).toBeGreaterThan(3))
  expect(groupExtension(id).is_game_exp_group_unlocked).toBe(true)
  expect(getCredits()).toBe(creditsBefore - creditsPerTask.game)
})

test('provides a recording of the introduction with the announced duration', async () => {
  const { body } = await callApi('ana', 'GET get_game_info?game_id=grey-point')
  const { uri, duration } = body.data.game_info.game_intro_tts
  const { rawPayload: recording, statusCode } = await app.inject(new URL(uri).pathname)
  expect([statusCode, recording.toString('latin1', 0, 4)]).toEqual([200, 'RIFF'])
  const seconds = (recording.length - 44) / 2 / recording.readUInt32LE(24)
  expect(Math.abs(seconds - duration)).toBeLessThan(1.5)
  expect((await app.inject('/files/games/voices/nobody.wav')).statusCode).toBe(404)
})

test('serves all images, videos and sounds of the stories', async () => {
  const mediaNames = JSON.stringify(games).match(/[\w-]+\.(webp|mp3|mp4)/g)!
  const catalogMedia = games.flatMap(({ id }) => [`${id}.webp`, `${id}.mp4`])
  for (const name of new Set([...mediaNames, ...catalogMedia])) {
    expect((await app.inject(`/files/games/${name}`)).statusCode, name).toBe(200)
  }
})

// Some phones don't play media without range requests.
test('supports range requests for videos and voices', async () => {
  const { body } = await callApi('ana', 'GET get_game_info?game_id=grey-point')
  const voice = new URL(body.data.game_info.game_intro_tts.uri).pathname
  for (const url of ['/files/games/the-light.mp4', '/files/assistant/film.mp4', voice]) {
    const partialResponse = await app.inject({ url, headers: { range: 'bytes=10-19' } })
    expect([partialResponse.statusCode, partialResponse.rawPayload.length], url).toEqual([206, 10])
  }
})

test('every path through every story reaches an ending with the suggested answers', () => {
  for (const { id, story } of games) {
    const [firstScene] = Object.keys(story.scenes)
    const visitedScenes = new Set<string>()
    const playScene = (name: string, memory: string[], depth: number) => {
      const scene = story.scenes[name]
      const description = `${id}: ${name}`
      expect(scene, description).toBeDefined()
      expect(depth, description).toBeLessThan(20)
      visitedScenes.add(name)
      if (!scene!.replies) return
      const replies = availableReplies(scene!, memory)
      expect(replies.length, description).toBeGreaterThan(0)
      // Suggested answers match their reply, and hesitations match none.
      for (let turn = 0; turn < 4; turn++) {
        const matches = suggestPlayerMessages(replies, turn).map((text) => matchReply(text, replies))
        expect(matches, description).toEqual([...replies.slice(0, 2), undefined])
      }
      for (const reply of replies) {
        expect(matchReply(`I say: ${reply.text.toUpperCase()}!`, replies), description).toBe(reply)
        playScene(reply.nextScene, reply.learn ? [...memory, reply.learn] : memory, depth + 1)
      }
    }
    for (const knowledge of [[], ['company']]) playScene(firstScene!, knowledge, 0)
    expect(
      Object.keys(story.scenes).filter((name) => !visitedScenes.has(name)),
      id,
    ).toEqual([])
  }
})
