export type SpeechEvent =
  | { event: 'sessionStarted' | 'sessionStopped' }
  /** A part of a sentence, which may still change; then the whole of it. */
  | { event: 'recognizing' | 'recognized'; text: string }
  /** The service has given up; `details` is its reason. */
  | { event: 'canceled'; details: string }

export interface SpeechSession {
  /** What has been said by now still comes, then "sessionStopped". */
  stop(): void
  /** Nothing comes any more. */
  abort(): void
}

/** Turns speech into text. */
export interface SpeechRecognizer {
  readonly isAvailable: boolean
  /** True once it has understood somebody: it works here, though it may fail at times. */
  hasRecognizedSpeech?: boolean
  /**
   * Listens until it is stopped, or until nobody has said anything for a while. `language` as in "pt-BR". Given a
   * `microphone` that is open already, it listens to that one, where it can.
   */
  start(language: string, onEvent: (event: SpeechEvent) => void, microphone?: MediaStreamTrack): SpeechSession
}
