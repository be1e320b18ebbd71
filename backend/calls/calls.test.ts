import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { readSubtitleMessage } from '../../src/model/call/SubtitleMessage'
import { TestService } from '../../src/platform/im/testing/TestService'
import { refused } from '../../src/platform/rtc/protocol'

const service = new TestService()
let ana = ''
let group: Record<string, string> = {}
beforeAll(async () => {
  await service.start()
  ana = await service.signIn('ana@zorvi.test')
  const question = { source: 2, is_pre_existing_artifact: false, cardinality: 1 }
  group = (await service.call('/api/group_chat/create_group', question, ana)) as Record<string, string>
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
    const { uid, words } = readSubtitleMessage(data)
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
    await service.call(`/api/rtc/${name}`, channel, ana)
  const status = await service.call(`/api/rtc/channel_status/${body.channel_id}`, {}, ana)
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
  await service.call('/api/rtc/stop_real_time_stt_zorvi', channel, ana)
  say({ kind: 'caption', text: 'Hello everybody, can you hear me?', isFinal: true })
  await vi.waitFor(() => expect(subtitles.at(-1)).toBe('1: Loud and clear, Ana! ■'))

  // Whoever has her phone is out, too.
  const isClosed = new Promise((resolve) => socket.once('close', resolve))
  const email = 'ana@zorvi.test'
  await service.call('/api/validation/code/send', { email, is_registry: false })
  const mail = `http://127.0.0.1:${service.port}/dev/verification-code?email=${email}`
  const { code: verification_code } = await (await fetch(mail)).json()
  await service.call('/api/auth/update_password', { email, verification_code, new_password: 'another-1' })
  expect(await isClosed).toBe(refused)
})
