/*
 * Sends random HTTP requests and WebSocket messages to the whole back end and fails if it logs an
 * internal error. Mocks of `fastify` and `./serve` record the routes and endpoints while the app
 * is created, and `randomRequest` picks from these records. `valueFor` fills fields with ids from
 * the shared store, so later requests build on what earlier ones created. Malformed values travel
 * as a placeholder until `toJson` swaps them in. Each round starts with `startRound`, which sets
 * up the users, group and connections that the random traffic needs.
 */
import type { AddressInfo } from 'node:net'
import type { InjectOptions, RouteOptions } from 'fastify'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import type { Endpoint } from '../src/core/api/endpoint'
import { validationError } from '../src/core/json/Codec'
import { pickRandom, seededRandom } from './assistant/pictures/seededRandom'
import { createApp } from './createApp'
import type { Group } from './groups/Groups'
import { Store } from './Store'

/** A failure prints its seed. To run more requests: ODD=10000 SEED=7 npx vitest run backend/randomRequests */
const { ODD = '1000', SEED = '1' } = process.env
/**
 * The choices share this one generator, so adding or removing a draw shifts those after it, even
 * with the same seed. Ids from `crypto.randomUUID` don't follow the seed.
 */
const random = seededRandom(SEED)
const pick = <T>(list: readonly T[]): T => pickRandom(list, random)
const withProbability = (probability: number) => random() < probability

/** All routes, and the declared endpoints among them. */
const registered = vi.hoisted(() => ({ routes: [] as RouteOptions[], endpoints: [] as Endpoint[] }))
// Vitest moves mocks above the imports, which is why `registered` has to come from `vi.hoisted`.
vi.mock(import('fastify'), async (original) => {
  const { default: fastify } = await original()
  // The hook is added right at creation, because `onRoute` only reports routes that are registered
  // after it.
  const recordingFastify = (options: object) =>
    fastify(options).addHook('onRoute', (options) => void registered.routes.push(options))
  return { default: recordingFastify } as never
})
vi.mock(import('./serve'), async (original) => {
  // Still calls the real function after recording, so that the endpoint gets its route.
  const record =
    (serve: (...args: never[]) => void) => (backend: never, endpoint: Endpoint, handler: never) => {
      registered.endpoints.push(endpoint)
      serve(backend, endpoint as never, handler)
    }
  const { serve, servePublic } = await original()
  return { serve: record(serve), servePublic: record(servePublic) } as never
})

/**
 * Balanced, so it's valid JSON, but 9000 arrays deep, which can exhaust the stack of recursive
 * code.
 */
const nested = '['.repeat(9000) + ']'.repeat(9000)
/** As JSON text, because `JSON.stringify` can't produce all of these. */
const malformedValues = [
  ...'null true 0 -1 1.5 1e999 "" [] {} [null] [[]] "constructor" "__proto__" "../.." "%"'.split(' '),
  ...'{"toString":1} {"__proto__":1} {"constructor":{"prototype":1}} {"length":-1} {"then":1}'.split(' '),
  ...[
    '"\\ud83d"',
    '"\\u0000"',
    `"${'@a **'.repeat(9000)}"`,
    `[${'{},'.repeat(9000)}1]`,
    nested,
    `{"a":${nested}}`,
  ],
]
/**
 * An ordinary string, so it can stand wherever a text is allowed and survives `JSON.stringify`.
 * `toJson` replaces it only where it's the entire string. In a path or query, the sign itself is
 * sent.
 */
const placeholder = '§'
/** Replaces each placeholder with a random malformed value. */
const toJson = (value: unknown) =>
  JSON.stringify(value).replaceAll(`"${placeholder}"`, () => pick(malformedValues))

/**
 * Separated by `|`. One text ends in half a surrogate pair, which can't be put into a URL as it
 * is.
 */
const sampleMessages =
  'Zorvi, draw a cat|draw \ud83d|slides about tea|research tea (fail)|film of us|search tea|quiz|filter|tasks|' +
  'confirm|yes|stop|notice|recall|game|rename x|photo|share news'
const sampleTexts = sampleMessages.split('|')

const store = new Store()
const app = createApp(store, { skipsDelays: true, uploadPassphrase: 'secret' })
// The WebSockets need a real port, while HTTP requests go through `inject`. Port 0 lets the system
// choose a free one, which `startRound` reads back.
beforeAll(() => app.listen({ port: 0, host: '127.0.0.1' }))
afterAll(() => app.close())

const post = async (url: string, payload: object, token = '') => {
  const headers = { authorization: `Bearer ${token}` }
  return (await app.inject({ method: 'POST', url, payload, headers })).json()
}

/** Id of the group that the users of the current round share. */
let ownGroupId = ''
/** Picks one of the five latest records, as `[id, record]`. */
const pickLatest = <T>(name: string) =>
  pick([...store.collection<T>(name).entries().slice(-5), ['', {} as T] as const])

/** Mostly existing data that fits the key, sometimes a malformed value. */
function valueFor(key: string): unknown {
  if (withProbability(0.1)) return placeholder
  // One time in five, this can be a group from an earlier round, which the current users haven't
  // joined, or an empty id. The defaults below cover an id without a group.
  const groupId = withProbability(0.8) ? ownGroupId : pickLatest('groups')[0]
  const { imId = '', shareCode, members = [] } = store.collection<Group>('groups').get(groupId) ?? {}
  // `pickLatest` can also return an empty id with an empty record, so this works before the first
  // message exists.
  const [messageId, { reference }] = pickLatest<{ reference?: string }>('im.messages')
  const [productId, { key: secret }] = pickLatest<{ key?: string }>('assistant.products')
  // The first matching pattern wins, so the order matters. For example, `group_share_code` has to
  // meet `code` before `group` to get a share code, and `group_id` gets the id in the store, while
  // `cooperation_group_id` falls through to `imId`.
  if (/^message_id/.test(key)) return reference
  if (/message_id|before/.test(key)) return messageId
  if (/code/.test(key)) return shareCode
  if (/channel_id|^group_id/.test(key)) return groupId
  if (/group/i.test(key)) return imId
  if (/conversation/.test(key)) return productId
  if (/^name$/.test(key)) return `${productId}_${secret}`
  if (/user|credential/.test(key)) return members[0]?.userId
  // The `*` stands for a route's wildcard, which `randomRequest` passes as the key.
  if (/url|\*/.test(key)) return `/files/${pickLatest('files')[0]}.png`
  if (/game/.test(key)) return pick(['grey-point', 'old-captain'])
  return pick(sampleTexts)
}

const randomFile = () => {
  const file = {
    file_uid: 'a',
    filename: 'a',
    file_title: 'a',
    mime_type: 'a',
    size: 1,
    file_url: valueFor('url'),
  }
  return { ...file, content: 'a', content_type: 'a', registration_credential: valueFor('user') }
}

/** Mostly with fields of the right types, so that the request passes validation and reaches the handler. */
function randomRequest(token: string): InjectOptions {
  // The remaining quarter picks from all routes, which also reaches those without a declared
  // endpoint. They have no codecs, so they get just the fields `email` and `domain`.
  const endpoint = withProbability(0.75) ? pick(registered.endpoints) : undefined
  const { method, url } = pick(registered.routes)
  const fields = Object.entries(endpoint?.request ?? { email: undefined, domain: undefined }).map(
    ([name, codec]) => {
      const key = codec?.key ?? name
      // The first candidate that the codec accepts is used. A numeric field, for example, rejects
      // a sample text and gets 1. One time in five, the first candidate is sent even if it doesn't
      // fit. If none fits, the value is undefined and the JSON body lacks the field.
      const candidates = [valueFor(key), 1, true, [randomFile()], [valueFor(key)], {}]
      return [
        key,
        withProbability(0.8) && codec
          ? candidates.find((value) => !validationError(codec, value))
          : candidates[0],
      ] as const
    },
  )
  // `encodeURIComponent` throws on half a surrogate pair, so `toWellFormed` replaces it first.
  const encode = (value: unknown) => encodeURIComponent(String(value).toWellFormed())
  // Replaces a parameter together with its pattern, such as all of `:id(.*)`. A `*` has no name,
  // so the default passes the `*` itself to `valueFor`.
  const path = (endpoint?.path ?? url).replace(/:(\w+)(\(.*?\))?|\*/g, (param, name = param) =>
    encode(valueFor(name)),
  )
  // The same fields go into the query and the JSON body, so a handler finds them in either place.
  const query = fields.map(([key, value]) => `${key}=${encode(value)}`).join('&')
  const isUpload = !endpoint && withProbability(0.5)
  const partHeaders = `name="file"${pick(['; filename="a.png"', ''])}\r\nContent-Type: ${pick(['image/png', 'application/octet-stream'])}`
  // Half of the forms end without the closing boundary, like an upload that breaks off.
  const form = `--x\r\nContent-Disposition: form-data; ${partHeaders}\r\n\r\nabc${pick(['', '\r\n--x--\r\n'])}`
  // Fastify allows one method or a list of them for a route, so `flat` turns both into a list, and
  // the first is used.
  return {
    method: (endpoint?.method ?? [method].flat()[0]) as 'GET',
    url: `${path}?${query}`,
    headers: {
      authorization: `Bearer ${token}`,
      'content-type': isUpload ? 'multipart/form-data; boundary=x' : 'application/json',
      'x-user-language': pick(['en', 'constructor', 'x'.repeat(3000)]),
      'accept-language': pick(['es-419', '*', ';;']),
      range: pick(['', 'bytes=9-2', 'bytes=-5', 'bytes=99999999999999999999-']),
    },
    payload: isUpload ? form : toJson(withProbability(0.05) ? placeholder : Object.fromEntries(fields)),
  }
}

/** A random request to the messaging service. */
function randomImRequest(userId: string) {
  const optionalKey = pick([
    'attachments',
    'mention_users',
    'mention_user',
    'payload',
    'parent',
    'rtc',
    'lang',
  ])
  const photo = { attachment_type: 1, attachment_url: valueFor('url'), file_name: placeholder }
  const message = {
    sender_user: { id: userId },
    content: valueFor('content'),
    message_type: pick([1, 2, 5, placeholder]),
    ...(withProbability(0.5) && { [optionalKey]: pick([placeholder, [photo]]) }),
  }
  // The message is JSON inside a JSON string, so it needs its own `toJson` call. In the outer text
  // its quotes are escaped, and a placeholder would no longer be found.
  const sent = { event: pick(['group_chat', 'rtc_a']), params: { app_customexts: toJson(message) } }
  // One time in five, this reuses the id of an existing message or is malformed.
  const id = withProbability(0.8) ? crypto.randomUUID() : valueFor('message_id')
  const flags = { isPinned: true, isPinnedOnly: false, withMessages: withProbability(0.5) }
  const numbers = { since: 0, at: 9, limit: pick([0, 9, 1e9]), readUpTo: 9, upTo: pick([9, placeholder]) }
  const context = { groupId: valueFor('group'), before: valueFor('before'), cursor: '', token: placeholder }
  const otherQuestions = 'changes conversations history group mark read forget renewToken'.split(' ')
  // Combines the fields for all questions, so that the question can be picked independently.
  const ask = { id, ...sent, ...context, ...numbers, ...flags }
  return {
    number: pick([1, placeholder]),
    question: withProbability(0.5) ? 'send' : pick([...otherQuestions, placeholder]),
    ask,
  }
}

/** A random message to the voice service. */
function randomVoiceMessage() {
  // `caption` is listed twice to double its chance.
  const kind = pick(['signal', 'caption', 'caption', 'ping', 'join', placeholder])
  const to = withProbability(0.8) ? pickLatest('calls.users')[1] : placeholder
  const join = { token: placeholder, channelId: '', userId: 1, stay: '', heard: pick([0, 9, placeholder]) }
  return { kind, to, signal: placeholder, text: valueFor('text'), isFinal: true, ...join }
}

/**
 * Signs in two users who share a group and a call, and opens WebSockets for them and for a client that isn't signed in.
 */
async function startRound(round: number) {
  const tokens: string[] = []
  const connections: { socket: WebSocket; randomMessage: () => unknown }[] = []
  const connect = async (path: string, randomMessage: () => unknown, firstMessage: unknown) => {
    const socket = new WebSocket(`ws://127.0.0.1:${(app.server.address() as AddressInfo).port}${path}`)
    // The error listener stays attached, because Node throws an `error` event that has no
    // listener. Sending has to wait for `open`.
    await new Promise((resolve) => socket.on('error', () => {}).once('open', resolve))
    socket.send(toJson(firstMessage))
    connections.push({ socket, randomMessage })
  }
  // The order matters: `ana` creates the group, and `ben` then joins it with its share code. The
  // round number in the email makes them new users each time.
  for (const name of ['ana', 'ben']) {
    const { access_token } = await post('/dev/google/token', { email: `${name}${round}@zorvi.test` })
    const { access_token: token, user_id: id } = await post('/api/auth/google/login', { token: access_token })
    tokens.push(token)
    const groupOptions = { source: 2, is_pre_existing_artifact: false, cardinality: 1 }
    if (name === 'ana')
      ownGroupId = (await post('/api/group_chat/create_group', groupOptions, token)).cooperation_group_id
    const { shareCode: group_share_code, imId } = store.collection<Group>('groups').get(ownGroupId)!
    await post('/api/group_chat/join_group_by_share_code', { group_share_code }, token)
    const { agora_user_id: userId, token: imToken } = await post('/api/agora/generate_user_token', {}, token)
    const login = { userId, token: imToken, deviceId: 'a', deviceName: 'a', since: 0 }
    await connect('/im', () => randomImRequest(id), { number: 1, question: 'login', ask: login })
    const url = `/api/agora/generate_rtc_user_token/${imId}`
    const channel = (await app.inject({ url, headers: { authorization: `Bearer ${token}` } })).json()
    const join = { token: channel.token, channelId: channel.channel_id, userId: Number(channel.rtc_user_id) }
    await connect('/rtc', randomVoiceMessage, { kind: 'join', ...join, stay: 'a', heard: 0 })
    for (const service of ['invite_zorvi', 'start_real_time_stt_zorvi'])
      await post(`/api/rtc/${service}`, { channel_id: channel.channel_id }, token)
  }
  // This client starts with a malformed message instead of a login or join.
  await connect('/im', () => randomImRequest(''), placeholder)
  await connect('/rtc', randomVoiceMessage, placeholder)
  // Listing the tokens twice leaves one request in five without a valid token.
  return { tokens: [...tokens, ...tokens, ''], connections }
}

test('survives random requests and messages without an internal error', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // The back end logs its internal errors with `console.error`.
  const errorLog = vi.spyOn(console, 'error')
  // A round has 50 requests and up to 50 messages, hence the 100. The default of 1000 gives 10
  // rounds, and 250 would give 3.
  for (let round = 0; round < Number(ODD) / 100; round++) {
    const { tokens, connections } = await startRound(round)
    for (let count = 0; count < 50; count++) {
      const { socket, randomMessage } = pick(connections)
      // The back end may have closed the connection after an earlier message.
      if (socket.readyState === WebSocket.OPEN)
        socket.send(toJson(withProbability(0.1) ? placeholder : randomMessage()))
      await app.inject(randomRequest(pick(tokens)))
    }
    for (const { socket } of connections) socket.terminate()
    // The app must still answer an ordinary request after the random ones.
    expect((await app.inject('/api/version/check')).statusCode).toBe(200)
    expect(errorLog.mock.calls, `SEED=${SEED}`).toEqual([])
  }
}, 600_000)
