/*
 * Runs whole dictations through the speech manager, the dictation logic and a mention field, with
 * the browser's recognizer, its permission and the timers faked. `dictate` sets up one dictation
 * and returns its parts. The tests then send results and endings through the fake recognizer and
 * check the field's text, the end callback and whether recognition is still on.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { snackBar } from '../../../core/feedback/SnackBar'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { browserSpeechRecognizer } from '../../../platform/speech/browserSpeechRecognizer'
import { AzureSpeechManager } from '../../../voice/AzureSpeechManager'
import { MentionField } from '../field/MentionField'
import { AudioWaveLogic } from './AudioWaveLogic'

/** Fake of the browser's `SpeechRecognition`. `recognize` returns a result for the current sentence. */
class FakeRecognition {
  static last: FakeRecognition
  isOn = false
  lang = ''
  onstart = () => {}
  onresult = (_: object) => {}
  onerror = (_: object) => {}
  onend = () => {}

  constructor() {
    FakeRecognition.last = this
  }
  start() {
    this.isOn = true
    this.onstart()
  }
  /**
   * Does nothing, because a final result may still follow a stop. Each test decides with
   * `recognize` and `end` whether it does.
   */
  stop() {}
  abort() {
    this.isOn = false
  }
  recognize(...transcripts: string[]) {
    this.onresult({ results: transcripts.map((transcript) => [{ transcript }]) })
  }
  end(error?: string) {
    // Cleared before the callbacks, since `onend` may start recognition again at once, which must
    // leave `isOn` true.
    this.isOn = false
    if (error) this.onerror({ error })
    this.onend()
  }
}

const show = vi.spyOn(snackBar, 'show')

beforeAll(() => S.load('en'))
beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('document', { addEventListener() {}, removeEventListener() {} })
  vi.stubGlobal('webkitSpeechRecognition', FakeRecognition)
  // The reset forgets calls from earlier tests, which would break `toHaveBeenCalledOnce`.
  show.mockReset().mockReturnValue(undefined)
})
afterEach(() => void vi.useRealTimers())

/** Starts dictating into a field with this text, in which "|" marks the caret. */
async function dictate(text = '|', permission: Promise<PermissionState> = Promise.resolve('granted')) {
  const speech = new AzureSpeechManager(browserSpeechRecognizer, {
    check: () => permission,
    request: () => permission,
    openSettings: async () => false,
  })
  await speech.initializeRecognizer('region', 'key')
  const field = new MentionField()
  const caret = text.indexOf('|')
  const textarea = { value: '', selectionStart: 0, setSelectionRange() {} }
  field.setText(text.replace('|', ''), [])
  field.attachTextarea(textarea as unknown as HTMLTextAreaElement)
  // Set last, so that setting the text and attaching cannot move the caret. "Dear Ben,|bye" gives
  // 9.
  textarea.selectionStart = caret
  const onEnd = vi.fn()
  const wave = new AudioWaveLogic(field, onEnd, speech)
  void wave.start()
  // `start` is not awaited, as it stays pending while the permission does. Advancing by 0 ms runs
  // the promise callbacks due so far.
  await vi.advanceTimersByTimeAsync(0)
  return { field, wave, speech, onEnd, recognition: FakeRecognition.last }
}

test('recognizes several sentences and inserts them at the caret', async () => {
  const { field, wave, speech, recognition } = await dictate('Dear Ben,|bye')
  recognition.recognize('see')
  recognition.recognize('see you ', 'at eight')
  expect(wave.transcript).toBe('see you at eight')
  // An end without a stop only finishes the sentence: recognition is on again right away, and the
  // text so far is kept.
  recognition.end()
  expect(recognition.isOn).toBe(true)
  recognition.recognize('bring')
  wave.stop()
  expect(field.text).toBe('Dear Ben,bye')
  // Replaces the partial "bring" instead of adding to it. Nothing is inserted until this last
  // sentence has ended.
  recognition.recognize('bring the speaker')
  recognition.end()
  expect(field.text).toBe('Dear Ben, see you at eight bring the speaker bye')
  expect([recognition.isOn, speech.isRecognizing]).toEqual([false, false])
})

type Dictated = Awaited<ReturnType<typeof dictate>>

/**
 * Name, trigger and expected text. "hello" is still a partial sentence in each case, and only
 * cancelling discards it.
 */
const cases: [string, (dictated: Dictated) => void, string][] = [
  [
    'the final result never arrives',
    ({ wave }) => {
      wave.stop()
      // Must be at least `finalResultTimeout`, after which the partial text is inserted.
      vi.advanceTimersByTime(2000)
    },
    'hello',
  ],
  ['the user cancels', ({ wave }) => wave.cancel(), ''],
  ['speech recognition fails', ({ recognition }) => recognition.end('network'), 'hello'],
  [
    'another page is opened',
    () => void navigator.push({ name: '/x', kind: 'page', render: () => '' }),
    'hello',
  ],
  [
    'the user stays silent',
    ({ recognition }) => {
      // The third silent ending in a row must close the dictation at the latest.
      for (let attempt = 0; attempt < 3; attempt++) recognition.end('no-speech')
    },
    'hello',
  ],
]

test.each(cases)(
  'when %s, dictation ends and leaves "$2" in the text field',
  async (_, triggerEnd, expected) => {
    const dictated = await dictate()
    dictated.recognition.recognize('hello')
    triggerEnd(dictated)
    expect(dictated.field.text).toBe(expected)
    expect(dictated.onEnd).toHaveBeenCalledOnce()
    expect([dictated.recognition.isOn, dictated.speech.isRecognizing]).toEqual([false, false])
  },
)

test('shows an error instead of listening without access to the microphone', async () => {
  const { onEnd, speech } = await dictate('|', Promise.resolve('denied'))
  expect(show).toHaveBeenCalledOnce()
  expect(onEnd).toHaveBeenCalledOnce()
  expect(speech.isRecognizing).toBe(false)
})

test('does not start if the user cancels before answering the permission prompt', async () => {
  let answerPrompt = (_: PermissionState) => {}
  const permission = new Promise<PermissionState>((resolve) => {
    answerPrompt = resolve
  })
  const { wave, speech } = await dictate('|', permission)
  // `start` is still waiting for the permission here, so the later "granted" must not turn
  // listening on.
  wave.cancel()
  answerPrompt('granted')
  await vi.advanceTimersByTimeAsync(0)
  expect([speech.isRecognizing, wave.isListening]).toEqual([false, false])
})

test('inserts spaces only in languages that use them', async () => {
  const { field, wave, recognition } = await dictate('明天|见')
  recognition.recognize('八点。')
  // Finishing the sentence turns "。" into ".", which partial text would keep.
  recognition.end()
  wave.insertAndClose()
  expect(field.text).toBe('明天八点.见')
})
