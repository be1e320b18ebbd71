/*
 * Runs `PushToTalk` against a recognizer that does nothing by itself, so each test decides when
 * recognition starts, delivers text or fails. Pointer positions are matched against fake element
 * boxes, since no overlay is rendered. The outcome is read from the state, the current text and
 * the texts collected by the `send` callback.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { snackBar } from '../../core/feedback/SnackBar'
import { S } from '../../l10n/S'
import { vibration } from '../../platform/vibration/vibration'
import type { SpeechToTextUtils } from '../../voice/SpeechToTextUtils'
import { PushToTalk } from './PushToTalk'

let sentTexts: string[]
let pushToTalk: PushToTalk
const fakeRecognizer = {
  setSpeechEventListenerMixin() {},
  removeSpeechEventListener() {},
  startContinuousRecognition: async () => true,
  stopContinuousRecognition: vi.fn(),
}
/**
 * The boxes built below reach 28 px to each side of the first two points. The third lies outside
 * both, which stands for lifting the finger over no button.
 */
const pointerPositions = { close: { x: 60, y: 700 }, edit: { x: 320, y: 700 }, elsewhere: { x: 200, y: 800 } }

beforeEach(async () => {
  await S.load('en')
  vi.spyOn(vibration, 'vibrate').mockReturnValue()
  sentTexts = []
  pushToTalk = new PushToTalk((text) => sentTexts.push(text), fakeRecognizer as unknown as SpeechToTextUtils)
  for (const name of ['close', 'edit'] as const) {
    const { x, y } = pointerPositions[name]
    const box = { left: x - 28, right: x + 28, top: y - 28, bottom: y + 28 }
    pushToTalk.targetElements.set(name, { getBoundingClientRect: () => box } as HTMLElement)
  }
})

/**
 * Plays one session from press to release. It needs a closed session to begin with, as
 * `startTalking` does nothing while one is open. The second interim result repeats the completed
 * sentence, because `onRecognizing` replaces the whole text instead of appending to it.
 */
const talkAndReleaseAt = (position: keyof typeof pointerPositions) => {
  pushToTalk.startTalking()
  pushToTalk.onRecognizedStarted()
  pushToTalk.onRecognizing('Open the')
  pushToTalk.onRecognizedComplete('Open the door.')
  pushToTalk.onRecognizing('Open the door. Now')
  pushToTalk.updateTarget(pointerPositions[position])
  pushToTalk.stopTalking()
}

test('sends, discards or edits the text, depending on where the finger is lifted', () => {
  talkAndReleaseAt('elsewhere')
  expect([pushToTalk.state, sentTexts]).toEqual(['idle', ['Open the door. Now']])
  talkAndReleaseAt('close')
  // The count stays at 1 from the first session, so the discarded text was not sent.
  expect([pushToTalk.state, sentTexts.length]).toEqual(['idle', 1])
  talkAndReleaseAt('edit')
  expect([pushToTalk.state, pushToTalk.text]).toEqual(['editing', 'Open the door. Now'])
  pushToTalk.onRecognizedComplete('Now!')
  expect(pushToTalk.text).toBe('Open the door. Now!')
  // From here on results are ignored, so " Late" can't overwrite the edited text before it is
  // submitted.
  pushToTalk.setText('Close it')
  pushToTalk.onRecognizedComplete(' Late')
  pushToTalk.submit(pushToTalk.text)
  expect([pushToTalk.state, sentTexts]).toEqual(['idle', ['Open the door. Now', 'Close it']])
})

test('if recognition fails, shows an error, or sends the text recognized before that', () => {
  const show = vi.spyOn(snackBar, 'show').mockReturnValue()
  pushToTalk.startTalking()
  pushToTalk.onRecognizedStarted()
  pushToTalk.onRecognizedCancel()
  expect([pushToTalk.state, show.mock.calls.length]).toEqual(['idle', 1])

  // The second session has text when recognition fails, so it stays open until `stopTalking`
  // submits "Open". The toast count is still 1 from the first session.
  pushToTalk.startTalking()
  pushToTalk.onRecognizedStarted()
  pushToTalk.onRecognizing('Open')
  pushToTalk.onRecognizedCancel()
  pushToTalk.stopTalking()
  expect([sentTexts, show.mock.calls.length]).toEqual([['Open'], 1])
})

// Releasing in `starting` closes the session. The late start then finds the state `idle` and
// leaves it so, and "Hello" is ignored.
test('sends nothing if the finger is lifted before recognition has started', () => {
  pushToTalk.startTalking()
  pushToTalk.stopTalking()
  pushToTalk.onRecognizedStarted()
  pushToTalk.onRecognizing('Hello')
  expect([pushToTalk.state, pushToTalk.text, sentTexts]).toEqual(['idle', '', []])
})
