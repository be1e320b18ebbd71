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

let starts: number
let isStopped: boolean
let tell: (event: SpeechEvent) => void
let sent: Record<string, unknown>[]
let network: (kinds: ConnectionKind[]) => void
let heard: () => void
let speech: AsrUtils

beforeEach(() => {
  vi.useFakeTimers()
  signInTestUser('1001')
  starts = 0
  sent = []
  locator.delete(GroupMessaging)
  locator.put(
    GroupMessaging,
    () =>
      ({
        sendTextMessageMap: async (_: string, message: Record<string, unknown>) => sent.push(message),
      }) as unknown as GroupMessaging,
  )
  const recognizer = {
    isAvailable: true,
    start(_: string, onEvent: typeof tell) {
      starts++
      isStopped = false
      tell = onEvent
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
    watch(listener: typeof network) {
      network = listener
      return () => {}
    },
  }
  const channel = { microphone: undefined, heardAt: 0, caption() {} }
  heard = () => {
    channel.heardAt = performance.now()
  }
  heard()
  speech = new AsrUtils(
    'im1',
    () => channel as unknown as VoiceChannel,
    new Recognizers([recognizer]),
    connectivity,
  )
  speech.start()
})
afterEach(() => {
  speech.close()
  vi.useRealTimers()
})

const say = (text: string) => tell({ event: 'recognized', text })

test('a sentence is written into the conversation, unless another follows or the microphone goes off', () => {
  say('First')
  vi.advanceTimersByTime(500)
  say('Second')
  vi.advanceTimersByTime(1000)
  say('Third')
  speech.stop()
  vi.advanceTimersByTime(2000)
  expect(sent).toMatchObject([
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
  say('I have to go.')
  tell({ event: 'recognizing', text: 'Bye, see' })
  speech.finish()
  speech.close()
  vi.advanceTimersByTime(2000)
  expect(sent.map(({ content }) => content)).toEqual(['I have to go.', 'Bye, see'])
})

test('listens again after a pause in the talk, and after a change of the network, which may fail five times', () => {
  tell({ event: 'sessionStopped' })
  expect(starts).toBe(2)
  const change = (kind: ConnectionKind) => {
    network([kind])
    vi.advanceTimersByTime(1000)
  }
  // The first report may be of nothing but a slower line.
  change('wifi')
  change('ethernet')
  expect(starts).toBe(2)
  change('mobile')
  change('mobile')
  expect(starts).toBe(3)
  for (let time = 0; time < 3; time++) for (const kind of ['wifi', 'mobile'] as const) change(kind)
  expect(starts).toBe(7)
  tell({ event: 'recognizing', text: 'I' })
  change('wifi')
  expect(starts).toBe(8)
})

test('after a while without a network it listens again as soon as there is one', () => {
  network(['none'])
  for (let time = 0; time < 60; time++) {
    if (vi.getTimerCount() === 0) tell({ event: 'canceled', details: 'network' })
    vi.advanceTimersByTime(1000)
  }
  tell({ event: 'canceled', details: 'network' })
  const before = starts
  // Now and then it looks whether it can go on.
  expect([before > 3, before < 9]).toEqual([true, true])
  network(['wifi'])
  vi.advanceTimersByTime(1000)
  expect(starts).toBe(before + 1)
})

test('waits until nothing is said aloud any more, and takes what the user had begun to say', async () => {
  const endings: (() => void)[] = []
  const speak = () => void speech.pauseUntil(new Promise((resolve) => endings.push(resolve)))
  tell({ event: 'recognizing', text: 'And what about' })
  speak()
  expect(isStopped).toBe(true)
  say('And what about you')
  tell({ event: 'sessionStopped' })
  speak()
  for (const expected of [1, 2]) {
    endings.shift()!()
    await vi.advanceTimersByTimeAsync(1000)
    expect(starts).toBe(expected)
  }
  expect(sent).toMatchObject([{ content: 'And what about you' }])
})

test('leaves the recogniser to whoever holds a button to talk', () => {
  const hold = (isRecognizing: boolean) =>
    runInAction(() => Object.assign(SpeechToTextUtils.instance, { isRecognizing }))
  hold(true)
  tell({ event: 'canceled', details: 'aborted' })
  vi.advanceTimersByTime(60_000)
  expect(starts).toBe(1)
  hold(false)
  vi.advanceTimersByTime(1000)
  expect(starts).toBe(2)
})

test('a phone that gives the microphone to one only gives it to the call', () => {
  vi.advanceTimersByTime(20_000)
  heard()
  say('There was a long story to tell, in one breath')
  tell({ event: 'sessionStopped' })
  expect(starts).toBe(2)

  vi.advanceTimersByTime(20_000)
  say('Can you hear me')
  tell({ event: 'sessionStopped' })
  expect(starts).toBe(2)
})
