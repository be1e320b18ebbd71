/*
 * Tests calls from the HTTP routes down to the socket. The first test runs against a started
 * service with a real WebSocket and follows one user from the token to the forced disconnect. The
 * second replaces the socket router with a stub and calls the handlers directly, so that the order
 * of joining, reporting and hanging up is exact.
 */
import fastify from 'fastify'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { CallOperation } from '../../src/model/call/rtcEndpoints'
import { decodeSubtitleMessage } from '../../src/model/call/SubtitleMessage'
import { TestService } from '../../src/platform/im/testing/TestService'
import { rejectedCloseCode } from '../../src/platform/rtc/protocol'
import { createDemoAccounts } from '../accounts/demoAccounts'
import { Backend } from '../Backend'
import { createDemoGroups } from '../groups/demoGroups'
import { Store } from '../Store'
import type { ClientConnection, ConnectionHandler } from '../WebSocketRouter'
import { callRoutes } from './callRoutes'

/**
 * Started once for the file; the group created in `beforeAll` has Ana as its member and is used by
 * the first test only.
 */
const service = new TestService()
let accessToken = ''
let group: Record<string, string> = {}
beforeAll(async () => {
  await service.start()
  accessToken = await service.signIn('ana@zorvi.test')
  const request = { source: 2, is_pre_existing_artifact: false, cardinality: 1 }
  group = (await service.post('/api/group_chat/create_group', request, accessToken)) as Record<string, string>
})
afterAll(() => service.stop())

const requestToken = async (bearer: string) => {
  const url = `http://127.0.0.1:${service.port}/api/agora/generate_rtc_user_token/${group.third_chat_group_id}`
  const response = await fetch(url, { headers: { Authorization: `Bearer ${bearer}` } })
  return { status: response.status, body: await response.json() }
}

test('lets only members into a group’s call, sends subtitles for them and the assistant, and disconnects them when their password changes', async () => {
  // Ben is signed in but not in Ana's group, and gets the same status as for something that
  // doesn't exist.
  expect((await requestToken(await service.signIn('ben@zorvi.test'))).status).toBe(404)
  const { body } = await requestToken(accessToken)
  expect(body.channel_id).toBe(group.cooperation_group_id)

  const socket = new WebSocket(`ws://127.0.0.1:${service.port}/rtc`)
  const subtitles: string[] = []
  socket.on('message', (data: Buffer, isBinary) => {
    // Subtitles are the binary frames; text frames carry the JSON of the signaling protocol.
    if (!isBinary) return
    const { uid, words } = decodeSubtitleMessage(data)
    subtitles.push(...words.map(({ text, isFinal }) => `${uid}: ${text}${isFinal ? ' ■' : ''}`))
  })
  await new Promise((resolve) => socket.once('open', resolve))
  const sendMessage = (message: object) => socket.send(JSON.stringify(message))
  // Sent before the join, so it must be dropped. The check of `subtitles[0]` below would fail if
  // it came through.
  sendMessage({ kind: 'caption', text: 'too early', isFinal: true })
  sendMessage({
    kind: 'join',
    token: body.token,
    channelId: body.channel_id,
    userId: Number(body.rtc_user_id),
    stay: 's',
    heard: 0,
  })
  const channel = { channel_id: body.channel_id }
  for (const name of ['invite_zorvi', 'start_real_time_stt_zorvi'])
    await service.post(`/api/rtc/${name}`, channel, accessToken)
  const status = await service.post(`/api/rtc/channel_status/${body.channel_id}`, {}, accessToken)
  // The assistant comes first, with account id 0 and call number 1. The transcribers are in the
  // call too but aren't listed, hence 2 members.
  expect(status).toMatchObject({
    is_member: 1,
    member_count: 2,
    members: [
      { user_id: '0', rtc_user_id: '1' },
      { username: 'Ana', rtc_user_id: body.rtc_user_id },
    ],
  })

  sendMessage({ kind: 'caption', text: 'Zorvi, tell us a joke', isFinal: true })
  // Answers arrive on the socket some time after the caption, so the last subtitle is polled. The
  // square marks a final one, and the leading 1 is the assistant's number.
  await vi.waitFor(() => expect(subtitles.at(-1)).toMatch(/^1: Why did .* ■$/))
  expect(subtitles[0]).toBe(`${body.rtc_user_id}: Zorvi, tell us a joke ■`)
  // Has no effect as long as a user is in the call.
  await service.post('/api/rtc/stop_real_time_stt_zorvi', channel, accessToken)
  sendMessage({ kind: 'caption', text: 'Hello everybody, can you hear me?', isFinal: true })
  // An answer still comes, which shows that transcription is running: without the transcriber the
  // caption would have been dropped.
  await vi.waitFor(() => expect(subtitles.at(-1)).toBe('1: Loud and clear, Ana! ■'))

  // A new password also ends the call on devices that signed in with the old one.
  const closeCode = new Promise((resolve) => socket.once('close', resolve))
  const email = 'ana@zorvi.test'
  await service.post('/api/validation/code/send', { email, is_registry: false })
  // The development route reveals the code that would otherwise have to be read from an email.
  const url = `http://127.0.0.1:${service.port}/dev/verification-code?email=${email}`
  const { code: verification_code } = await (await fetch(url)).json()
  await service.post('/api/auth/update_password', { email, verification_code, new_password: 'another-1' })
  expect(await closeCode).toBe(rejectedCloseCode)
})

test('posts who started a call, but nothing if somebody answers after it has ended', async () => {
  const backend = new Backend(fastify(), new Store(), { skipsDelays: true })
  createDemoAccounts(backend)
  createDemoGroups(backend)
  // Assigned when `callRoutes` registers its socket handler through the stub below, so it can be
  // called only after that.
  let connect!: (connection: ClientConnection) => ConnectionHandler
  backend.sockets.serve = (_path, _options, onConnection) => {
    connect = onConnection
  }
  callRoutes(backend)
  const { id: channel_id, imId } = backend.groups.all()[0]!

  /** A user who has requested a token for the call, but hasn't joined yet. */
  const prepareToJoin = async (userId: string) => {
    const account = backend.accounts.byId(userId)!
    const headers = { authorization: `Bearer ${backend.accounts.signIn(account)}` }
    const url = `/api/agora/generate_rtc_user_token/${imId}`
    const { token, rtc_user_id } = (await backend.app.inject({ url, headers })).json()
    const payload = { channel_id, rtc_user_id, operation_type: CallOperation.created }
    return {
      reportStart: () =>
        backend.app.inject({ method: 'POST', url: '/api/rtc/rtc_operation_log', headers, payload }),
      join() {
        const { handleMessage, handleClose } = connect({
          send() {},
          close() {},
        } as Partial<ClientConnection> as ClientConnection)
        // The token doubles as the name of the stay, which makes each prepared join a new stay and
        // not a return to an earlier one.
        const participant = {
          channelId: channel_id,
          userId: Number(rtc_user_id),
          stay: token,
          heard: 0,
        }
        handleMessage(JSON.stringify({ kind: 'join', token, ...participant }))
        // 1000 is the code for hanging up, so the user leaves at once and the test needn't wait
        // for a reconnect timeout.
        return () => handleClose(1000)
      },
    }
  }
  const postedNotices = () =>
    backend.messaging.allMessages().flatMap((message) => {
      // Messages without a translation get an empty key and are skipped. The end notice has no
      // username, so `trim` leaves its bare key.
      const { key = '', variables } = backend.groupMessages.parsePayload(message).translation ?? {}
      return key.startsWith('voice_call') ? `${key} ${variables?.username ?? ''}`.trim() : []
    })

  const [ana, ben] = ['1000000001', '1000000002']
  const first = await prepareToJoin(ben)
  // Ben joins before his report arrives, so the start notice is posted by the report and not by
  // the join.
  const hangUp = first.join()
  await first.reportStart()
  hangUp()
  // Ana joins when the call is over, and hangs up at once.
  ;(await prepareToJoin(ana)).join()()
  // Ana's join opened a new call, but she never reported a start, so neither its beginning nor its
  // end adds a notice.
  expect(postedNotices()).toEqual(['voice_call_started Ben', 'voice_call_ended'])
  const second = await prepareToJoin(ben)
  // This time the report comes before the join, so the notice is posted when Ben joins.
  await second.reportStart()
  second.join()
  expect(postedNotices()).toEqual(['voice_call_started Ben', 'voice_call_ended', 'voice_call_started Ben'])
})
