import { expect, test, vi } from 'vitest'
import { browserSpeechRecognizer } from './browserSpeechRecognizer'

class Recognition {
  static last: Recognition
  isOn = false
  onresult = (_: object) => {}
  onerror = (_: object) => {}
  onend = () => {}

  constructor() {
    Recognition.last = this
  }
  start() {
    this.isOn = true
  }
  abort() {
    this.isOn = false
  }
}

test('whoever ends it at the last words is not listened to any more', () => {
  vi.stubGlobal('webkitSpeechRecognition', Recognition)
  const events: string[] = []
  const session = browserSpeechRecognizer.start('en-US', ({ event }) => {
    events.push(event)
    if (event === 'recognized') session.abort()
  })
  const { last: recognition } = Recognition
  recognition.onresult({ results: [[{ transcript: 'Bye' }]] })
  recognition.isOn = false
  recognition.onend()
  expect([recognition.isOn, events]).toEqual([false, ['recognizing', 'recognized']])
})

test.each([[true], [false]])(
  'what was refused is over once, whether its end is told or not: %s',
  (isTold) => {
    vi.stubGlobal('webkitSpeechRecognition', Recognition)
    const events: object[] = []
    browserSpeechRecognizer.start('en-US', (event) => events.push(event))
    Recognition.last.onerror({ error: 'service-not-allowed' })
    if (isTold) Recognition.last.onend()
    expect(events).toEqual([{ event: 'canceled', details: 'service-not-allowed' }])
  },
)
