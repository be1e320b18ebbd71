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

/** A failure comes again with its seed. For more of them: ODD=10000 SEED=7 npx vitest run backend/oddRequests */
const { ODD = '1000', SEED = '1' } = process.env
const chance = seededRandom(SEED)
const anyOf = <T>(list: readonly T[]): T => pickRandom(list, chance)
const withProbability = (likelihood: number) => chance() < likelihood

/** Every address, and for most of them what is asked there. */
const registered = vi.hoisted(() => ({ routes: [] as RouteOptions[], calls: [] as Endpoint[] }))
vi.mock(import('fastify'), async (original) => {
  const { default: fastify } = await original()
  const noting = (options: object) =>
    fastify(options).addHook('onRoute', (route) => void registered.routes.push(route))
  return { default: noting } as never
})
vi.mock(import('./serve'), async (original) => {
  const noting = (serve: (...given: never[]) => void) => (backend: never, call: Endpoint, answer: never) => {
    registered.calls.push(call)
    serve(backend, call as never, answer)
  }
  const { serve, servePublic } = await original()
  return { serve: noting(serve), servePublic: noting(servePublic) } as never
})

const nested = '['.repeat(9000) + ']'.repeat(9000)
/** As JSON: not all of it could be written by us. */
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
const placeholder = '§'
/** In place of each hole comes something odd. */
const toJson = (value: unknown) =>
  JSON.stringify(value).replaceAll(`"${placeholder}"`, () => anyOf(malformedValues))

const said =
  'Zorvi, draw a cat|draw \ud83d|slides about tea|research tea (fail)|film of us|search tea|quiz|filter|tasks|' +
  'confirm|yes|stop|notice|recall|game|rename x|photo|share news'
const sampleTexts = said.split('|')

const store = new Store()
const app = createApp(store, { skipsDelays: true, uploadPassphrase: 'secret' })
beforeAll(() => app.listen({ port: 0, host: '127.0.0.1' }))
afterAll(() => app.close())

const ask = async (url: string, payload: object, token = '') => {
  const headers = { authorization: `Bearer ${token}` }
  return (await app.inject({ method: 'POST', url, payload, headers })).json()
}

/** The one in which the friends of this round are. */
let ownGroup = ''
const latest = <T>(name: string) =>
  anyOf([...store.collection<T>(name).entries().slice(-5), ['', {} as T] as const])

/** Mostly something that is there, as such a key would name it. */
function valueFor(key: string): unknown {
  if (withProbability(0.1)) return placeholder
  const groupId = withProbability(0.8) ? ownGroup : latest('groups')[0]
  const { imId = '', shareCode, members = [] } = store.collection<Group>('groups').get(groupId) ?? {}
  const [messageId, { reference }] = latest<{ reference?: string }>('im.messages')
  const [productId, { key: secret }] = latest<{ key?: string }>('assistant.products')
  if (/^message_id/.test(key)) return reference
  if (/message_id|before/.test(key)) return messageId
  if (/code/.test(key)) return shareCode
  if (/channel_id|^group_id/.test(key)) return groupId
  if (/group/i.test(key)) return imId
  if (/conversation/.test(key)) return productId
  if (/^name$/.test(key)) return `${productId}_${secret}`
  if (/user|credential/.test(key)) return members[0]?.userId
  if (/url|\*/.test(key)) return `/files/${latest('files')[0]}.png`
  if (/game/.test(key)) return anyOf(['grey-point', 'old-captain'])
  return anyOf(sampleTexts)
}

/** Of whatever list. */
const fileEntry = () => {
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

/** Often of the right types, so that it gets further than to their check. */
function randomRequest(token: string): InjectOptions {
  const call = withProbability(0.75) ? anyOf(registered.calls) : undefined
  const { method, url } = anyOf(registered.routes)
  const fields = Object.entries(call?.request ?? { email: undefined, domain: undefined }).map(
    ([name, codec]) => {
      const key = codec?.key ?? name
      const usual = [valueFor(key), 1, true, [fileEntry()], [valueFor(key)], {}]
      return [
        key,
        withProbability(0.8) && codec ? usual.find((value) => !validationError(codec, value)) : usual[0],
      ] as const
    },
  )
  const inAddress = (value: unknown) => encodeURIComponent(String(value).toWellFormed())
  const path = (call?.path ?? url).replace(/:(\w+)(\(.*?\))?|\*/g, (place, name = place) =>
    inAddress(valueFor(name)),
  )
  const query = fields.map(([key, value]) => `${key}=${inAddress(value)}`).join('&')
  const isForm = !call && withProbability(0.5)
  const head = `name="file"${anyOf(['; filename="a.png"', ''])}\r\nContent-Type: ${anyOf(['image/png', 'application/octet-stream'])}`
  const form = `--x\r\nContent-Disposition: form-data; ${head}\r\n\r\nabc${anyOf(['', '\r\n--x--\r\n'])}`
  return {
    method: (call?.method ?? [method].flat()[0]) as 'GET',
    url: `${path}?${query}`,
    headers: {
      authorization: `Bearer ${token}`,
      'content-type': isForm ? 'multipart/form-data; boundary=x' : 'application/json',
      'x-user-language': anyOf(['en', 'constructor', 'x'.repeat(3000)]),
      'accept-language': anyOf(['es-419', '*', ';;']),
      range: anyOf(['', 'bytes=9-2', 'bytes=-5', 'bytes=99999999999999999999-']),
    },
    payload: isForm ? form : toJson(withProbability(0.05) ? placeholder : Object.fromEntries(fields)),
  }
}

/** What an app could say to the one who serves messages. */
function randomImRequest(personId: string) {
  const part = anyOf(['attachments', 'mention_users', 'mention_user', 'payload', 'parent', 'rtc', 'lang'])
  const photo = { attachment_type: 1, attachment_url: valueFor('url'), file_name: placeholder }
  const message = {
    sender_user: { id: personId },
    content: valueFor('content'),
    message_type: anyOf([1, 2, 5, placeholder]),
    ...(withProbability(0.5) && { [part]: anyOf([placeholder, [photo]]) }),
  }
  const sent = { event: anyOf(['group_chat', 'rtc_a']), params: { app_customexts: toJson(message) } }
  const id = withProbability(0.8) ? crypto.randomUUID() : valueFor('message_id')
  const flags = { isPinned: true, isPinnedOnly: false, withMessages: withProbability(0.5) }
  const numbers = { since: 0, at: 9, limit: anyOf([0, 9, 1e9]), readUpTo: 9, upTo: anyOf([9, placeholder]) }
  const place = { groupId: valueFor('group'), before: valueFor('before'), cursor: '', token: placeholder }
  const others = 'changes conversations history group mark read forget renewToken'.split(' ')
  const ask = { id, ...sent, ...place, ...numbers, ...flags }
  return {
    number: anyOf([1, placeholder]),
    question: withProbability(0.5) ? 'send' : anyOf([...others, placeholder]),
    ask,
  }
}

/** The same in a call. */
function randomVoiceMessage() {
  const kind = anyOf(['signal', 'caption', 'caption', 'ping', 'join', placeholder])
  const to = withProbability(0.8) ? latest('calls.users')[1] : placeholder
  const join = { token: placeholder, channelId: '', userId: 1, stay: '', heard: anyOf([0, 9, placeholder]) }
  return { kind, to, signal: placeholder, text: valueFor('text'), isFinal: true, ...join }
}

/** Two friends with a group and a call of their own, and the lines that they and a stranger hold. */
async function startRound(round: number) {
  const tokens: string[] = []
  const lines: { socket: WebSocket; say: () => unknown }[] = []
  const connect = async (path: string, say: () => unknown, first: unknown) => {
    const socket = new WebSocket(`ws://127.0.0.1:${(app.server.address() as AddressInfo).port}${path}`)
    await new Promise((resolve) => socket.on('error', () => {}).once('open', resolve))
    socket.send(toJson(first))
    lines.push({ socket, say })
  }
  for (const name of ['ana', 'ben']) {
    const { access_token } = await ask('/dev/google/token', { email: `${name}${round}@zorvi.test` })
    const { access_token: token, user_id: id } = await ask('/api/auth/google/login', { token: access_token })
    tokens.push(token)
    const asked = { source: 2, is_pre_existing_artifact: false, cardinality: 1 }
    if (name === 'ana')
      ownGroup = (await ask('/api/group_chat/create_group', asked, token)).cooperation_group_id
    const { shareCode: group_share_code, imId } = store.collection<Group>('groups').get(ownGroup)!
    await ask('/api/group_chat/join_group_by_share_code', { group_share_code }, token)
    const { agora_user_id: userId, token: im } = await ask('/api/agora/generate_user_token', {}, token)
    const login = { userId, token: im, deviceId: 'a', deviceName: 'a', since: 0 }
    await connect('/im', () => randomImRequest(id), { number: 1, question: 'login', ask: login })
    const url = `/api/agora/generate_rtc_user_token/${imId}`
    const place = (await app.inject({ url, headers: { authorization: `Bearer ${token}` } })).json()
    const join = { token: place.token, channelId: place.channel_id, userId: Number(place.rtc_user_id) }
    await connect('/rtc', randomVoiceMessage, { kind: 'join', ...join, stay: 'a', heard: 0 })
    for (const service of ['invite_zorvi', 'start_real_time_stt_zorvi'])
      await ask(`/api/rtc/${service}`, { channel_id: place.channel_id }, token)
  }
  await connect('/im', () => randomImRequest(''), placeholder)
  await connect('/rtc', randomVoiceMessage, placeholder)
  return { tokens: [...tokens, ...tokens, ''], lines }
}

test('whatever anybody sends, the back end has an answer to it, and goes on', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // It says so there when something has gone wrong on its side.
  const log = vi.spyOn(console, 'error')
  for (let round = 0; round < Number(ODD) / 100; round++) {
    const { tokens, lines } = await startRound(round)
    for (let count = 0; count < 50; count++) {
      const { socket, say } = anyOf(lines)
      if (socket.readyState === WebSocket.OPEN)
        socket.send(toJson(withProbability(0.1) ? placeholder : say()))
      await app.inject(randomRequest(anyOf(tokens)))
    }
    for (const { socket } of lines) socket.terminate()
    expect((await app.inject('/api/version/check')).statusCode).toBe(200)
    expect(log.mock.calls, `SEED=${SEED}`).toEqual([])
  }
}, 600_000)
