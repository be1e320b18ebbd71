/*
 * Drives `PressToTalk` through whole sessions without a microphone or a rendered overlay. The
 * tests call the recogniser's callbacks by hand, in the order a real session could produce them,
 * and fake button boxes turn coordinates into targets. Each test then checks the state that is
 * left and the texts that reached `sent`, which starts empty for every test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { snackBar } from '../../core/feedback/SnackBar'
import { S } from '../../l10n/S'
import { vibration } from '../../platform/vibration/vibration'
import type { SpeechToTextUtils } from '../../voice/SpeechToTextUtils'
import { PressToTalk } from './PressToTalk'

let sent: string[]
let talk: PressToTalk
const speech = {
  setSpeechEventListenerMixin() {},
  removeSpeechEventListener() {},
  startContinuousRecognition: async () => true,
  stopContinuousRecognition: vi.fn(),
}
const places = { close: { x: 60, y: 700 }, edit: { x: 320, y: 700 }, elsewhere: { x: 200, y: 800 } }

beforeEach(async () => {
  await S.load('en')
  vi.spyOn(vibration, 'vibrate').mockReturnValue()
  sent = []
  talk = new PressToTalk((text) => sent.push(text), speech as unknown as SpeechToTextUtils)
  for (const name of ['close', 'edit'] as const) {
    const { x, y } = places[name]
    // `close` spans x 32 to 88 and `edit` 292 to 348, both y 672 to 728, so `elsewhere` at (200,
    // 800) hits neither.
    const box = { left: x - 28, right: x + 28, top: y - 28, bottom: y + 28 }
    talk.buttons.set(name, { getBoundingClientRect: () => box } as HTMLElement)
  }
})

const say = (place: keyof typeof places) => {
  talk.press()
  talk.onRecognizedStarted()
  talk.onRecognizing('Open the')
  talk.onRecognizedComplete('Open the door.')
  talk.onRecognizing('Open the door. Now')
  // Has to follow `onRecognizedStarted`, because a move is ignored unless the state is
  // `listening`.
  talk.move(places[place])
  talk.release()
}

test('where the finger is lifted decides what becomes of the words', () => {
  say('elsewhere')
  expect([talk.state, sent]).toEqual(['idle', ['Open the door. Now']])
  say('close')
  expect([talk.state, sent.length]).toEqual(['idle', 1])
  say('edit')
  expect([talk.state, talk.text]).toEqual(['editing', 'Open the door. Now'])
  // Lifting over `edit` doesn't drop results, so the final sentence still replaces the interim
  // "Now": "Open the door." joined with "Now!".
  talk.onRecognizedComplete('Now!')
  expect(talk.text).toBe('Open the door. Now!')
  talk.edit('Close it')
  // Ignored, because `edit` has dropped all further results to protect what the user typed.
  talk.onRecognizedComplete(' Late')
  talk.finish(talk.text)
  expect([talk.state, sent]).toEqual(['idle', ['Open the door. Now', 'Close it']])
})

test('when nothing can be understood the room is free again, and the player knows', () => {
  const show = vi.spyOn(snackBar, 'show').mockReturnValue()
  talk.press()
  talk.onRecognizedStarted()
  talk.onRecognizedCancel()
  expect([talk.state, show.mock.calls.length]).toEqual(['idle', 1])

  // With "Open" already understood, the failure neither closes the session nor shows a toast, and
  // the release sends the text.
  talk.press()
  talk.onRecognizedStarted()
  talk.onRecognizing('Open')
  talk.onRecognizedCancel()
  talk.release()
  expect([sent, show.mock.calls.length]).toEqual([['Open'], 1])
})

test('a finger that is lifted before anybody listens says nothing', () => {
  talk.press()
  talk.release()
  talk.onRecognizedStarted()
  talk.onRecognizing('Hello')
  expect([talk.state, talk.text, sent]).toEqual(['idle', '', []])
})
