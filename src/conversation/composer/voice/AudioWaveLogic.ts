import { action, makeObservable, observable, when } from 'mobx'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../../core/inAppLogUtil'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { appLifecycle } from '../../../platform/lifecycle/appLifecycle'
import { type MicrophoneLevel, openMicrophoneLevel } from '../../../platform/media/microphoneLevel'
import type { SpeechEvent } from '../../../platform/speech/SpeechRecognizer'
import { AzureSpeechManager } from '../../../voice/AzureSpeechManager'
import { blankBetween, joinWords } from '../../../voice/speech/joinWords'
import type { MentionField } from '../field/MentionField'

/** How long the last words may take to come, once the user has stopped. */
const patience = 2000
/** So often a loud level is read, some twenty times a second, before the recogniser should have heard something. */
const mostUnheard = 30

/** One dictation, from the double click until its words are in the text. */
export class AudioWaveLogic {
  /**
   * Some phones give the microphone to one listener only, and the other one hears nothing. Then the recogniser gets it,
   * and the wave moves with the words.
   */
  private static isMicrophoneShared = true

  /** The recogniser listens: the wave is shown. */
  isListening = false
  /** The user has stopped; the last words are on their way. */
  isFinishing = false
  /** The finished sentences. */
  recognizedText = ''
  /** The sentence being spoken. */
  partialText = ''

  private microphone: MicrophoneLevel | undefined
  private unheard = 0
  private pulse = 0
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

  /** How high the wave stands now, from 0 to 1. The wave asks some twenty times a second. */
  readonly readLevel = (): number => {
    this.pulse *= 0.8
    if (!this.microphone) return this.pulse
    const level = this.microphone.read()
    if (this.words) this.unheard = 0
    else if (level > 0.5 && ++this.unheard > mostUnheard) {
      AudioWaveLogic.isMicrophoneShared = false
      this.closeMicrophone()
    }
    return level
  }

  private begin(): void {
    this.isListening = true
    this.endings.push(
      appLifecycle.observe((state) => state === 'paused' && this.finish()),
      () => this.closeMicrophone(),
    )
  }

  private hear(event: SpeechEvent): void {
    switch (event.event) {
      case 'sessionStarted':
        // After the recogniser, which needs it more.
        void this.openMicrophone()
        break
      case 'recognizing':
        this.partialText = event.text
        this.pulse = 0.4 + 0.6 * Math.random()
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

  private async openMicrophone(): Promise<void> {
    if (!AudioWaveLogic.isMicrophoneShared) return
    try {
      this.microphone = await openMicrophoneLevel()
      if (this.isOver) this.closeMicrophone()
    } catch (error) {
      inAppLogUtil.logInfo(`The wave does without the microphone: ${error}`)
    }
  }

  private closeMicrophone(): void {
    this.microphone?.close()
    this.microphone = undefined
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
