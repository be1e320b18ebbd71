export type SpeechEvent =
  | { event: 'sessionStarted' | 'sessionStopped' }
  /** Interim results, which may still change, and then the final sentence. */
  | { event: 'recognizing' | 'recognized'; text: string }
  /** Recognition has failed. `details` is the browser's error code. */
  | { event: 'canceled'; details: string }

export interface SpeechSession {
  /** Still reports what has been said so far, then "sessionStopped". */
  stop(): void
  /** Stops without any further events. */
  abort(): void
}

export interface SpeechRecognizer {
  readonly isAvailable: boolean
  /** True after the first result: recognition works on this device, even if it fails at times. */
  hasRecognizedSpeech?: boolean
  /**
   * Listens until it is stopped, or until nobody has spoken for a while. `language` is a tag such as "pt-BR". Uses the
   * open `microphone`, if given and supported by the browser.
   */
  start(language: string, onEvent: (event: SpeechEvent) => void, microphone?: MediaStreamTrack): SpeechSession
}
