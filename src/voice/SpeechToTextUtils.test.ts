import { beforeEach, expect, test, vi } from 'vitest'
import type { PermissionState } from '../platform/permissions/Permissions'
import { browserSpeechRecognizer } from '../platform/speech/browserSpeechRecognizer'
import type { SpeechEvent } from '../platform/speech/SpeechRecognizer'
import { SpeechToTextUtils } from './SpeechToTextUtils'
import { Recognizers } from './speech/Recognizers'

let emitEvent: (event: SpeechEvent) => void
let listenerCalls: string[]
let permission: PermissionState
let speech: SpeechToTextUtils

const getPermission = async () => permission
const permissions = { check: getPermission, request: getPermission, openSettings: async () => false }

const createListener = (name: string) => ({
  onRecognizedStarted: () => listenerCalls.push(`${name} started`),
  onRecognizing: (text: string) => listenerCalls.push(`${name}: ${text}`),
  onRecognizedComplete: (text: string) => listenerCalls.push(`${name}: ${text}.`),
  onRecognizedEnd: () => listenerCalls.push(`${name} ended`),
  onRecognizedCancel: () => listenerCalls.push(`${name} cancelled`),
})

beforeEach(() => {
  listenerCalls = []
  permission = 'granted'
  const recognizer = {
    isAvailable: true,
    start(_: string, onEvent: typeof emitEvent) {
      emitEvent = onEvent
      return { stop() {}, abort() {} }
    },
  }
  speech = new SpeechToTextUtils(new Recognizers([recognizer]), permissions)
  speech.setSpeechEventListenerMixin('1', createListener('A'))
})

test('a sentence comes alone when it is finished, and after the others while it is spoken', async () => {
  expect(await speech.startContinuousRecognition()).toBe(true)
  emitEvent({ event: 'recognized', text: 'Open the door' })
  emitEvent({ event: 'recognizing', text: 'and' })
  speech.stopContinuousRecognition()
  emitEvent({ event: 'recognized', text: 'and run' })
  emitEvent({ event: 'sessionStopped' })
  expect(listenerCalls).toEqual([
    'A started',
    'A: Open the door.',
    'A: Open the door and',
    'A ended',
    'A: and run.',
  ])
  expect(speech.isRecognizing).toBe(false)
})

test('a failure and a refused microphone end it', async () => {
  await speech.startContinuousRecognition()
  emitEvent({ event: 'canceled', details: 'network' })
  permission = 'denied'
  expect(await speech.startContinuousRecognition()).toBe(false)
  expect([listenerCalls, speech.isRecognizing]).toEqual([['A started', 'A cancelled'], false])
})

test('another recogniser takes over from one that fails, and without any it says so', async () => {
  const started: string[] = []
  const recognizer = (name: string) => ({
    isAvailable: true,
    start(_: string, onEvent: typeof emitEvent) {
      started.push(name)
      emitEvent = onEvent
      return { stop() {}, abort() {} }
    },
  })
  speech = new SpeechToTextUtils(new Recognizers([recognizer('first'), recognizer('second')]), permissions)
  speech.setSpeechEventListenerMixin('1', createListener('A'))
  await speech.startContinuousRecognition()
  emitEvent({ event: 'canceled', details: 'network' })
  emitEvent({ event: 'recognized', text: 'Hello' })
  speech.stopContinuousRecognition()
  await speech.startContinuousRecognition()
  emitEvent({ event: 'canceled', details: 'network' })
  expect(started).toEqual(['first', 'second', 'second'])

  speech = new SpeechToTextUtils(new Recognizers([]), permissions)
  speech.setSpeechEventListenerMixin('1', createListener('B'))
  expect(await speech.startContinuousRecognition()).toBe(false)
  expect(listenerCalls).toEqual([
    'A started',
    'A: Hello.',
    'A ended',
    'A started',
    'A cancelled',
    'B cancelled',
  ])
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
  speech = new SpeechToTextUtils(new Recognizers([browserSpeechRecognizer, other]), permissions)
  speech.setSpeechEventListenerMixin('1', createListener('A'))
  await speech.startContinuousRecognition()
  phone.onresult({ results: [[{ transcript: 'Open' }]] })
  phone.onerror({ error: 'network' })
  phone.onend()
  await speech.startContinuousRecognition()
  expect(other.start).not.toHaveBeenCalled()
  expect(listenerCalls).toEqual(['A started', 'A: Open', 'A: Open.', 'A cancelled', 'A started'])
})

test('a screen that closes leaves the listener of the next one in place', async () => {
  speech.setSpeechEventListenerMixin('2', createListener('B'))
  speech.removeSpeechEventListener('1')
  await speech.startContinuousRecognition()
  speech.removeSpeechEventListener('2')
  speech.stopContinuousRecognition()
  expect(await speech.startContinuousRecognition()).toBe(false)
  expect(listenerCalls).toEqual(['B started', 'B ended'])
})
