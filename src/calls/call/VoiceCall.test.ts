// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { snackBar } from '../../core/feedback/SnackBar'
import { navigator } from '../../core/navigator/Navigator'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { openTestAgora, testConversation } from '../../im/testing/openTestAgora'
import { S } from '../../l10n/S'
import {
  addAssistantToCall,
  getCallToken,
  getChannelStatus,
  getUserByRtcId,
  logCallOperation,
  startTranscription,
  stopTranscription,
} from '../../model/call/rtcEndpoints'
import type { GroupChat } from '../../model/group/GroupChat'
import type { ImMessage } from '../../platform/im/ImClient'
import type { VoiceChannelTarget, VoiceEvents, VoiceService } from '../../platform/rtc/VoiceChannel'
import { transcriptionFailedDialog } from '../callDialogs'
import { VoiceCall } from './VoiceCall'

/** Records what the call does, without any connection. */
class FakeVoiceService implements VoiceService {
  target: VoiceChannelTarget | undefined
  events!: VoiceEvents
  isMuted = false
  hasLeft = false
  lastWords: Promise<void> | undefined
  /**
   * Resolved by default, so joining succeeds at once. A test that needs a call stuck halfway puts
   * a pending promise here before the call joins.
   */
  joining = Promise.resolve()

  open(target: VoiceChannelTarget, events: VoiceEvents) {
    // Keeps the call's event handlers, so that a test can play the voice service and report
    // members, microphone changes or a disconnection by hand.
    Object.assign(this, { target, events })
    return {
      microphone: {} as MediaStreamTrack,
      lastSoundAt: 0,
      join: () => this.joining,
      leave: (lastWords?: Promise<void>) => {
        // `lastWords` stays undefined if the call leaves without handing over a promise, which
        // tells hanging up apart from other ways of leaving.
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
/** Sent messages arrive when this resolves. */
let delivery: Promise<void>
let requests: ReturnType<typeof fakeBackend>
const zorvi = { user_id: '0', username: 'Zorvi', rtc_user_id: '1' }
/**
 * Undefined makes the back end answer without a member list, as if the members were unknown.
 */
let presentMembers: object[] | undefined
/**
 * May return a promise, so that a test can leave while the token is still on its way.
 */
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
  // Records the message before waiting for `delivery`, so `sentSignals` also contains messages
  // that haven't arrived yet.
  vi.spyOn(client, 'send').mockImplementation(async (message) => {
    sentSignals.push(message)
    await delivery
    return message
  })
  // The channel id contains the group id, so the logged operations show which call they belong to.
  createToken = (groupId) => ({ token: 't', channel_id: `channel of ${groupId}`, rtc_user_id: '1001' })
  presentMembers = [zorvi, { user_id: '2002', username: 'Ben', rtc_user_id: '1002' }]
  // The handlers read the variables above when a request comes in. A test can therefore change the
  // answers after this setup, even in the middle of a call.
  requests = fakeBackend(
    [getCallToken, ({ group_id }) => createToken(group_id)],
    [logCallOperation, () => ({})],
    [addAssistantToCall, () => ({})],
    [startTranscription, () => ({})],
    [stopTranscription, () => ({})],
    [getUserByRtcId, () => ({ status: 200, user: { username: 'Ben' } })],
    [getChannelStatus, () => ({ members: presentMembers })],
  )
})

/**
 * Lets pending promise chains finish. It waits on a real timer, so tests with fake timers have to
 * advance the clock instead, or this would never resolve.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 5))
/** Logged operations with their channels: 101 created, 102 cancelled, 103 joined, 104 left. See `CallOperation`. */
const loggedOperations = () =>
  requests.flatMap(([, request]) => {
    // Requests without an operation type, such as the one for the token, become an empty array,
    // which `flatMap` drops.
    const { operation_type, channel_id } = request as Record<string, unknown>
    return operation_type ? `${operation_type} ${channel_id}` : []
  })
const signalSummaries = () => sentSignals.map(({ body, to }) => `${body.event} ${to}`)

test('the caller invites the assistant, rings the others after joining, and cancels the call when leaving last', async () => {
  const voice = new FakeVoiceService()
  const call = new VoiceCall({ group, targets: ['2002'] }, voice)
  await call.join()
  await settle()
  // The back end sends the user's id as the string "1001", but the voice service gets a number.
  expect(voice.target).toEqual({ token: 't', channelId: 'channel of im1', userId: 1001 })
  // The invitation names the group, but its token and channel id are empty.
  expect(JSON.parse(sentSignals[0]!.body.params.app_customexts!)).toMatchObject({
    third_chat_group_id: 'im1',
    content_type: 4,
    rtc: { token: '', channelId: '', groupId: 'im1', thirdId: 'im1', groupName: 'Lisbon', targets: ['2002'] },
  })
  // 2 and 3 don't show up in the list below, because `CallMembers.add` skips the transcription
  // service. With three members left, the user comes second, after the assistant.
  for (const rtcUserId of [1, 2, 3, 1002]) voice.events.memberJoined(rtcUserId)
  await settle()
  expect(call.members.sortedMembers.map(({ rtcUserId }) => rtcUserId)).toEqual([1, 1001, 1002])
  // The assistant is shown under the group's name for it, not as "Zorvi".
  expect(call.members.sortedMembers.map(({ username }) => username)).toEqual(['Captain', 'Ben', 'Ben'])

  // The fake back end goes on listing Ben as present, so the cancellation below follows from this
  // event and not from the member list.
  voice.events.memberLeft(1002)
  await call.leave()
  expect(loggedOperations().map((text) => text.slice(0, 3))).toEqual(['101', '103', '104', '102'])
  expect(signalSummaries()).toEqual(['rtc_group_invite im1', 'rtc_group_cancel im1'])
})

test('hanging up before being connected doesn’t cancel a call that another member has joined', async () => {
  const voice = new FakeVoiceService()
  // Never resolves, so the call stays in the joining phase and the voice service reports no
  // members.
  voice.joining = new Promise(() => {})
  const call = new VoiceCall({ group, targets: ['2002'] }, voice)
  void call.join()
  await settle()
  // Ben is known only to the back end here. The call has to take him into account although no
  // `memberJoined` event has arrived.
  presentMembers = [{ user_id: '2002', username: 'Ben', rtc_user_id: '1002' }]
  await call.hangUp()
  expect([signalSummaries(), loggedOperations()]).toEqual([[], ['101 channel of im1']])
})

const inviter = { name: 'Ben', avatarUrl: '' }
// Only someone who answers an invitation finds the call ended. An unknown member list must not
// count as empty, and a user without an inviter may stay alone with the assistant.
test.each([
  ['answering a call in which only the assistant is left', { inviter }, [zorvi], true],
  ['answering a call whose members can’t be loaded', { inviter }, undefined, false],
  ['rejoining one’s own call', {}, [zorvi], false],
])('%s ends it: $3', async (_, origin, members, isEnded) => {
  const show = vi.spyOn(snackBar, 'show').mockReturnValue(undefined)
  presentMembers = members
  const call = new VoiceCall({ group, ...origin }, new FakeVoiceService())
  await call.join()
  await settle()
  expect([call.hasUserLeft, show.mock.lastCall?.[0].text === S.current.voiceCallEnded]).toEqual([
    isEnded,
    isEnded,
  ])
  await call.leave()
  // The spy keeps its calls between the cases. Without this, the message from the first case would
  // still be the last call in the next ones.
  show.mockClear()
})

test('leaves a minute after the last other member, unless one comes back, but waits for the first one', async () => {
  vi.useFakeTimers()
  const show = vi.spyOn(snackBar, 'show').mockReturnValue(undefined)
  const voice = new FakeVoiceService()
  const call = new VoiceCall({ group, targets: ['2002'] }, voice)
  await call.join()
  voice.events.memberJoined(1)
  // Ten minutes with nobody but the assistant don't end the call, because the countdown needs
  // another member to have been there first.
  await vi.advanceTimersByTimeAsync(600_000)
  for (const _ of ['leaves', 'leaves again']) {
    expect(call.state).toBe('in')
    voice.events.memberJoined(1002)
    await vi.advanceTimersByTimeAsync(50_000)
    voice.events.memberLeft(1002)
    // 50 s alone is less than a minute, and the second round starts with Ben's return, which stops
    // the countdown. After the last round, 50 + 11 = 61 s exceed the limit.
    await vi.advanceTimersByTimeAsync(50_000)
  }
  expect(call.state).toBe('in')
  await vi.advanceTimersByTimeAsync(11_000)
  expect([call.state, show.mock.lastCall?.[0].text]).toEqual(['over', S.current.voiceCallEnded])
  vi.useRealTimers()
})

test('leaving doesn’t cancel a call that others are still in', async () => {
  const voice = new FakeVoiceService()
  const call = new VoiceCall({ group }, voice)
  await call.join()
  for (const rtcUserId of [1, 1002]) voice.events.memberJoined(rtcUserId)
  await settle()
  await call.leave()
  // Without targets no 101 is logged. With Ben still present, there is neither a 102 nor a cancel
  // signal.
  expect([call.state, loggedOperations(), signalSummaries()]).toEqual([
    'over',
    ['103 channel of im1', '104 channel of im1'],
    [],
  ])
})

test('leaving a call cancels only that call, even if another one has started', async () => {
  const [first, second] = [
    new VoiceCall({ group }, new FakeVoiceService()),
    new VoiceCall({ group: otherGroup }, new FakeVoiceService()),
  ]
  await first.join()
  // Not awaited, so that the second call starts while the first is still leaving. Each has to use
  // its own channel id to the end.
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

test('leaving a call doesn’t cancel a new call to the same group', async () => {
  const [first, second] = [1, 2].map(
    () => new VoiceCall({ group, targets: ['2002'] }, new FakeVoiceService()),
  )
  await first!.join()
  let deliver = () => {}
  // Leaving waits for this promise, which stands for the last words. Holding it back lets the
  // second call join before the first gets to its cancellation.
  const leaving = first!.leave(
    new Promise((resolve) => {
      deliver = resolve
    }),
  )
  await second!.join()
  deliver()
  await leaving
  // Both calls signal to the same group, so a late cancellation by the first would reach the
  // members whom the second has just invited.
  expect(signalSummaries()).toEqual(['rtc_group_invite im1', 'rtc_group_invite im1'])
})

test.each(['the token', 'the channel'])(
  'leaving while waiting for %s keeps the user from joining',
  async (awaited) => {
    const voice = new FakeVoiceService()
    let respond = () => {}
    const blocked = new Promise<void>((resolve) => {
      respond = resolve
    })
    // Blocks one of the two steps of joining. In the first case no channel has been opened yet, so
    // there is none to leave, as `hasLeft` confirms below.
    if (awaited === 'the channel') voice.joining = blocked
    else createToken = () => blocked.then(() => ({ token: 't', channel_id: 'c', rtc_user_id: '1001' }))
    const call = new VoiceCall({ group, targets: ['2002'] }, voice)
    const joining = call.join()
    await settle()
    void call.leave()
    respond()
    await joining
    await settle()
    expect([call.state, voice.hasLeft]).toEqual(['over', awaited === 'the channel'])
    expect(signalSummaries()).not.toContain('rtc_group_invite im1')
    expect(loggedOperations()).not.toContain('103 channel of im1')
  },
)

test.each([
  ['the back end rejects the request', () => new ErrorResponse(404)],
  [
    'the back end returns an invalid id for the user',
    () => ({ token: 't', channel_id: 'c', rtc_user_id: 'x' }),
  ],
])('shows an error and ends the call if %s', async (_, respond) => {
  // Also forgets the calls of earlier tests, because the message is expected exactly once.
  const show = vi.spyOn(snackBar, 'show').mockReset()
  createToken = respond
  const call = new VoiceCall({ group }, new FakeVoiceService())
  await call.join()
  expect(call.hasUserLeft).toBe(true)
  expect(show).toHaveBeenCalledOnce()
})

test('a full call shows an error and isn’t cancelled', async () => {
  const show = vi.spyOn(snackBar, 'show').mockReturnValue(undefined)
  const voice = new FakeVoiceService()
  voice.joining = new Promise(() => {})
  const call = new VoiceCall({ group, targets: ['2002'] }, voice)
  void call.join()
  await settle()
  // Arrives while `join` is still pending. The others are in the call, so the user's side ends
  // without an invitation or a cancellation.
  voice.events.disconnected('full')
  await settle()
  expect([call.state, show.mock.lastCall?.[0].text]).toEqual(['over', S.current.voiceCallIsFull(16)])
  expect([signalSummaries(), loggedOperations()]).toEqual([[], ['101 channel of im1']])
})

test('the microphone stays muted after joining, and after it was lost and comes back', async () => {
  const voice = new FakeVoiceService()
  const call = new VoiceCall({ group, targets: [] }, voice)
  const joining = call.join()
  // Mutes while the call is still joining. The choice must survive both the join and the
  // microphone becoming available.
  await call.toggleMicrophone()
  await joining
  await settle()
  voice.events.microphoneChanged(true)
  expect([call.isMuted, voice.isMuted]).toEqual([true, true])

  await call.toggleMicrophone()
  // The user is unmuted when the microphone disappears. Its return must not put them on air again
  // without their doing, so the call stays muted until the next toggle.
  voice.events.microphoneChanged(false)
  voice.events.microphoneChanged(true)
  expect([call.isMuted, voice.isMuted]).toEqual([true, true])
})

test('starts speech recognition only after joining, even if the microphone is already on', async () => {
  const start = vi.fn()
  vi.stubGlobal(
    'webkitSpeechRecognition',
    class {
      /**
       * The right-hand side is the mock outside the class, so all recognizer instances share one
       * call count.
       */
      start = start
      abort() {}
    },
  )
  const voice = new FakeVoiceService()
  let finishJoining = () => {}
  voice.joining = new Promise((resolve) => {
    finishJoining = resolve
  })
  const call = new VoiceCall({ group }, voice)
  const joining = call.join()
  await settle()
  voice.events.microphoneChanged(true)
  // Two toggles leave the microphone on. Unmuting is a moment at which recognition could start,
  // but it has to wait for the join.
  for (const _ of ['mutes', 'unmutes']) await call.toggleMicrophone()
  expect(start).not.toHaveBeenCalled()
  finishJoining()
  await joining
  expect(start).toHaveBeenCalledOnce()
  await call.leave()
  vi.unstubAllGlobals()
})

test.each([
  ['hangs up', (call: VoiceCall) => call.hangUp(), ['See you']],
  ['signs out', (call: VoiceCall) => call.leave(), []],
  [
    'is removed from the call',
    (_: VoiceCall, voice: FakeVoiceService) => voice.events.disconnected('sentAway'),
    [],
  ],
])('when the user %s, the last words sent to the chat are $2', async (_, endCall, sentTexts) => {
  let emitResult = (_: object) => {}
  class Recognition {
    start() {
      // Picks up the handler when recognition starts, so `onresult` has to be set on the instance
      // before `start` is called.
      emitResult = (this as unknown as { onresult: typeof emitResult }).onresult
    }
    abort() {}
  }
  vi.stubGlobal('webkitSpeechRecognition', Recognition)
  const voice = new FakeVoiceService()
  const call = new VoiceCall({ group }, voice)
  await call.join()
  voice.events.microphoneChanged(true)
  // The words haven't been sent at this point. Hanging up has to send them right away, whereas the
  // other two endings discard them.
  emitResult({ results: [[{ transcript: 'See you' }]] })
  let deliver = () => {}
  // Replaces the resolved promise from the setup, so that the chat message is on its way but
  // doesn't arrive until `deliver` is called.
  delivery = new Promise((resolve) => {
    deliver = resolve
  })
  const ending = endCall(call, voice)
  await settle()
  // The back end is told about the end after the last words have arrived.
  const hasLastWords = sentTexts.length > 0
  // With last words under way, the 104 must still be missing. Without any, nothing holds it back
  // and it has already been logged.
  const isEndLogged = loggedOperations().includes('104 channel of im1')
  expect([voice.lastWords !== undefined, isEndLogged]).toEqual([hasLastWords, !hasLastWords])
  deliver()
  await ending
  // Leaves out call signals such as a cancellation, which pass through the same `send`.
  const messages = sentSignals.filter(({ body }) => body.event === 'group_chat')
  expect(messages.map(({ body }) => JSON.parse(body.params.app_customexts!).content)).toEqual(sentTexts)
  vi.unstubAllGlobals()
})

test('tries to start the transcription five times, then asks the user', async () => {
  vi.useFakeTimers()
  void navigator.push({ name: '/', kind: 'page', render: () => null })
  let attempts = 0
  fakeBackend(
    [getCallToken, ({ group_id }) => createToken(group_id)],
    [logCallOperation, () => ({})],
    [startTranscription, () => new ErrorResponse(503, { attempts: ++attempts })],
  )
  const call = new VoiceCall({ group, targets: ['2002'] }, new FakeVoiceService())
  await call.join()
  // Attempts are 5 s apart, at 0, 5, 10, 15 and 20 s. Just before 20 s there have been four, and
  // the fifth failure opens the dialog.
  await vi.advanceTimersByTimeAsync(19_900)
  expect([attempts, transcriptionFailedDialog.isOpen]).toEqual([4, false])
  await vi.advanceTimersByTimeAsync(200)
  expect([attempts, transcriptionFailedDialog.isOpen]).toEqual([5, true])
  // Answers the dialog with a retry. The sixth attempt follows at once, and four more within the
  // next 20 s make ten, after which the dialog opens again.
  navigator.pop(true)
  await vi.advanceTimersByTimeAsync(100)
  expect([attempts, call.hasUserLeft]).toEqual([6, false])
  await vi.advanceTimersByTimeAsync(20_000)
  expect([attempts, transcriptionFailedDialog.isOpen]).toEqual([10, true])
  // Has to close the open dialog as well, and closing it must not count as a retry: the number of
  // attempts stays at ten.
  await call.leave()
  await vi.advanceTimersByTimeAsync(60_000)
  expect([attempts, transcriptionFailedDialog.isOpen]).toEqual([10, false])
  vi.useRealTimers()
})
