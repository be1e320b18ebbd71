import { action, makeObservable, observable, when } from 'mobx'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../../core/inAppLogUtil'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { appLifecycle } from '../../../platform/lifecycle/appLifecycle'
import type { SpeechEvent } from '../../../platform/speech/SpeechRecognizer'
import { AzureSpeechManager } from '../../../voice/AzureSpeechManager'
import { joinSpokenText, spaceBetween } from '../../../voice/speech/joinSpokenText'
import type { MentionField } from '../field/MentionField'

/** How long the last words may take to come, once the user has stopped. */
const finalResultTimeout = 2000

/** One dictation, from the double click until its words are in the text. */
export class AudioWaveLogic {
  /** The recogniser listens: the wave is shown. */
  isListening = false
  /** The user has stopped; the last words are on their way. */
  isFinishing = false
  /** The finished sentences. */
  recognizedText = ''
  /** The sentence being spoken. */
  partialText = ''

  private isEnded = false
  private disposers: (() => void)[] = []

  constructor(
    private readonly field: MentionField,
    private readonly onEnd: () => void,
    private readonly speech = AzureSpeechManager.instance,
  ) {
    makeObservable<this, 'handleSpeechEvent' | 'handleListeningStarted'>(this, {
      isListening: observable,
      isFinishing: observable,
      recognizedText: observable,
      partialText: observable,
      handleSpeechEvent: action,
      handleListeningStarted: action,
      stop: action,
    })
  }

  get transcript(): string {
    return joinSpokenText(this.recognizedText, this.partialText)
  }

  async start(): Promise<void> {
    const page = navigator.top
    this.disposers.push(
      when(
        () => navigator.top !== page,
        () => this.insertAndClose(),
      ),
    )
    this.speech.setSpeechEventListener((event) => this.handleSpeechEvent(event))
    const isStarted = await this.speech.startContinuousRecognition()
    if (this.isEnded) return
    if (isStarted) this.handleListeningStarted()
    else this.endWith('')
  }

  /** Takes the words as soon as the last ones are there. */
  stop(): void {
    if (this.isFinishing) return
    this.isFinishing = true
    const timer = setTimeout(() => this.insertAndClose(), finalResultTimeout)
    this.disposers.push(() => clearTimeout(timer))
    this.speech.stopContinuousRecognition()
  }

  /** Drops the words. */
  cancel(): void {
    this.endWith('')
  }

  /** Takes the words that are there. */
  insertAndClose(): void {
    this.endWith(this.transcript)
  }

  private handleListeningStarted(): void {
    this.isListening = true
    this.disposers.push(appLifecycle.observe((state) => state === 'paused' && this.insertAndClose()))
  }

  private handleSpeechEvent(event: SpeechEvent): void {
    switch (event.event) {
      case 'recognizing':
        this.partialText = event.text
        break
      case 'recognized':
        this.recognizedText = joinSpokenText(this.recognizedText, event.text).replaceAll('。', '.')
        this.partialText = ''
        break
      case 'canceled':
        inAppLogUtil.logError(`The recogniser of speech has stopped: ${event.details}`)
        if (event.details === 'network') showFailToast(S.current.pleaseCheckYourNetworkConnectionAndTryAgain)
        else if (!this.transcript) showFailToast(S.current.unableToRecognizeWords)
        this.insertAndClose()
        break
      case 'sessionStopped':
        if (!this.transcript) showFailToast(S.current.unableToRecognizeWords)
        this.insertAndClose()
    }
  }

  private endWith(words: string): void {
    if (this.isEnded) return
    this.isEnded = true
    for (const end of this.disposers) end()
    this.speech.removeSpeechEventListener()
    this.speech.stopContinuousRecognition()
    if (words) this.insertTranscript(words)
    this.onEnd()
  }

  private insertTranscript(words: string): void {
    const { field } = this
    const [before, after] = [field.text.slice(0, field.caret), field.text.slice(field.caret)]
    field.insert(spaceBetween(before, words) + words + spaceBetween(words, after))
  }
}
