import { makeObservable, observable, runInAction } from 'mobx'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { browserPermissions } from '../platform/permissions/browserPermissions'
import type { SpeechEvent, SpeechSession } from '../platform/speech/SpeechRecognizer'
import { joinSpokenText } from './speech/joinSpokenText'
import { Recognizers } from './speech/Recognizers'
import { speechLocale } from './speech/speechLocale'

/** What a screen with a button to talk hears. */
export interface SpeechToTextListenerMixin {
  onRecognizedStarted(): void
  /** All of it until now, the sentence being spoken included. */
  onRecognizing(text: string): void
  /** One finished sentence. */
  onRecognizedComplete(text: string): void
  /** Once for each time: it was stopped, or nobody has said anything for a while. */
  onRecognizedEnd(): void
  /** There is no recogniser, or it has failed. */
  onRecognizedCancel(): void
}

/** Turns speech into text for as long as a button is pressed. */
export class SpeechToTextUtils {
  static readonly instance = new SpeechToTextUtils()

  isRecognizing = false
  private listenerId = ''
  private listener: SpeechToTextListenerMixin | undefined
  /** Of the present recognition, until it has been told the end. */
  private activeListener: SpeechToTextListenerMixin | undefined
  private session: SpeechSession | undefined
  private transcript = ''

  constructor(
    private readonly recognizers = new Recognizers(),
    private readonly permissions = browserPermissions,
  ) {
    makeObservable(this, { isRecognizing: observable })
  }

  /** Takes the place of an earlier listener. */
  setSpeechEventListenerMixin(id: string, listener: SpeechToTextListenerMixin): void {
    this.listenerId = id
    this.listener = listener
  }

  /** Nothing happens when another screen listens by now. */
  removeSpeechEventListener(id: string): void {
    if (id === this.listenerId) this.listener = undefined
  }

  /** False without a listener, a recogniser or the microphone. For that the user is asked: they press again then. */
  async startContinuousRecognition(): Promise<boolean> {
    if (this.isRecognizing) return true
    if (!this.listener) return false
    if (!this.recognizers.best) {
      this.listener.onRecognizedCancel()
      return false
    }
    this.activeListener = this.listener
    this.setRecognizing(true)
    if ((await this.permissions.check('microphone')) !== 'granted') {
      void this.permissions.request('microphone')
      this.finishRecognition()
      return false
    }
    // The button may have been let go meanwhile.
    if (!this.activeListener) return false
    this.transcript = ''
    this.startListening()
    this.activeListener.onRecognizedStarted()
    return true
  }

  /** What was said last still comes, to whoever listens then. */
  stopContinuousRecognition(): void {
    this.session?.stop()
    this.finishRecognition()?.onRecognizedEnd()
  }

  private startListening(): void {
    this.session?.abort()
    this.session = this.recognizers.best?.start(speechLocale(), (event) => this.handleEvent(event))
  }

  private handleEvent(event: SpeechEvent): void {
    const listener = this.activeListener ?? this.listener
    if (event.event === 'recognizing') listener?.onRecognizing(joinSpokenText(this.transcript, event.text))
    if (event.event === 'recognized') {
      this.transcript = joinSpokenText(this.transcript, event.text)
      listener?.onRecognizedComplete(event.text)
    }
    if (event.event === 'sessionStopped') this.finishRecognition()?.onRecognizedEnd()
    if (event.event === 'canceled') {
      inAppLogUtil.logError(`The recogniser of speech has stopped: ${event.details}`)
      if (this.recognizers.switchToFallback(event.details) && this.activeListener) this.startListening()
      else this.finishRecognition()?.onRecognizedCancel()
    }
  }

  /** Answers whom to tell; nobody when they have been told already. */
  private finishRecognition(): SpeechToTextListenerMixin | undefined {
    const { activeListener } = this
    this.activeListener = undefined
    this.setRecognizing(false)
    return activeListener
  }

  private setRecognizing(isRecognizing: boolean): void {
    runInAction(() => {
      this.isRecognizing = isRecognizing
    })
  }
}
