/*
 * Runs the recognizer without a real browser: a stubbed constructor gives it a fake, and the tests
 * fire the handlers it has assigned there. The events it reports are collected and compared. The
 * fake never calls `onstart`, so no "sessionStarted" is expected.
 */
import { expect, test, vi } from 'vitest'
import { browserSpeechRecognizer } from './browserSpeechRecognizer'

class FakeRecognition {
  static last: FakeRecognition
  isListening = false
  onresult = (_: object) => {}
  onerror = (_: object) => {}
  onend = () => {}

  constructor() {
    FakeRecognition.last = this
  }
  start() {
    this.isListening = true
  }
  abort() {
    this.isListening = false
  }
}

test('does not restart if the listener aborts the session on the final result', () => {
  vi.stubGlobal('webkitSpeechRecognition', FakeRecognition)
  const events: string[] = []
  const session = browserSpeechRecognizer.start('en-US', ({ event }) => {
    events.push(event)
    if (event === 'recognized') session.abort()
  })
  const { last: recognition } = FakeRecognition
  recognition.onresult({ results: [[{ transcript: 'Bye' }]] })
  // The turn is over. If `onend` began another one, `start` would set this to true again.
  recognition.isListening = false
  recognition.onend()
  expect([recognition.isListening, events]).toEqual([false, ['recognizing', 'recognized']])
})

test.each([[true], [false]])('reports a denied permission once (browser fires "end": %s)', (firesEnd) => {
  vi.stubGlobal('webkitSpeechRecognition', FakeRecognition)
  const events: object[] = []
  browserSpeechRecognizer.start('en-US', (event) => events.push(event))
  FakeRecognition.last.onerror({ error: 'service-not-allowed' })
  // By now `onerror` has swapped `onend` for an empty function, so this adds no second event.
  if (firesEnd) FakeRecognition.last.onend()
  expect(events).toEqual([{ event: 'canceled', details: 'service-not-allowed' }])
})
