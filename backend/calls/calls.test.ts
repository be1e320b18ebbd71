import fastify from 'fastify'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { RtcOperation } from '../../src/model/call/rtcCalls'
import { decodeSubtitleMessage } from '../../src/model/call/SubtitleMessage'
import { TestService } from '../../src/platform/im/testing/TestService'
import { rejectedCloseCode } from '../../src/platform/rtc/protocol'
import { createDemoAccounts } from '../accounts/demoAccounts'
import { Backend } from '../Backend'
import { createDemoGroups } from '../groups/demoGroups'
import type { ClientConnection, ConnectionHandler } from '../Sockets'
import { Store } from '../Store'
import { callRoutes } from './callRoutes'

const service = new TestService()
let ana = ''
let group: Record<string, string> = {}
beforeAll(async () => {
  await service.start()
  ana = await service.signIn('ana@zorvi.test')
  const question = { source: 2, is_pre_existing_artifact: false, cardinality: 1 }
  group = (await service.post('/api/group_chat/create_group', question, ana)) as Record<string, string>
})
afterAll(() => service.stop())

const token = async (bearer: string) => {
  const url = `http://127.0.0.1:${service.port}/api/agora/generate_rtc_user_token/${group.third_chat_group_id}`
  const reply = await fetch(url, { headers: { Authorization: `Bearer ${bearer}` } })
  return { status: reply.status, body: await reply.json() }
}

test('the members of a group meet in its call, where the assistant answers and all is written down', async () => {
  expect((await token(await service.signIn('ben@zorvi.test'))).status).toBe(404)
  const { body } = await token(ana)
  expect(body.channel_id).toBe(group.cooperation_group_id)

  const socket = new WebSocket(`ws://127.0.0.1:${service.port}/rtc`)
  const subtitles: string[] = []
  socket.on('message', (data: Buffer, isBinary) => {
    if (!isBinary) return
    const { uid, words } = decodeSubtitleMessage(data)
    subtitles.push(...words.map(({ text, isFinal }) => `${uid}: ${text}${isFinal ? ' ■' : ''}`))
  })
  await new Promise((resolve) => socket.once('open', resolve))
  const say = (message: object) => socket.send(JSON.stringify(message))
  say({ kind: 'caption', text: 'too early', isFinal: true })
  say({
    kind: 'join',
    token: body.token,
    channelId: body.channel_id,
    userId: Number(body.rtc_user_id),
    stay: 's',
    heard: 0,
  })
  const channel = { channel_id: body.channel_id }
  for (const name of ['invite_zorvi', 'start_real_time_stt_zorvi'])
    await service.post(`/api/rtc/${name}`, channel, ana)
  const status = await service.post(`/api/rtc/channel_status/${body.channel_id}`, {}, ana)
  expect(status).toMatchObject({
    is_member: 1,
    member_count: 2,
    members: [
      { user_id: '0', rtc_user_id: '1' },
      { username: 'Ana', rtc_user_id: body.rtc_user_id },
    ],
  })

  say({ kind: 'caption', text: 'Zorvi, tell us a joke', isFinal: true })
  await vi.waitFor(() => expect(subtitles.at(-1)).toMatch(/^1: Why did .* ■$/))
  expect(subtitles[0]).toBe(`${body.rtc_user_id}: Zorvi, tell us a joke ■`)
  // Somebody else was the last of a call that never began.
  await service.post('/api/rtc/stop_real_time_stt_zorvi', channel, ana)
  say({ kind: 'caption', text: 'Hello everybody, can you hear me?', isFinal: true })
  await vi.waitFor(() => expect(subtitles.at(-1)).toBe('1: Loud and clear, Ana! ■'))

  // Whoever has her phone is out, too.
  const isClosed = new Promise((resolve) => socket.once('close', resolve))
  const email = 'ana@zorvi.test'
  await service.post('/api/validation/code/send', { email, is_registry: false })
  const mail = `http://127.0.0.1:${service.port}/dev/verification-code?email=${email}`
  const { code: verification_code } = await (await fetch(mail)).json()
  await service.post('/api/auth/update_password', { email, verification_code, new_password: 'another-1' })
  expect(await isClosed).toBe(rejectedCloseCode)
})

test('a group reads who has begun a call, and nothing of whoever answers when it is over', async () => {
  const backend = new Backend(fastify(), new Store(), { skipsDelays: true })
  createDemoAccounts(backend)
  createDemoGroups(backend)
  let connect!: (wire: ClientConnection) => ConnectionHandler
  backend.sockets.serve = (_address, _options, onConnection) => {
    connect = onConnection
  }
  callRoutes(backend)
  const { id: channel_id, imId } = backend.groups.all()[0]!

  /** Somebody on their way into the call. */
  const come = async (userId: string) => {
    const account = backend.accounts.byId(userId)!
    const headers = { authorization: `Bearer ${backend.accounts.signIn(account)}` }
    const url = `/api/agora/generate_rtc_user_token/${imId}`
    const { token, rtc_user_id } = (await backend.app.inject({ url, headers })).json()
    const payload = { channel_id, rtc_user_id, operation_type: RtcOperation.created }
    return {
      report: () =>
        backend.app.inject({ method: 'POST', url: '/api/rtc/rtc_operation_log', headers, payload }),
      enter() {
        const { handleMessage, handleClose } = connect({
          send() {},
          close() {},
        } as Partial<ClientConnection> as ClientConnection)
        const place = { channelId: channel_id, userId: Number(rtc_user_id), stay: token, heard: 0 }
        handleMessage(JSON.stringify({ kind: 'join', token, ...place }))
        return () => handleClose(1000)
      },
    }
  }
  const told = () =>
    backend.messaging.allMessages().flatMap((message) => {
      const { key = '', variables } = backend.groupMessages.parsePayload(message).translation ?? {}
      return key.startsWith('voice_call') ? `${key} ${variables?.username ?? ''}`.trim() : []
    })

  const [ana, ben] = ['1000000001', '1000000002']
  const first = await come(ben)
  const hangUp = first.enter()
  await first.report()
  hangUp()
  ;(await come(ana)).enter()()
  expect(told()).toEqual(['voice_call_started Ben', 'voice_call_ended'])
  const second = await come(ben)
  await second.report()
  second.enter()
  expect(told()).toEqual(['voice_call_started Ben', 'voice_call_ended', 'voice_call_started Ben'])
})
