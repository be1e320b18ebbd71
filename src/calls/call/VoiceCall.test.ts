// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { snackBar } from '../../core/feedback/SnackBar'
import { navigator } from '../../core/navigator/Navigator'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { openTestAgora, testConversation } from '../../im/testing/openTestAgora'
import { S } from '../../l10n/S'
import {
  generateRtcUserToken,
  getChannelStatus,
  getRtcUser,
  inviteZorvi,
  logRtcOperation,
  startTranscription,
  stopTranscription,
} from '../../model/call/rtcCalls'
import type { GroupChat } from '../../model/group/GroupChat'
import type { ImMessage } from '../../platform/im/ImClient'
import type { VoiceChannelTarget, VoiceEvents, VoiceService } from '../../platform/rtc/VoiceChannel'
import { transcriptionFailedDialog } from '../callDialogs'
import { VoiceCall } from './VoiceCall'

/** A voice service without voices. */
class FakeVoiceService implements VoiceService {
  place: VoiceChannelTarget | undefined
  events!: VoiceEvents
  isMuted = false
  hasLeft = false
  lastWords: Promise<void> | undefined
  joining = Promise.resolve()

  open(place: VoiceChannelTarget, events: VoiceEvents) {
    Object.assign(this, { place, events })
    return {
      microphone: undefined,
      lastSoundAt: 0,
      join: () => this.joining,
      leave: (lastWords?: Promise<void>) => {
        Object.assign(this, { hasLeft: true, lastWords })
      },
      setMuted: async (isMuted: boolean) => {
        this.isMuted = isMuted
        return true
      },
      sendCaption() {},
    }
  }
}

let group: GroupChat
let otherGroup: GroupChat
let sentSignals: ImMessage[]
/** Until then nothing that is sent arrives. */
let delivery: Promise<void>
let requests: ReturnType<typeof fakeBackend>
const zorvi = { user_id: '0', username: 'Zorvi', rtc_user_id: '1' }
let presentMembers: object[] | undefined
let createToken: (groupId: string) => object | Promise<object>

beforeEach(async () => {
  await S.load('en')
  const { agora, client } = await openTestAgora([testConversation('im1'), testConversation('im2')])
  group = agora.getGroup('im1')
  group.name = 'Lisbon'
  group.assistantName = 'Captain'
  otherGroup = agora.getGroup('im2')
  sentSignals = []
  delivery = Promise.resolve()
  client.isConnected = true
  vi.spyOn(client, 'send').mockImplementation(async (message) => {
    sentSignals.push(message)
    await delivery
    return message
  })
  createToken = (groupId) => ({ token: 't', channel_id: `channel of ${groupId}`, rtc_user_id: '1001' })
  presentMembers = [zorvi, { user_id: '2002', username: 'Ben', rtc_user_id: '1002' }]
  requests = fakeBackend(
    [generateRtcUserToken, ({ group_id }) => createToken(group_id)],
    [logRtcOperation, () => ({})],
    [inviteZorvi, () => ({})],
    [startTranscription, () => ({})],
    [stopTranscription, () => ({})],
    [getRtcUser, () => ({ status: 200, user: { username: 'Ben' } })],
    [getChannelStatus, () => ({ members: presentMembers })],
  )
})

const settle = () => new Promise((resolve) => setTimeout(resolve, 5))
/** What the back end has been told to happen, with the channel. */
const loggedOperations = () =>
  requests.flatMap(([, question]) => {
    const { operation_type, channel_id } = question as Record<string, unknown>
    return operation_type ? `${operation_type} ${channel_id}` : []
  })
const signalSummaries = () => sentSignals.map(({ body, to }) => `${body.event} ${to}`)

test('whoever calls brings the assistant, rings the others once in, and calls it off when nobody is left', async () => {
  const voice = new FakeVoiceService()
  const call = new VoiceCall({ group, targets: ['2002'] }, voice)
  await call.join()
  await settle()
  expect(voice.place).toEqual({ token: 't', channelId: 'channel of im1', userId: 1001 })
  expect(JSON.parse(sentSignals[0]!.body.params.app_customexts!)).toMatchObject({
    third_chat_group_id: 'im1',
    content_type: 4,
    rtc: { token: '', channelId: '', groupId: 'im1', thirdId: 'im1', groupName: 'Lisbon', targets: ['2002'] },
  })
  for (const number of [1, 2, 3, 1002]) voice.events.memberJoined(number)
  await settle()
  expect(call.members.sortedMembers.map(({ rtcUserId }) => rtcUserId)).toEqual([1, 1001, 1002])
  expect(call.members.sortedMembers.map(({ username }) => username)).toEqual(['Captain', 'Ben', 'Ben'])

  voice.events.memberLeft(1002)
  await call.leave()
  expect(loggedOperations().map((text) => text.slice(0, 3))).toEqual(['101', '103', '104', '102'])
  expect(signalSummaries()).toEqual(['rtc_group_invite im1', 'rtc_group_cancel im1'])
})

test('whoever wants to call people who talk already, and hangs up before being connected, calls nothing off', async () => {
  const voice = new FakeVoiceService()
  voice.joining = new Promise(() => {})
  const call = new VoiceCall({ group, targets: ['2002'] }, voice)
  void call.join()
  await settle()
  presentMembers = [{ user_id: '2002', username: 'Ben', rtc_user_id: '1002' }]
  await call.hangUp()
  expect([signalSummaries(), loggedOperations()]).toEqual([[], ['101 channel of im1']])
})

const inviter = { name: 'Ben', avatarUrl: '' }
test.each([
  ['who answers, and finds nobody but the assistant', { inviter }, [zorvi], true],
  ['who answers, and nobody can say who is there', { inviter }, undefined, false],
  ['who comes back to their own call', {}, [zorvi], false],
])('%s', async (_, origin, members, isEnded) => {
  const show = vi.spyOn(snackBar, 'show').mockReturnValue(undefined)
  presentMembers = members
  const call = new VoiceCall({ group, ...origin }, new FakeVoiceService())
  await call.join()
  await settle()
  expect([call.isOver, show.mock.lastCall?.[0].text === S.current.voiceCallEnded]).toEqual([isEnded, isEnded])
  await call.leave()
  show.mockClear()
})

test('while others talk on, nothing is called off', async () => {
  const voice = new FakeVoiceService()
  const call = new VoiceCall({ group }, voice)
  await call.join()
  for (const number of [1, 1002]) voice.events.memberJoined(number)
  await settle()
  await call.leave()
  expect([call.state, loggedOperations(), signalSummaries()]).toEqual([
    'over',
    ['103 channel of im1', '104 channel of im1'],
    [],
  ])
})

test('the end of a call stays its own when another has begun', async () => {
  const [first, second] = [
    new VoiceCall({ group }, new FakeVoiceService()),
    new VoiceCall({ group: otherGroup }, new FakeVoiceService()),
  ]
  await first.join()
  const leaving = first.leave()
  await second.join()
  await leaving
  expect(loggedOperations().filter((text) => /^10[24]/.test(text))).toEqual([
    '104 channel of im1',
    '102 channel of im1',
  ])
  expect(signalSummaries()).toEqual(['rtc_group_cancel im1'])
  expect(second.members.sortedMembers).toHaveLength(1)
})

test('whoever calls the same group again at once goes on ringing', async () => {
  const [first, second] = [1, 2].map(
    () => new VoiceCall({ group, targets: ['2002'] }, new FakeVoiceService()),
  )
  await first!.join()
  let deliver = () => {}
  const leaving = first!.leave(
    new Promise((resolve) => {
      deliver = resolve
    }),
  )
  await second!.join()
  deliver()
  await leaving
  expect(signalSummaries()).toEqual(['rtc_group_invite im1', 'rtc_group_invite im1'])
})

test.each(['the token', 'the channel'])('who leaves while %s is awaited never comes in', async (awaited) => {
  const voice = new FakeVoiceService()
  let answer = () => {}
  const held = new Promise<void>((resolve) => {
    answer = resolve
  })
  if (awaited === 'the channel') voice.joining = held
  else createToken = () => held.then(() => ({ token: 't', channel_id: 'c', rtc_user_id: '1001' }))
  const call = new VoiceCall({ group, targets: ['2002'] }, voice)
  const joining = call.join()
  await settle()
  void call.leave()
  answer()
  await joining
  await settle()
  expect([call.state, voice.hasLeft]).toEqual(['over', awaited === 'the channel'])
  expect(signalSummaries()).not.toContain('rtc_group_invite im1')
  expect(loggedOperations()).not.toContain('103 channel of im1')
})

test.each([
  ['the back end refuses', () => new ErrorResponse(404)],
  ['the back end has no number for the user', () => ({ token: 't', channel_id: 'c', rtc_user_id: 'x' })],
])('a call that can not begin says so and is over: %s', async (_, answer) => {
  const show = vi.spyOn(snackBar, 'show').mockReset()
  createToken = answer
  const call = new VoiceCall({ group }, new FakeVoiceService())
  await call.join()
  expect(call.isOver).toBe(true)
  expect(show).toHaveBeenCalledOnce()
})

test('who finds no room hears that the call is full, and calls nothing off', async () => {
  const show = vi.spyOn(snackBar, 'show').mockReturnValue(undefined)
  const voice = new FakeVoiceService()
  voice.joining = new Promise(() => {})
  const call = new VoiceCall({ group, targets: ['2002'] }, voice)
  void call.join()
  await settle()
  voice.events.disconnected('full')
  await settle()
  expect([call.state, show.mock.lastCall?.[0].text]).toEqual(['over', S.current.voiceCallIsFull(16)])
  expect([signalSummaries(), loggedOperations()]).toEqual([[], ['101 channel of im1']])
})

test('a microphone that was muted stays so, whatever happens around it', async () => {
  const voice = new FakeVoiceService()
  const call = new VoiceCall({ group, targets: [] }, voice)
  const joining = call.join()
  await call.toggleMicrophone()
  await joining
  await settle()
  voice.events.microphoneChanged(true)
  expect([call.isMuted, voice.isMuted]).toEqual([true, true])

  await call.toggleMicrophone()
  voice.events.microphoneChanged(false)
  voice.events.microphoneChanged(true)
  expect([call.isMuted, voice.isMuted]).toEqual([true, true])
})

test.each([
  ['hangs up', (call: VoiceCall) => call.hangUp(), ['See you']],
  ['signs out', (call: VoiceCall) => call.leave(), []],
  ['is sent away', (_: VoiceCall, voice: FakeVoiceService) => voice.events.disconnected('sentAway'), []],
])('the last words of who %s', async (_, end, written) => {
  let hear = (_: object) => {}
  class Recognition {
    start() {
      hear = (this as unknown as { onresult: typeof hear }).onresult
    }
    abort() {}
  }
  vi.stubGlobal('webkitSpeechRecognition', Recognition)
  const voice = new FakeVoiceService()
  const call = new VoiceCall({ group }, voice)
  await call.join()
  voice.events.microphoneChanged(true)
  hear({ results: [[{ transcript: 'See you' }]] })
  let deliver = () => {}
  delivery = new Promise((resolve) => {
    deliver = resolve
  })
  const ending = end(call, voice)
  await settle()
  // Nobody hears of the end before them.
  const isWaiting = written.length > 0
  const isKnown = loggedOperations().includes('104 channel of im1')
  expect([voice.lastWords !== undefined, isKnown]).toEqual([isWaiting, !isWaiting])
  deliver()
  await ending
  const messages = sentSignals.filter(({ body }) => body.event === 'group_chat')
  expect(messages.map(({ body }) => JSON.parse(body.params.app_customexts!).content)).toEqual(written)
  vi.unstubAllGlobals()
})

test('writing along is tried five times, and then the user decides', async () => {
  vi.useFakeTimers()
  void navigator.push({ name: '/', kind: 'page', render: () => null })
  let attempts = 0
  fakeBackend(
    [generateRtcUserToken, ({ group_id }) => createToken(group_id)],
    [logRtcOperation, () => ({})],
    [startTranscription, () => new ErrorResponse(503, { attempts: ++attempts })],
  )
  const call = new VoiceCall({ group, targets: ['2002'] }, new FakeVoiceService())
  await call.join()
  await vi.advanceTimersByTimeAsync(19_900)
  expect([attempts, transcriptionFailedDialog.isOpen]).toEqual([4, false])
  await vi.advanceTimersByTimeAsync(200)
  expect([attempts, transcriptionFailedDialog.isOpen]).toEqual([5, true])
  navigator.pop(true)
  await vi.advanceTimersByTimeAsync(100)
  expect([attempts, call.isOver]).toEqual([6, false])
  await vi.advanceTimersByTimeAsync(20_000)
  expect([attempts, transcriptionFailedDialog.isOpen]).toEqual([10, true])
  await call.leave()
  await vi.advanceTimersByTimeAsync(60_000)
  expect([attempts, transcriptionFailedDialog.isOpen]).toEqual([10, false])
  vi.useRealTimers()
})
