import type { SpeechRecognizer } from './SpeechRecognizer'

/** As much of the browser's recogniser as is used here. */
interface Recognition {
  lang: string
  interimResults: boolean
  onstart: () => void
  onresult: (event: { results: SpeechRecognitionResultList }) => void
  onerror: (event: { error: string }) => void
  onend: () => void
  start(microphone?: MediaStreamTrack): void
  stop(): void
  abort(): void
}

declare global {
  var webkitSpeechRecognition: (new () => Recognition) | undefined
}

/** The browser ends each turn after a sentence, or after some seconds of silence. */
const maxSilentTurns = 2

export const browserSpeechRecognizer: SpeechRecognizer = {
  get isAvailable() {
    return globalThis.webkitSpeechRecognition !== undefined
  },

  start(language, onEvent, microphone) {
    const recognition = new webkitSpeechRecognition!()
    let heard = ''
    let silentTurns = 0
    let isStopped = false
    let isAborted = false
    let failure = ''
    const listen = () =>
      microphone?.readyState === 'live' ? recognition.start(microphone) : recognition.start()

    // Turn by turn, and not "continuous": with that, Chrome on Android repeats what it has reported before.
    recognition.lang = language
    recognition.interimResults = true
    recognition.onstart = () => {
      recognition.onstart = () => {}
      onEvent({ event: 'sessionStarted' })
    }
    recognition.onresult = ({ results }) => {
      heard = Array.from(results, (result) => result[0]?.transcript ?? '').join('')
      if (heard) browserSpeechRecognizer.hasRecognizedSpeech = true
      onEvent({ event: 'recognizing', text: heard })
    }
    const ended = () => {
      silentTurns = heard ? 0 : silentTurns + 1
      if (heard) onEvent({ event: 'recognized', text: heard })
      // Whoever hears the last words may want no more.
      if (isAborted) return
      heard = ''
      if (failure) onEvent({ event: 'canceled', details: failure })
      else if (isStopped || silentTurns === maxSilentTurns) onEvent({ event: 'sessionStopped' })
      else listen()
    }
    recognition.onerror = ({ error }) => {
      if (error !== 'no-speech') failure = error
      if (!error.endsWith('not-allowed')) return
      // Of what was refused, Safari tells no end.
      recognition.onend = () => {}
      ended()
    }
    recognition.onend = ended
    listen()

    return {
      stop() {
        isStopped = true
        recognition.stop()
      },
      abort() {
        isAborted = true
        recognition.onstart = recognition.onend = () => {}
        recognition.onresult = () => {}
        recognition.abort()
      },
    }
  },
}
