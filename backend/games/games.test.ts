import fastify, { type FastifyInstance } from 'fastify'
import { beforeAll, expect, test, vi } from 'vitest'
import { createDemoAccounts, demoPassword } from '../accounts/demoAccounts'
import { Backend } from '../Backend'
import { createApp } from '../createApp'
import { GroupMembership } from '../groups/GroupMembership'
import { taskPrices } from '../membership/plans'
import { imUserId } from '../messaging/imUserId'
import { Store } from '../Store'
import { type Game, games } from './catalogue'
import { GameGroups } from './GameGroups'
import { phraseSuggestions } from './improvise'
import { Narrator, type StoryRoom } from './Narrator'
import { availableReplies, matchReply } from './Story'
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

async function callApi(person: string, call: string, payload?: object) {
  const [method, path] = call.split(' ') as ['GET' | 'POST', string]
  const headers = { authorization: `Bearer ${tokens[person]}` }
  const url = `/api/group_chat/${path}`
  const reply = await app.inject({ method, url, headers, ...(payload && { payload }) })
  return { status: reply.statusCode, body: reply.json() }
}

const createGameParams = { source: 2, is_pre_existing_artifact: false, cardinality: 1, game_id: 'grey-point' }
const startGame = async (person: string, question: object = {}) => {
  const { body } = await callApi(person, 'POST create_game_group', { ...createGameParams, ...question })
  return { id: body.cooperation_game_group_id, imId: body.third_chat_group_id }
}
const user_infos = [{ registration_credential: '', auth_type: '' }]
const groupExtension = (id: string) =>
  store.collection<{ extension: Record<string, unknown> }>('groups').get(id)!.extension

test('a game is created for its host, dressed, and begins', async () => {
  const { id, imId } = await startGame('ana')

  expect(groupExtension(id)).toMatchObject({ game_status: 1, owner_user: { user_id: '1000000001' } })
  await vi.waitFor(() => expect(store.collection<{ beat: number }>('games.plays').get(id)!.beat).toBe(6))
  const { body } = await callApi('ana', 'GET get_game_list?page=1&page_size=20&game_category=script')
  expect(body.data[0]).toMatchObject({ game_id: 'grey-point', last_game_third_chat_group_id: imId })
  expect(
    (await callApi('ana', 'POST create_game_group', { ...createGameParams, game_id: 'gone' })).status,
  ).toBe(404)
})

test('whoever leaves the group while its game is being made pays for none', async () => {
  const { body: made } = await callApi('ana', 'POST create_group', {
    ...createGameParams,
    group_name: 'Short',
  })
  const parent_agora_group_id = made.third_chat_group_id
  const count = () => store.collection('games.plays').all().length
  const before = count()
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const making = callApi('ana', 'POST create_game_group', { ...createGameParams, parent_agora_group_id })
  while (vi.getTimerCount() === 0) await new Promise(setImmediate)
  await callApi('ana', `GET quit_group?group_id=${made.cooperation_group_id}`)
  vi.runAllTimers()
  vi.useRealTimers()
  expect([(await making).status, count()]).toEqual([404, before])
})

/** A story whose host can't pay for films, unless told otherwise. `kinds` are the notices in its room. */
function startStory(
  game: Game,
  players: string[],
  payForVideo = () => false,
  closing = new AbortController(),
) {
  const backend = new Backend(fastify(), new Store(), { skipsDelays: true })
  createDemoAccounts(backend)
  const stage: StoryRoom = {
    gameById: () => game,
    updateExtension: () => {},
    mediaUrl: (_, file) => file,
    payForVideo,
    createPoster: (_group, _game, ending) => ending,
    shouldAskForPortrait: () => false,
  }
  const narratorUntil = ({ signal }: AbortController) =>
    new Narrator(backend, stage, new TextToSpeech(backend.store), signal)
  const narrator = narratorUntil(closing)
  const [host, ...members] = players
  const group = backend.groups.create(host!, game.name, { type: 10, members })
  const told: string[] = []
  const kinds: (string | undefined)[] = []
  backend.messaging.onMessage((message) => {
    const {
      content = '',
      preset_replies: replies,
      notification_type,
    } = backend.groupMessages.parsePayload(message)
    told.push(`${content}${replies ? ' ?' : ''}`)
    kinds.push(notification_type)
  })
  /** Whom the narrator answered, by what the players see meanwhile. */
  const answered = new Set<string>()
  vi.spyOn(backend.messaging, 'sendSignal').mockImplementation(({ params }) => {
    const { sender_user: sender } = JSON.parse(params.app_data!)
    if (sender) answered.add(sender.username)
  })
  narrator.start(group, game, 'Ana')
  const say = (player: string, content: string) =>
    narrator.handlePlayerMessage(group, { from: imUserId(player) }, { content })
  const isAsked = (since = 0) => vi.waitFor(() => expect(told.slice(since).at(-1)).toMatch(/\?$/))
  const restart = () => narratorUntil(new AbortController()).resume()
  return { told, kinds, answered, say, isAsked, restart }
}

const [ana, ben] = ['1000000001', '1000000002'] as const

test('a player’s own words move the story, and those of others are woven in', async () => {
  const { told, answered, say, isAsked } = startStory(games[0]!, [ana, ben])
  await isAsked()
  expect([...answered]).toEqual([])
  say(ana, 'I sing a song to the sea')
  say(ben, 'I grab that old lantern, we need light')
  await vi.waitFor(() => expect(told.join()).toContain('The lantern hisses'))
  expect(told.join()).toContain('Ana has another idea: “I sing a song to the sea.”')

  await isAsked()
  for (const text of ['And who are you?', 'I won’t answer that ship']) {
    const before = told.length
    say(ana, text)
    await isAsked(before)
  }
  expect(told.join()).toContain('I’m Edda. And you’re Ana.')
  expect(told.join()).not.toContain('You press the button')
  expect([...answered]).toEqual(['Ana', 'Ben'])
})

test('without credits a story goes on without its films', async () => {
  const { told, kinds, say, isAsked } = startStory(games[1]!, [ana, ben])
  await isAsked()
  for (const answer of ['Taste a slice', 'Say nothing, and eat up', 'Take her hand and run to the tram']) {
    const before = told.length
    say(ana, answer)
    await isAsked(before)
  }
  say(ana, '“She waited. Every night.”')
  await vi.waitFor(() => expect(kinds.at(-1)).toBe('game_finished'))
  expect(told.join()).toContain('Thank you for playing, Ana and Ben.')
  expect(kinds).toContain('game_aigc_insufficient_credits')
  expect(kinds).not.toContain('game_aigc_generated_start')
})

test('a film that is paid comes, and isn’t paid again, when the back end ends before it', async () => {
  const beats = [{ film: 'dawn.mp4', still: 'dawn.webp' }, 'The sun is up.']
  const game = { ...games[0]!, story: { cast: {}, scenes: { dawn: { beats } } } }
  const closing = new AbortController()
  const payFilm = vi.fn(() => {
    closing.abort()
    return true
  })
  const { kinds, restart } = startStory(game, [ana], payFilm, closing)
  expect(kinds.at(-1)).toBe('game_aigc_generated_start')
  restart()
  await vi.waitFor(() => expect(kinds.at(-1)).toBe('game_finished'))
  expect(kinds.filter((kind) => kind === 'game_aigc_generated')).toHaveLength(1)
  expect(payFilm).toHaveBeenCalledOnce()
})

test('a game in a group is open to its members and to nobody else', async () => {
  const parent = await callApi('ana', 'POST create_group', { ...createGameParams, group_name: 'Friends' })
  const parentId = parent.body.third_chat_group_id
  const { id, imId } = await startGame('ana', { parent_agora_group_id: parentId })
  const running = async () => {
    const { body } = await callApi('ana', 'POST get_group_game_info', { agora_group_id: parentId })
    return body.data.map((each: { game_group_info: object }) => each.game_group_info)
  }
  expect(await running()).toMatchObject([{ game_group_id: id, game_member_count: 1, is_in_game: true }])

  const refused = await callApi('ben', 'POST join_game_group', { group_id: id, user_infos })
  expect(refused.status).toBe(403)
  const invited = [{ registration_credential: 'ben@zorvi.test', auth_type: 'email' }]
  await callApi('ana', 'POST add_members', {
    group_id: parent.body.cooperation_group_id,
    user_infos: invited,
  })
  expect((await callApi('ben', 'POST join_game_group', { group_id: id, user_infos })).status).toBe(200)
  expect(await running()).toMatchObject([{ game_member_count: 2 }])

  const card = () => {
    const messages = store.collection<{ params: { app_data: string } }>('im.messages').all()
    return messages.map(({ params }) => JSON.parse(params.app_data ?? '{}').game_info).find(Boolean)
  }
  for (const [name, host] of [
    ['ana', ana],
    ['ben', ben],
  ] as const) {
    expect(card()).toMatchObject({ game_status: 1, owner_user: { user_id: host } })
    expect(groupExtension(id).owner_user).toEqual({ user_id: host })
    await callApi(name, 'POST quit_single_game_group', { third_chat_group_id: imId })
  }
  expect(card()).toMatchObject({ game_status: 2, game_member_count: 0 })
  // Whose answer was lost asks once more.
  const again = await callApi('ben', 'POST quit_single_game_group', { third_chat_group_id: imId })
  expect(again.body.success).toBe(true)
  // Nobody can hear it any more.
  const told = () => store.collection<{ groupId?: string }>('games.lines').all()
  await vi.waitFor(() => expect(told().filter(({ groupId }) => groupId === id)).toEqual([]))
})

test('a friend who comes to a game isn’t sent to its host’s own chat with the assistant', async () => {
  const { body: own } = await callApi('ana', 'POST create_group_zorvi', createGameParams)
  const parent_agora_group_id = own.third_chat_group_id
  const { id } = await startGame('ana', { parent_agora_group_id })
  const code = store.collection<{ shareCode: string }>('groups').get(id)!.shareCode
  const lookedUp = async (name: string) => {
    const { body } = await callApi(name, 'POST get_group_info_by_share_code', {
      code,
      code_type: 'game_code',
    })
    return body.parent_third_chat_group_id
  }
  expect([await lookedUp('ana'), await lookedUp('ben')]).toEqual([parent_agora_group_id, null])
  await callApi('ben', 'POST join_game_group', { group_share_code: code, user_infos })
  expect(await lookedUp('ben')).toBeNull()
})

test('friends who tap the same story at once play one game, and pay for one', async () => {
  const parent = await callApi('ana', 'POST create_group', { ...createGameParams, group_name: 'Readers' })
  const parentId = parent.body.third_chat_group_id
  const invited = [{ registration_credential: 'ben@zorvi.test', auth_type: 'email' }]
  await callApi('ana', 'POST add_members', {
    group_id: parent.body.cooperation_group_id,
    user_infos: invited,
  })
  const spent = () => {
    const purses = store.collection<{ movements: { kind: string }[] }>('credits').all()
    return purses.flatMap(({ movements }) => movements.filter(({ kind }) => kind === 'game')).length
  }
  for (const [people, question] of [
    [['ana', 'ben'], { parent_agora_group_id: parentId }],
    // Whose answer was lost asks once more.
    [['ana', 'ana'], {}],
  ] as const) {
    const before = spent()
    const made = await Promise.all(people.map((name) => startGame(name, question)))
    expect([made[0], spent() - before]).toEqual([made[1], 1])
    const members = store.collection<{ members: { userId: string }[] }>('groups').get(made[0]!.id)!.members
    expect(members).toHaveLength(new Set(people).size + 1)
    // Whoever begins again later gets a story from its beginning, though the first one still goes on.
    const again = await Promise.all(people.map((name) => startGame(name, question)))
    expect([again[0], again[0]!.id === made[0]!.id]).toEqual([again[1], false])
  }
  // A friend's game was made when the other had tapped, but not seen it yet.
  const question = { game_id: 'night-baker', parent_agora_group_id: parentId }
  const made = await startGame('ana', question)
  expect(await startGame('ben', question)).toEqual(made)
  expect(await startGame('ben', question)).not.toEqual(made)
})

test('whoever is left with a story doesn’t pay for its films, and reads who has gone', async () => {
  const backend = new Backend(fastify(), new Store(), { skipsDelays: true })
  createDemoAccounts(backend)
  const gameGroups = new GameGroups(backend)
  const game = games[1]!
  const group = () => backend.groups.byId(id)!
  const { id } = gameGroups.create(game, { id: ana, username: 'Ana' }, undefined, { origin: '' })
  const membership = new GroupMembership(backend)
  membership.join(group(), backend.accounts.byId(ben)!, 'share_code')
  expect(gameGroups.payForVideo(group(), game)).toBe(true)

  membership.leave(group(), ana)
  expect(gameGroups.payForVideo(group(), game)).toBeUndefined()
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

test('a game to which friends are invited waits for the first of them, and costs nothing before', async () => {
  const invite = () => callApi('ana', 'POST create_game_group', { ...createGameParams, group_type: 10 })
  const credits = () => {
    const { pots } = store.collection<{ pots: { credits: number }[] }>('credits').get('1000000001')!
    return pots.reduce((sum, pot) => sum + pot.credits, 0)
  }
  await invite()
  const before = credits()
  const { body } = await invite()
  expect(credits()).toBe(before)
  const id = body.cooperation_game_group_id
  const told = () => store.collection<{ beat: number }>('games.plays').get(id)!.beat
  expect([groupExtension(id).is_game_exp_group_unlocked, told()]).toEqual([false, 0])

  await callApi('ben', 'POST join_game_group', { group_share_code: body.game_group_share_code, user_infos })
  await vi.waitFor(() => expect(told()).toBeGreaterThan(3))
  expect(groupExtension(id).is_game_exp_group_unlocked).toBe(true)
  expect(credits()).toBe(before - taskPrices.game)
})

test('what was told can be heard', async () => {
  const { body } = await callApi('ana', 'GET get_game_info?game_id=grey-point')
  const { uri, duration } = body.data.game_info.game_intro_tts
  const { rawPayload: sound, statusCode } = await app.inject(new URL(uri).pathname)
  expect([statusCode, sound.toString('latin1', 0, 4)]).toEqual([200, 'RIFF'])
  const seconds = (sound.length - 44) / 2 / sound.readUInt32LE(24)
  expect(Math.abs(seconds - duration)).toBeLessThan(1.5)
  expect((await app.inject('/files/games/voices/nobody.wav')).statusCode).toBe(404)
})

test('all pictures, films and sounds of the stories are there', async () => {
  const named = JSON.stringify(games).match(/[\w-]+\.(webp|ogg|mp4)/g)!
  const pictures = games.flatMap(({ id }) => [`${id}.webp`, `${id}.mp4`])
  for (const name of new Set([...named, ...pictures])) {
    expect((await app.inject(`/files/games/${name}`)).statusCode, name).toBe(200)
  }
})

// Some phones play nothing else.
test('films and voices come in pieces', async () => {
  const { body } = await callApi('ana', 'GET get_game_info?game_id=grey-point')
  const voice = new URL(body.data.game_info.game_intro_tts.uri).pathname
  for (const url of ['/files/games/the-light.mp4', '/files/assistant/film.mp4', voice]) {
    const piece = await app.inject({ url, headers: { range: 'bytes=10-19' } })
    expect([piece.statusCode, piece.rawPayload.length], url).toEqual([206, 10])
  }
})

test('every story can be played to an end on each of its roads, and takes up what players write', () => {
  for (const { id, story } of games) {
    const [first] = Object.keys(story.scenes)
    const seen = new Set<string>()
    const walk = (name: string, memory: string[], depth: number) => {
      const scene = story.scenes[name]
      const place = `${id}: ${name}`
      expect(scene, place).toBeDefined()
      expect(depth, place).toBeLessThan(20)
      seen.add(name)
      if (!scene!.replies) return
      const replies = availableReplies(scene!, memory)
      expect(replies.length, place).toBeGreaterThan(0)
      // What the app offers leads where it says, and who hesitates decides nothing.
      for (let turn = 0; turn < 4; turn++) {
        const meant = phraseSuggestions(replies, turn).map((text) => matchReply(text, replies))
        expect(meant, place).toEqual([...replies.slice(0, 2), undefined])
      }
      for (const reply of replies) {
        expect(matchReply(`I say: ${reply.text.toUpperCase()}!`, replies), place).toBe(reply)
        walk(reply.nextScene, reply.learn ? [...memory, reply.learn] : memory, depth + 1)
      }
    }
    for (const known of [[], ['company']]) walk(first!, known, 0)
    expect(
      Object.keys(story.scenes).filter((name) => !seen.has(name)),
      id,
    ).toEqual([])
  }
})
