import { createAudioLevelMeter, minSpeechLevel } from '../media/audioLevelMeter'
import type { SpeechRecognizer } from './SpeechRecognizer'

const sentences = (import.meta.env.VITE_SPOKEN_SENTENCES ?? '').split('|').filter(Boolean)
const wordInterval = 120
/** Pause between two sentences, measured in words. */
const pauseInWords = 15
let nextSentence = 0

/**
 * For development on machines without speech recognition. Whenever there is sound, or always without a `microphone`, it
 * "recognizes" the next sentence from `VITE_SPOKEN_SENTENCES`. Production builds have none.
 */
export const fakeSpeechRecognizer: SpeechRecognizer = {
  isAvailable: sentences.length > 0,

  start(_, onEvent, microphone) {
    const level = microphone && createAudioLevelMeter(new MediaStream([microphone]))
    let words: string[] = []
    let wordCount = 0
    let pauseLength = 0
    const timer = setInterval(() => {
      if (wordCount < words.length) {
        const text = words.slice(0, ++wordCount).join(' ')
        onEvent({ event: wordCount === words.length ? 'recognized' : 'recognizing', text })
        return
      }
      pauseLength++
      const isPauseOver = pauseLength > pauseInWords
      if (isPauseOver && (level?.read() ?? 1) > minSpeechLevel) {
        words = sentences[nextSentence++ % sentences.length]!.split(' ')
        wordCount = pauseLength = 0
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
        if (wordCount < words.length)
          onEvent({ event: 'recognized', text: words.slice(0, wordCount).join(' ') })
        onEvent({ event: 'sessionStopped' })
      },
    }
  },
}
