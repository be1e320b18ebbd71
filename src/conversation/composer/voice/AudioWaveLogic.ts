import { action, makeObservable, observable, when } from 'mobx'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../../core/inAppLogUtil'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { appLifecycle } from '../../../platform/lifecycle/appLifecycle'
import type { SpeechEvent } from '../../../platform/speech/SpeechRecognizer'
import { AzureSpeechManager } from '../../../voice/AzureSpeechManager'
import { blankBetween, joinWords } from '../../../voice/speech/joinWords'
import type { MentionField } from '../field/MentionField'

/** How long the last words may take to come, once the user has stopped. */
const patience = 2000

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

  private isOver = false
  private endings: (() => void)[] = []

  constructor(
    private readonly field: MentionField,
    private readonly onEnd: () => void,
    private readonly speech = AzureSpeechManager.instance,
  ) {
    makeObservable<this, 'hear' | 'begin'>(this, {
      isListening: observable,
      isFinishing: observable,
      recognizedText: observable,
      partialText: observable,
      hear: action,
      begin: action,
      stop: action,
    })
  }

  get words(): string {
    return joinWords(this.recognizedText, this.partialText)
  }

  async start(): Promise<void> {
    const page = navigator.top
    this.endings.push(
      when(
        () => navigator.top !== page,
        () => this.finish(),
      ),
    )
    this.speech.setSpeechEventListener((event) => this.hear(event))
    const isStarted = await this.speech.startContinuousRecognition()
    if (this.isOver) return
    if (isStarted) this.begin()
    else this.end('')
  }

  /** Takes the words as soon as the last ones are there. */
  stop(): void {
    if (this.isFinishing) return
    this.isFinishing = true
    const timer = setTimeout(() => this.finish(), patience)
    this.endings.push(() => clearTimeout(timer))
    this.speech.stopContinuousRecognition()
  }

  /** Drops the words. */
  cancel(): void {
    this.end('')
  }

  /** Takes the words that are there. */
  finish(): void {
    this.end(this.words)
  }

  private begin(): void {
    this.isListening = true
    this.endings.push(appLifecycle.observe((state) => state === 'paused' && this.finish()))
  }

  private hear(event: SpeechEvent): void {
    switch (event.event) {
      case 'recognizing':
        this.partialText = event.text
        break
      case 'recognized':
        this.recognizedText = joinWords(this.recognizedText, event.text).replaceAll('。', '.')
        this.partialText = ''
        break
      case 'canceled':
        inAppLogUtil.logError(`The recogniser of speech has stopped: ${event.details}`)
        if (event.details === 'network') showFailToast(S.current.pleaseCheckYourNetworkConnectionAndTryAgain)
        else if (!this.words) showFailToast(S.current.unableToRecognizeWords)
        this.finish()
        break
      case 'sessionStopped':
        if (!this.words) showFailToast(S.current.unableToRecognizeWords)
        this.finish()
    }
  }

  private end(words: string): void {
    if (this.isOver) return
    this.isOver = true
    for (const end of this.endings) end()
    this.speech.removeSpeechEventListener()
    this.speech.stopContinuousRecognition()
    if (words) this.write(words)
    this.onEnd()
  }

  private write(words: string): void {
    const { field } = this
    const [before, after] = [field.text.slice(0, field.caret), field.text.slice(field.caret)]
    field.insert(blankBetween(before, words) + words + blankBetween(words, after))
  }
}
