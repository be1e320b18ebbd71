/*
 * Drives AsrUtils with a fake recognizer, network, voice channel and message sender, which are
 * rebuilt for each test. The fakes store their callbacks in shared variables: tests speak through
 * `emitEvent` and switch networks through `emitNetworkChange`. They read the effects from
 * `startCount`, `isStopped` and `sentMessages`. Delays pass only when a test advances the faked
 * time.
 */
import { runInAction } from 'mobx'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { locator } from '../../core/ServiceLocator'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { GroupMessaging } from '../../model/message/GroupMessaging'
import type { ConnectionKind } from '../../platform/connectivity/Connectivity'
import type { VoiceChannel } from '../../platform/rtc/VoiceChannel'
import type { SpeechEvent } from '../../platform/speech/SpeechRecognizer'
import { SpeechToTextUtils } from '../../voice/SpeechToTextUtils'
import { SpeechRecognizers } from '../../voice/speech/SpeechRecognizers'
import { AsrUtils } from './AsrUtils'

let startCount: number
let isStopped: boolean
let emitEvent: (event: SpeechEvent) => void
let sentMessages: Record<string, unknown>[]
let emitNetworkChange: (kinds: ConnectionKind[]) => void
let simulateMicrophoneSound: () => void
let asr: AsrUtils

beforeEach(() => {
  vi.useFakeTimers()
  signInTestUser('1001')
  startCount = 0
  sentMessages = []
  locator.delete(GroupMessaging)
  locator.put(
    GroupMessaging,
    () =>
      ({
        sendTextMessageMap: async (_: string, message: Record<string, unknown>) => sentMessages.push(message),
      }) as unknown as GroupMessaging,
  )
  const recognizer = {
    isAvailable: true,
    start(_: string, onEvent: typeof emitEvent) {
      startCount++
      isStopped = false
      // Replaced with each start, so events reach the latest session.
      emitEvent = onEvent
      return {
        stop() {
          isStopped = true
        },
        abort() {},
      }
    },
  }
  const connectivity = {
    current: async (): Promise<ConnectionKind[]> => ['wifi'],
    watch(listener: typeof emitNetworkChange) {
      emitNetworkChange = listener
      return () => {}
    },
  }
  const channel = { microphone: undefined, lastSoundAt: 0, sendCaption() {} }
  simulateMicrophoneSound = () => {
    // Marks the microphone as heard right now. Advancing the time without calling this again makes
    // it count as silent.
    channel.lastSoundAt = performance.now()
  }
  simulateMicrophoneSound()
  asr = new AsrUtils(
    'im1',
    () => channel as unknown as VoiceChannel,
    new SpeechRecognizers([recognizer]),
    connectivity,
  )
  // This first start makes `startCount` 1 before each test, so 2 means one restart.
  asr.start()
})
afterEach(() => {
  asr.dispose()
  vi.useRealTimers()
})

const recognize = (text: string) => emitEvent({ event: 'recognized', text })

test('sends a sentence to the chat, unless another one follows within a second or the microphone is turned off', () => {
  // "First" is superseded after 500 ms. "Second" is followed by a full second of silence and is
  // sent. "Third" is still waiting when `stop` discards it.
  recognize('First')
  vi.advanceTimersByTime(500)
  recognize('Second')
  vi.advanceTimersByTime(1000)
  recognize('Third')
  asr.stop()
  vi.advanceTimersByTime(2000)
  expect(sentMessages).toMatchObject([
    {
      content: 'Second',
      content_type: 3,
      message_type: 1,
      inputType: 1,
      third_chat_group_id: 'im1',
      attachments: [{ attachment_url: '', attachment_type: 2, duration_in_seconds: 0 }],
    },
  ])
})

test('sends the last words immediately when the user hangs up, even an unfinished sentence', () => {
  recognize('I have to go.')
  emitEvent({ event: 'recognizing', text: 'Bye, see' })
  asr.sendRecognizedSpeech()
  asr.dispose()
  // Shows that no leftover timer sends the same words again after `dispose`.
  vi.advanceTimersByTime(2000)
  expect(sentMessages.map(({ content }) => content)).toEqual(['I have to go.', 'Bye, see'])
})

test('restarts after a pause in speech, and after up to five network changes until something is recognized', () => {
  emitEvent({ event: 'sessionStopped' })
  expect(startCount).toBe(2)
  const change = (kind: ConnectionKind) => {
    emitNetworkChange([kind])
    // The restart follows a network change with a delay, which this covers.
    vi.advanceTimersByTime(1000)
  }
  // Phones fire the event even if only the speed of the same network has changed.
  change('wifi')
  // Moving between wifi and ethernet doesn't restart either, so the count stays at 2.
  change('ethernet')
  expect(startCount).toBe(2)
  change('mobile')
  change('mobile')
  expect(startCount).toBe(3)
  // The change to mobile above was the first of five restarts. Four of these six changes complete
  // them, 3 + 4 = 7, and the last two are ignored until the next recognized text resets the limit.
  for (let time = 0; time < 3; time++) for (const kind of ['wifi', 'mobile'] as const) change(kind)
  expect(startCount).toBe(7)
  emitEvent({ event: 'recognizing', text: 'I' })
  change('wifi')
  expect(startCount).toBe(8)
})

test('retries with increasing delays while offline, and restarts as soon as the network is back', () => {
  emitNetworkChange(['none'])
  for (let time = 0; time < 60; time++) {
    // Without a pending timer no retry is scheduled, which means that the recognizer has been
    // started again. It fails once more, as it would offline.
    if (vi.getTimerCount() === 0) emitEvent({ event: 'canceled', details: 'network' })
    vi.advanceTimersByTime(1000)
  }
  emitEvent({ event: 'canceled', details: 'network' })
  const countBefore = startCount
  // Between 3 and 9 attempts in a minute.
  expect([countBefore > 3, countBefore < 9]).toEqual([true, true])
  // One second is enough now, so the restart doesn't wait for the rest of the grown delay.
  emitNetworkChange(['wifi'])
  vi.advanceTimersByTime(1000)
  expect(startCount).toBe(countBefore + 1)
})

test('pauses until all texts have been read aloud, and still sends what the user had started to say', async () => {
  const finishCallbacks: (() => void)[] = []
  // Each call adds a text that is being read until its callback runs. The two overlap, so the
  // first one's end mustn't restart anything: the count is 1, then 2.
  const readAloud = () => void asr.pauseUntil(new Promise((resolve) => finishCallbacks.push(resolve)))
  emitEvent({ event: 'recognizing', text: 'And what about' })
  readAloud()
  expect(isStopped).toBe(true)
  // The final text arrives after the recognizer was stopped, and is sent despite the pause.
  recognize('And what about you')
  emitEvent({ event: 'sessionStopped' })
  readAloud()
  for (const expected of [1, 2]) {
    finishCallbacks.shift()!()
    await vi.advanceTimersByTimeAsync(1000)
    expect(startCount).toBe(expected)
  }
  expect(sentMessages).toMatchObject([{ content: 'And what about you' }])
})

test('waits while the user is dictating a message', () => {
  const setDictating = (isRecognizing: boolean) =>
    runInAction(() => Object.assign(SpeechToTextUtils.instance, { isRecognizing }))
  setDictating(true)
  emitEvent({ event: 'canceled', details: 'aborted' })
  // Even a minute brings no retry, as long as the dictation goes on.
  vi.advanceTimersByTime(60_000)
  expect(startCount).toBe(1)
  setDictating(false)
  vi.advanceTimersByTime(1000)
  expect(startCount).toBe(2)
})

test('stops for good if the call’s microphone has been silent while speech was recognized', () => {
  vi.advanceTimersByTime(20_000)
  // The sound is recent when the text arrives, so the session's end leads to a restart as usual.
  simulateMicrophoneSound()
  recognize('There was a long story to tell, in one breath')
  emitEvent({ event: 'sessionStopped' })
  expect(startCount).toBe(2)

  // Now the last sound is 20 s old although words are recognized, so the count remains at 2.
  vi.advanceTimersByTime(20_000)
  recognize('Can you hear me')
  emitEvent({ event: 'sessionStopped' })
  expect(startCount).toBe(2)
})
