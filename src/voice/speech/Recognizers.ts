import { browserSpeechRecognizer } from '../../platform/speech/browserSpeechRecognizer'
import { fakeSpeechRecognizer } from '../../platform/speech/fakeSpeechRecognizer'
import type { SpeechRecognizer } from '../../platform/speech/SpeechRecognizer'

/** What may turn speech into text here, the best first. Some browsers have a recogniser that knows no service. */
export class Recognizers {
  constructor(private list: readonly SpeechRecognizer[] = [browserSpeechRecognizer, fakeSpeechRecognizer]) {}

  get best(): SpeechRecognizer | undefined {
    return this.list.find(({ isAvailable }) => isAvailable)
  }

  /** The best has failed for this reason. True when another takes its place: never that of one that works here. */
  switchToFallback(reason: string): boolean {
    const others = this.list.filter((recognizer) => recognizer !== this.best && recognizer.isAvailable)
    if (reason === 'aborted' || this.best?.hasRecognizedSpeech || others.length === 0) return false
    this.list = others
    return true
  }
}
