import { browserSpeechRecognizer } from '../../platform/speech/browserSpeechRecognizer'
import { fakeSpeechRecognizer } from '../../platform/speech/fakeSpeechRecognizer'
import type { SpeechRecognizer } from '../../platform/speech/SpeechRecognizer'

/** Speech recognizers, best first. Some browsers offer one but have no service for it, so it may fail. */
export class SpeechRecognizers {
  constructor(private list: readonly SpeechRecognizer[] = [browserSpeechRecognizer, fakeSpeechRecognizer]) {}

  get best(): SpeechRecognizer | undefined {
    return this.list.find(({ isAvailable }) => isAvailable)
  }

  /**
   * Call when the best recognizer has failed. Returns true if another one replaces it. Never replaces one that has
   * worked before.
   */
  switchToFallback(reason: string): boolean {
    const others = this.list.filter((recognizer) => recognizer !== this.best && recognizer.isAvailable)
    // An aborted recording says nothing about the recognizer.
    if (reason === 'aborted' || this.best?.hasRecognizedSpeech || others.length === 0) return false
    this.list = others
    return true
  }
}
