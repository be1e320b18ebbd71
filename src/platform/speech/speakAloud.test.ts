/*
 * Tests the choice of a voice, the timeout and the queue against a stubbed `speechSynthesis`,
 * which decides if and when an utterance ends. The queue and its timer belong to the module and
 * outlast a test, so queued texts must end or be stopped before the next one.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { speakAloud } from './speakAloud'

class FakeUtterance {
  lang = ''
  onend = () => {}
  constructor(readonly text: string) {}
}

afterEach(() => void vi.unstubAllGlobals())

test.each([
  ['id', 'in_ID'],
  ['id-ID', 'id-ID'],
  ['fil', 'fil_PH'],
  ['zh-CN', 'zh_CN_#Hans'],
  ['ms', undefined],
])('reads a text in "%s" with the voice "%s"', async (language, expected) => {
  const voices = ['en-US', 'in_ID', 'id-ID', 'fil_PH', 'zh_CN_#Hans'].map((lang) => ({ lang }))
  const spoken: string[] = []
  vi.stubGlobal('SpeechSynthesisUtterance', FakeUtterance)
  vi.stubGlobal('speechSynthesis', {
    // Offers an English voice besides the expected one, so that a wrong match shows. For "ms",
    // only English is left.
    getVoices: () => voices.filter(({ lang }) => lang === expected || lang === 'en-US'),
    speak(utterance: FakeUtterance) {
      spoken.push(utterance.lang)
      // Ends before `speak` returns, which works because the text is queued before that call.
      utterance.onend()
    },
  })
  const onStart = vi.fn()
  await speakAloud('…', language, onStart)
  expect(spoken).toEqual(expected ? [expected] : [])
  // Without a voice, speech recognition doesn't have to pause.
  expect(onStart).toHaveBeenCalledTimes(spoken.length)
})

test('silences a voice that never fires "end", and then resolves', async () => {
  vi.useFakeTimers()
  const cancel = vi.fn()
  vi.stubGlobal('SpeechSynthesisUtterance', FakeUtterance)
  vi.stubGlobal('speechSynthesis', { getVoices: () => [{ lang: 'en-US' }], speak() {}, cancel })
  const speaking = speakAloud('Why did the parrot cross the road?', 'en', () => {})
  // The 34 characters allow 20,000 + 300 * 34 = 30,200 ms: more than these 15 s, less than the 75
  // s in total below.
  await vi.advanceTimersByTimeAsync(15_000)
  expect(cancel).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(60_000)
  await speaking
  expect(cancel).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test('does not cut off a long text when a short one is queued', async () => {
  vi.useFakeTimers()
  const cancel = vi.fn()
  let spoken = Promise.resolve()
  vi.stubGlobal('SpeechSynthesisUtterance', FakeUtterance)
  vi.stubGlobal('speechSynthesis', {
    getVoices: () => [{ lang: 'en-US' }],
    speak(utterance: FakeUtterance) {
      // Reads one text after another. The first has 540 characters and takes 37.8 s, so a timeout
      // based on the 8 characters of the second, 22.4 s, would cut it off.
      spoken = spoken
        .then(() => new Promise((resolve) => setTimeout(resolve, 70 * utterance.text.length)))
        .then(() => utterance.onend())
    },
    cancel,
  })
  const speaking = ['Once upon a time. '.repeat(30), 'The end.'].map((text) =>
    speakAloud(text, 'en', () => {}),
  )
  await vi.runAllTimersAsync()
  await Promise.all(speaking)
  expect(cancel).not.toHaveBeenCalled()
  vi.useRealTimers()
})
