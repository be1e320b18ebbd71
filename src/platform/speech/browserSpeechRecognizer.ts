import type { SpeechRecognizer } from './SpeechRecognizer'

/** The part of the browser's `SpeechRecognition` that is used here. */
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

/** Silent turns before listening stops. Browsers end a turn after a sentence, or after a few seconds of silence. */
const maxSilentTurns = 2

export const browserSpeechRecognizer: SpeechRecognizer = {
  get isAvailable() {
    return globalThis.webkitSpeechRecognition !== undefined
  },

  start(language, onEvent, microphone) {
    const recognition = new webkitSpeechRecognition!()
    let transcript = ''
    let silentTurns = 0
    let isStopped = false
    let isAborted = false
    let failure = ''
    const listen = () =>
      microphone?.readyState === 'live' ? recognition.start(microphone) : recognition.start()

    // Restart after each turn instead of setting `continuous`, which makes Chrome on Android repeat earlier results.
    recognition.lang = language
    recognition.interimResults = true
    recognition.onstart = () => {
      recognition.onstart = () => {}
      onEvent({ event: 'sessionStarted' })
    }
    recognition.onresult = ({ results }) => {
      transcript = Array.from(results, (result) => result[0]?.transcript ?? '').join('')
      if (transcript) browserSpeechRecognizer.hasRecognizedSpeech = true
      onEvent({ event: 'recognizing', text: transcript })
    }
    const handleEnd = () => {
      silentTurns = transcript ? 0 : silentTurns + 1
      if (transcript) onEvent({ event: 'recognized', text: transcript })
      // The listener may have aborted the session in response to the result.
      if (isAborted) return
      transcript = ''
      if (failure) onEvent({ event: 'canceled', details: failure })
      else if (isStopped || silentTurns === maxSilentTurns) onEvent({ event: 'sessionStopped' })
      else listen()
    }
    recognition.onerror = ({ error }) => {
      if (error !== 'no-speech') failure = error
      if (!error.endsWith('not-allowed')) return
      // Safari fires no `end` event when permission was denied. End here, and ignore the event of other browsers.
      recognition.onend = () => {}
      handleEnd()
    }
    recognition.onend = handleEnd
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
