import { beforeEach, expect, test, vi } from 'vitest'
import type { PermissionState } from '../platform/permissions/Permissions'
import { browserSpeech } from '../platform/speech/browserSpeech'
import type { SpeechEvent } from '../platform/speech/SpeechRecognizer'
import { SpeechToTextUtils } from './SpeechToTextUtils'
import { Recognizers } from './speech/Recognizers'

let tell: (event: SpeechEvent) => void
let heard: string[]
let permission: PermissionState
let speech: SpeechToTextUtils

const ask = async () => permission
const permissions = { check: ask, request: ask, openSettings: async () => false }

const listener = (name: string) => ({
  onRecognizedStarted: () => heard.push(`${name} started`),
  onRecognizing: (text: string) => heard.push(`${name}: ${text}`),
  onRecognizedComplete: (text: string) => heard.push(`${name}: ${text}.`),
  onRecognizedEnd: () => heard.push(`${name} ended`),
  onRecognizedCancel: () => heard.push(`${name} cancelled`),
})

beforeEach(() => {
  heard = []
  permission = 'granted'
  const recognizer = {
    isAvailable: true,
    start(_: string, onEvent: typeof tell) {
      tell = onEvent
      return { stop() {}, abort() {} }
    },
  }
  speech = new SpeechToTextUtils(new Recognizers([recognizer]), permissions)
  speech.setSpeechEventListenerMixin('1', listener('A'))
})

test('a sentence comes alone when it is finished, and after the others while it is spoken', async () => {
  expect(await speech.startContinuousRecognition()).toBe(true)
  tell({ event: 'recognized', text: 'Open the door' })
  tell({ event: 'recognizing', text: 'and' })
  speech.stopContinuousRecognition()
  tell({ event: 'recognized', text: 'and run' })
  tell({ event: 'sessionStopped' })
  expect(heard).toEqual(['A started', 'A: Open the door.', 'A: Open the door and', 'A ended', 'A: and run.'])
  expect(speech.isRecognizing).toBe(false)
})

test('a failure and a refused microphone end it', async () => {
  await speech.startContinuousRecognition()
  tell({ event: 'canceled', details: 'network' })
  permission = 'denied'
  expect(await speech.startContinuousRecognition()).toBe(false)
  expect([heard, speech.isRecognizing]).toEqual([['A started', 'A cancelled'], false])
})

test('another recogniser takes over from one that fails, and without any it says so', async () => {
  const started: string[] = []
  const recognizer = (name: string) => ({
    isAvailable: true,
    start(_: string, onEvent: typeof tell) {
      started.push(name)
      tell = onEvent
      return { stop() {}, abort() {} }
    },
  })
  speech = new SpeechToTextUtils(new Recognizers([recognizer('first'), recognizer('second')]), permissions)
  speech.setSpeechEventListenerMixin('1', listener('A'))
  await speech.startContinuousRecognition()
  tell({ event: 'canceled', details: 'network' })
  tell({ event: 'recognized', text: 'Hello' })
  speech.stopContinuousRecognition()
  await speech.startContinuousRecognition()
  tell({ event: 'canceled', details: 'network' })
  expect(started).toEqual(['first', 'second', 'second'])

  speech = new SpeechToTextUtils(new Recognizers([]), permissions)
  speech.setSpeechEventListenerMixin('1', listener('B'))
  expect(await speech.startContinuousRecognition()).toBe(false)
  expect(heard).toEqual(['A started', 'A: Hello.', 'A ended', 'A started', 'A cancelled', 'B cancelled'])
})

test('the phone’s recogniser, once it has understood somebody, stays through a failure', async () => {
  let phone!: { onresult(event: object): void; onerror(event: object): void; onend(): void }
  class Recognition {
    onend = () => {}
    start() {
      phone = this as unknown as typeof phone
    }
    abort() {}
  }
  vi.stubGlobal('webkitSpeechRecognition', Recognition)
  const other = { isAvailable: true, start: vi.fn() }
  speech = new SpeechToTextUtils(new Recognizers([browserSpeech, other]), permissions)
  speech.setSpeechEventListenerMixin('1', listener('A'))
  await speech.startContinuousRecognition()
  phone.onresult({ results: [[{ transcript: 'Open' }]] })
  phone.onerror({ error: 'network' })
  phone.onend()
  await speech.startContinuousRecognition()
  expect(other.start).not.toHaveBeenCalled()
  expect(heard).toEqual(['A started', 'A: Open', 'A: Open.', 'A cancelled', 'A started'])
})

test('a screen that closes leaves the listener of the next one in place', async () => {
  speech.setSpeechEventListenerMixin('2', listener('B'))
  speech.removeSpeechEventListener('1')
  await speech.startContinuousRecognition()
  speech.removeSpeechEventListener('2')
  speech.stopContinuousRecognition()
  expect(await speech.startContinuousRecognition()).toBe(false)
  expect(heard).toEqual(['B started', 'B ended'])
})
