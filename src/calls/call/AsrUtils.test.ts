import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { locator } from '../../core/ServiceLocator'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { GroupMessaging } from '../../model/message/GroupMessaging'
import type { ConnectionKind } from '../../platform/connectivity/Connectivity'
import type { VoiceChannel } from '../../platform/rtc/VoiceChannel'
import type { SpeechEvent } from '../../platform/speech/SpeechRecognizer'
import { Recognizers } from '../../voice/speech/Recognizers'
import { AsrUtils } from './AsrUtils'

let starts: number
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
      tell = onEvent
      return { stop() {}, abort() {} }
    },
  }
  const connectivity = {
    current: async () => [],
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
  change('ethernet')
  expect(starts).toBe(2)
  for (let time = 0; time < 7; time++) change('mobile')
  expect(starts).toBe(7)
  tell({ event: 'recognizing', text: 'I' })
  change('wifi')
  expect(starts).toBe(8)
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
