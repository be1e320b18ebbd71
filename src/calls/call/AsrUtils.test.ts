import { runInAction } from 'mobx'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { locator } from '../../core/ServiceLocator'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { GroupMessaging } from '../../model/message/GroupMessaging'
import type { ConnectionKind } from '../../platform/connectivity/Connectivity'
import type { VoiceChannel } from '../../platform/rtc/VoiceChannel'
import type { SpeechEvent } from '../../platform/speech/SpeechRecognizer'
import { SpeechToTextUtils } from '../../voice/SpeechToTextUtils'
import { Recognizers } from '../../voice/speech/Recognizers'
import { AsrUtils } from './AsrUtils'

let startCount: number
let isStopped: boolean
let emitEvent: (event: SpeechEvent) => void
let sentMessages: Record<string, unknown>[]
let emitNetworkChange: (kinds: ConnectionKind[]) => void
let markMicrophoneHeard: () => void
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
  markMicrophoneHeard = () => {
    channel.lastSoundAt = performance.now()
  }
  markMicrophoneHeard()
  asr = new AsrUtils(
    'im1',
    () => channel as unknown as VoiceChannel,
    new Recognizers([recognizer]),
    connectivity,
  )
  asr.start()
})
afterEach(() => {
  asr.dispose()
  vi.useRealTimers()
})

const recognize = (text: string) => emitEvent({ event: 'recognized', text })

test('a sentence is written into the conversation, unless another follows or the microphone goes off', () => {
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

test('what is said just before hanging up goes out at once, whole or not', () => {
  recognize('I have to go.')
  emitEvent({ event: 'recognizing', text: 'Bye, see' })
  asr.flush()
  asr.dispose()
  vi.advanceTimersByTime(2000)
  expect(sentMessages.map(({ content }) => content)).toEqual(['I have to go.', 'Bye, see'])
})

test('listens again after a pause in the talk, and after a change of the network, which may fail five times', () => {
  emitEvent({ event: 'sessionStopped' })
  expect(startCount).toBe(2)
  const change = (kind: ConnectionKind) => {
    emitNetworkChange([kind])
    vi.advanceTimersByTime(1000)
  }
  // The first report may be of nothing but a slower line.
  change('wifi')
  change('ethernet')
  expect(startCount).toBe(2)
  change('mobile')
  change('mobile')
  expect(startCount).toBe(3)
  for (let time = 0; time < 3; time++) for (const kind of ['wifi', 'mobile'] as const) change(kind)
  expect(startCount).toBe(7)
  emitEvent({ event: 'recognizing', text: 'I' })
  change('wifi')
  expect(startCount).toBe(8)
})

test('after a while without a network it listens again as soon as there is one', () => {
  emitNetworkChange(['none'])
  for (let time = 0; time < 60; time++) {
    if (vi.getTimerCount() === 0) emitEvent({ event: 'canceled', details: 'network' })
    vi.advanceTimersByTime(1000)
  }
  emitEvent({ event: 'canceled', details: 'network' })
  const before = startCount
  // Now and then it looks whether it can go on.
  expect([before > 3, before < 9]).toEqual([true, true])
  emitNetworkChange(['wifi'])
  vi.advanceTimersByTime(1000)
  expect(startCount).toBe(before + 1)
})

test('waits until nothing is said aloud any more, and takes what the user had begun to say', async () => {
  const endings: (() => void)[] = []
  const speak = () => void asr.pauseUntil(new Promise((resolve) => endings.push(resolve)))
  emitEvent({ event: 'recognizing', text: 'And what about' })
  speak()
  expect(isStopped).toBe(true)
  recognize('And what about you')
  emitEvent({ event: 'sessionStopped' })
  speak()
  for (const expected of [1, 2]) {
    endings.shift()!()
    await vi.advanceTimersByTimeAsync(1000)
    expect(startCount).toBe(expected)
  }
  expect(sentMessages).toMatchObject([{ content: 'And what about you' }])
})

test('leaves the recogniser to whoever holds a button to talk', () => {
  const hold = (isRecognizing: boolean) =>
    runInAction(() => Object.assign(SpeechToTextUtils.instance, { isRecognizing }))
  hold(true)
  emitEvent({ event: 'canceled', details: 'aborted' })
  vi.advanceTimersByTime(60_000)
  expect(startCount).toBe(1)
  hold(false)
  vi.advanceTimersByTime(1000)
  expect(startCount).toBe(2)
})

test('a phone that gives the microphone to one only gives it to the call', () => {
  vi.advanceTimersByTime(20_000)
  markMicrophoneHeard()
  recognize('There was a long story to tell, in one breath')
  emitEvent({ event: 'sessionStopped' })
  expect(startCount).toBe(2)

  vi.advanceTimersByTime(20_000)
  recognize('Can you hear me')
  emitEvent({ event: 'sessionStopped' })
  expect(startCount).toBe(2)
})
