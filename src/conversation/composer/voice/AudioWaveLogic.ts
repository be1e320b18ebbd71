import { action, makeObservable, observable, when } from 'mobx'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../../core/inAppLogUtil'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { appLifecycle } from '../../../platform/lifecycle/appLifecycle'
import type { SpeechEvent } from '../../../platform/speech/SpeechRecognizer'
import { AzureSpeechManager } from '../../../voice/AzureSpeechManager'
import { joinSpokenText, separatorBetween } from '../../../voice/speech/joinSpokenText'
import type { MentionField } from '../field/MentionField'

/** How long to wait for the final result after the user has stopped, in ms. */
const finalResultTimeout = 2000

/** One dictation, from double-clicking the headset button until the text is inserted. */
export class AudioWaveLogic {
  /** True while speech is being recognized. The waveform is visible. */
  isListening = false
  /** True after the user has stopped, until the final result arrives. */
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

  /** Stops listening, and inserts the text when the final result has arrived. */
  stop(): void {
    if (this.isFinishing) return
    this.isFinishing = true
    const timer = setTimeout(() => this.insertAndClose(), finalResultTimeout)
    this.disposers.push(() => clearTimeout(timer))
    this.speech.stopContinuousRecognition()
  }

  /** Discards the text. */
  cancel(): void {
    this.endWith('')
  }

  /** Inserts the text recognized so far, without waiting for more. */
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
        inAppLogUtil.logError(`Speech recognition was canceled: ${event.details}`)
        if (event.details === 'network') showFailToast(S.current.pleaseCheckYourNetworkConnectionAndTryAgain)
        else if (!this.transcript) showFailToast(S.current.unableToRecognizeWords)
        this.insertAndClose()
        break
      case 'sessionStopped':
        if (!this.transcript) showFailToast(S.current.unableToRecognizeWords)
        this.insertAndClose()
    }
  }

  /** Ends the dictation and inserts this text. */
  private endWith(text: string): void {
    if (this.isEnded) return
    this.isEnded = true
    for (const dispose of this.disposers) dispose()
    this.speech.removeSpeechEventListener()
    this.speech.stopContinuousRecognition()
    if (text) this.insertTranscript(text)
    this.onEnd()
  }

  private insertTranscript(text: string): void {
    const { field } = this
    const [before, after] = [field.text.slice(0, field.caret), field.text.slice(field.caret)]
    field.insert(separatorBetween(before, text) + text + separatorBetween(text, after))
  }
}
