/*
 * Plays the part of the speech recognizer and compares the exact order of the callbacks that
 * SpeechToTextUtils makes. The simple fakes store the callback passed to start in emitEvent, and
 * the tests send events through it. Each listener logs to listenerCalls under its own name, so one
 * list shows who was told what. Every test begins with microphone access and listener A, and some
 * then replace the speech object to use other recognizers.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { browserSpeechRecognizer } from '../platform/speech/browserSpeechRecognizer'
import type { SpeechEvent } from '../platform/speech/SpeechRecognizer'
import { SpeechToTextUtils } from './SpeechToTextUtils'
import { SpeechRecognizers } from './speech/SpeechRecognizers'

let emitEvent: (event: SpeechEvent) => void
let listenerCalls: string[]
let permission: PermissionState
let speech: SpeechToTextUtils

/**
 * Reads the variable at each call, so a test can change the permission between two recordings.
 */
const getPermission = async () => permission
const permissions = { check: getPermission, request: getPermission, openSettings: async () => false }

const createListener = (name: string) => ({
  onRecognizedStarted: () => listenerCalls.push(`${name} started`),
  onRecognizing: (text: string) => listenerCalls.push(`${name}: ${text}`),
  // The added period tells a finished sentence from an unfinished one in the log.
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
      // Stopping emits nothing by itself, so late events come only from the test.
      return { stop() {}, abort() {} }
    },
  }
  speech = new SpeechToTextUtils(new SpeechRecognizers([recognizer]), permissions)
  speech.setSpeechEventListenerMixin('1', createListener('A'))
})

test('reports a finished sentence alone, and an unfinished one together with the text before it', async () => {
  expect(await speech.startContinuousRecognition()).toBe(true)
  emitEvent({ event: 'recognized', text: 'Open the door' })
  // The transcript already holds the first sentence, so this is reported as "Open the door and".
  emitEvent({ event: 'recognizing', text: 'and' })
  speech.stopContinuousRecognition()
  // Stopping has cleared the active listener, but A is still set and gets the late sentence. The
  // sessionStopped event after it adds no second "A ended", because the end has already been
  // reported.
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

test('a recognition error and a denied microphone end the recording', async () => {
  await speech.startContinuousRecognition()
  emitEvent({ event: 'canceled', details: 'network' })
  // The denied attempt logs nothing: onRecognizedStarted runs only once access is granted, and the
  // listener isn't told about the missing access.
  permission = 'denied'
  expect(await speech.startContinuousRecognition()).toBe(false)
  expect([listenerCalls, speech.isRecognizing]).toEqual([['A started', 'A cancelled'], false])
})

test('switches to another recognizer if one fails, and cancels if there is none left', async () => {
  const startedRecognizers: string[] = []
  const createRecognizer = (name: string) => ({
    isAvailable: true,
    start(_: string, onEvent: typeof emitEvent) {
      startedRecognizers.push(name)
      emitEvent = onEvent
      return { stop() {}, abort() {} }
    },
  })
  speech = new SpeechToTextUtils(
    new SpeechRecognizers([createRecognizer('first'), createRecognizer('second')]),
    permissions,
  )
  speech.setSpeechEventListenerMixin('1', createListener('A'))
  await speech.startContinuousRecognition()
  // The recording is still active, so the second recognizer takes over without another "A
  // started".
  emitEvent({ event: 'canceled', details: 'network' })
  emitEvent({ event: 'recognized', text: 'Hello' })
  speech.stopContinuousRecognition()
  // The switch outlasts the recording: this one begins with the second recognizer. When that fails
  // too, none is left and A is cancelled.
  await speech.startContinuousRecognition()
  emitEvent({ event: 'canceled', details: 'network' })
  expect(startedRecognizers).toEqual(['first', 'second', 'second'])

  // Without a recognizer, B is cancelled before a recording begins, so there is no "B started".
  speech = new SpeechToTextUtils(new SpeechRecognizers([]), permissions)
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

test("keeps the phone's recognizer after an error if it has recognized speech before", async () => {
  let phoneRecognition!: { onresult(event: object): void; onerror(event: object): void; onend(): void }
  class Recognition {
    onend = () => {}
    start() {
      // Hands the instance to the test, which then calls its handlers as the browser would.
      phoneRecognition = this as unknown as typeof phoneRecognition
    }
    abort() {}
  }
  vi.stubGlobal('webkitSpeechRecognition', Recognition)
  const other = { isAvailable: true, start: vi.fn() }
  speech = new SpeechToTextUtils(new SpeechRecognizers([browserSpeechRecognizer, other]), permissions)
  speech.setSpeechEventListenerMixin('1', createListener('A'))
  await speech.startContinuousRecognition()
  // Nothing marks this result as final, so "Open" is first reported as unfinished. The log has it
  // as a finished sentence before the cancellation.
  phoneRecognition.onresult({ results: [[{ transcript: 'Open' }]] })
  phoneRecognition.onerror({ error: 'network' })
  phoneRecognition.onend()
  await speech.startContinuousRecognition()
  // The same network error made the previous test switch, but there the first recognizer hadn't
  // delivered any text. Here the recording is cancelled and the next one uses the same recognizer.
  expect(other.start).not.toHaveBeenCalled()
  expect(listenerCalls).toEqual(['A started', 'A: Open', 'A: Open.', 'A cancelled', 'A started'])
})

test('closing a screen keeps the listener of the next screen', async () => {
  speech.setSpeechEventListenerMixin('2', createListener('B'))
  // B has replaced both the listener and its id, so removing "1" matches nothing.
  speech.removeSpeechEventListener('1')
  await speech.startContinuousRecognition()
  // The running recording keeps its own reference to B, which is why "B ended" still arrives. The
  // next start finds no listener and returns false.
  speech.removeSpeechEventListener('2')
  speech.stopContinuousRecognition()
  expect(await speech.startContinuousRecognition()).toBe(false)
  expect(listenerCalls).toEqual(['B started', 'B ended'])
})
