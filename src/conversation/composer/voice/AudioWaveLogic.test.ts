import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { snackBar } from '../../../core/feedback/SnackBar'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import type { PermissionState } from '../../../platform/permissions/Permissions'
import { browserSpeechRecognizer } from '../../../platform/speech/browserSpeechRecognizer'
import { AzureSpeechManager } from '../../../voice/AzureSpeechManager'
import { MentionField } from '../field/MentionField'
import { AudioWaveLogic } from './AudioWaveLogic'

/** The browser's recogniser, which hears what a test says. */
class Recognition {
  static last: Recognition
  isOn = false
  lang = ''
  onstart = () => {}
  onresult = (_: object) => {}
  onerror = (_: object) => {}
  onend = () => {}

  constructor() {
    Recognition.last = this
  }
  start() {
    this.isOn = true
    this.onstart()
  }
  stop() {}
  abort() {
    this.isOn = false
  }
  hear(...pieces: string[]) {
    this.onresult({ results: pieces.map((transcript) => [{ transcript }]) })
  }
  end(error?: string) {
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
  vi.stubGlobal('webkitSpeechRecognition', Recognition)
  show.mockReset().mockReturnValue(undefined)
})
afterEach(() => void vi.useRealTimers())

/** Somebody dictates to a text, whose "|" is the caret. */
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
  textarea.selectionStart = caret
  const onEnd = vi.fn()
  const wave = new AudioWaveLogic(field, onEnd, speech)
  void wave.start()
  await vi.advanceTimersByTimeAsync(0)
  return { field, wave, speech, onEnd, recognition: Recognition.last }
}

test('listens sentence after sentence, and puts all of it where the caret stands', async () => {
  const { field, wave, speech, recognition } = await dictate('Dear Ben,|bye')
  recognition.hear('see')
  recognition.hear('see you ', 'at eight')
  expect(wave.transcript).toBe('see you at eight')
  recognition.end()
  expect(recognition.isOn).toBe(true)
  recognition.hear('bring')
  wave.stop()
  expect(field.text).toBe('Dear Ben,bye')
  recognition.hear('bring the speaker')
  recognition.end()
  expect(field.text).toBe('Dear Ben, see you at eight bring the speaker bye')
  expect([recognition.isOn, speech.isRecognizing]).toEqual([false, false])
})

type Dictated = Awaited<ReturnType<typeof dictate>>

const endings: [string, (dictated: Dictated) => void, string][] = [
  [
    'the last words never come',
    ({ wave }) => {
      wave.stop()
      vi.advanceTimersByTime(2000)
    },
    'hello',
  ],
  ['the user cancels', ({ wave }) => wave.cancel(), ''],
  ['the service fails', ({ recognition }) => recognition.end('network'), 'hello'],
  ['another page comes', () => void navigator.push({ name: '/x', kind: 'page', render: () => '' }), 'hello'],
  [
    'nobody speaks any more',
    ({ recognition }) => {
      for (let turn = 0; turn < 3; turn++) recognition.end('no-speech')
    },
    'hello',
  ],
]

test.each(endings)('ends when %s', async (_, happen, expected) => {
  const dictated = await dictate()
  dictated.recognition.hear('hello')
  happen(dictated)
  expect(dictated.field.text).toBe(expected)
  expect(dictated.onEnd).toHaveBeenCalledOnce()
  expect([dictated.recognition.isOn, dictated.speech.isRecognizing]).toEqual([false, false])
})

test('without the microphone it says so, and listens to nothing', async () => {
  const { onEnd, speech } = await dictate('|', Promise.resolve('permanentlyDenied'))
  expect(show).toHaveBeenCalledOnce()
  expect(onEnd).toHaveBeenCalledOnce()
  expect(speech.isRecognizing).toBe(false)
})

test('does not begin for somebody who left while the phone asked for the microphone', async () => {
  let answer = (_: PermissionState) => {}
  const asked = new Promise<PermissionState>((resolve) => {
    answer = resolve
  })
  const { wave, speech } = await dictate('|', asked)
  wave.cancel()
  answer('granted')
  await vi.advanceTimersByTimeAsync(0)
  expect([speech.isRecognizing, wave.isListening]).toEqual([false, false])
})

test('puts blanks only where the language has them', async () => {
  const { field, wave, recognition } = await dictate('明天|见')
  recognition.hear('八点。')
  recognition.end()
  wave.insertAndClose()
  expect(field.text).toBe('明天八点.见')
})
