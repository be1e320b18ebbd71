import { measureMicrophoneLevel } from '../media/microphoneLevel'
import type { SpeechRecognizer } from './SpeechRecognizer'

const sentences = (import.meta.env.VITE_SPOKEN_SENTENCES ?? '').split('|').filter(Boolean)
const wordInterval = 120
/** In words, between two sentences. */
const pauseInWords = 15
let nextSentence = 0

/**
 * For development on machines without a recogniser of speech: whenever somebody speaks, or is told to, it has heard the
 * next of the sentences that the build was given. A product build is given none.
 */
export const fakeSpeechRecognizer: SpeechRecognizer = {
  isAvailable: sentences.length > 0,

  start(_, onEvent, microphone) {
    const level = microphone && measureMicrophoneLevel(new MediaStream([microphone]))
    let words: string[] = []
    let count = 0
    const timer = setInterval(() => {
      if (count >= words.length && ++count > words.length + pauseInWords && (level?.read() ?? 1) > 0.5) {
        words = sentences[nextSentence++ % sentences.length]!.split(' ')
        count = 0
      } else if (count < words.length) {
        const text = words.slice(0, ++count).join(' ')
        onEvent({ event: count === words.length ? 'recognized' : 'recognizing', text })
      }
    }, wordInterval)
    const abort = () => {
      clearInterval(timer)
      level?.close()
    }
    onEvent({ event: 'sessionStarted' })
    return {
      abort,
      stop() {
        abort()
        if (count < words.length) onEvent({ event: 'recognized', text: words.slice(0, count).join(' ') })
        onEvent({ event: 'sessionStopped' })
      },
    }
  },
}
