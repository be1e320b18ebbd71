import { makeObservable, observable, runInAction } from 'mobx'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { browserPermissions } from '../platform/permissions/browserPermissions'
import type { SpeechEvent, SpeechSession } from '../platform/speech/SpeechRecognizer'
import { joinSpokenText } from './speech/joinSpokenText'
import { SpeechRecognizers } from './speech/SpeechRecognizers'
import { speechLocale } from './speech/speechLocale'

/** Callbacks for a screen with a push-to-talk button. */
export interface SpeechToTextListenerMixin {
  onRecognizedStarted(): void
  /** The whole text so far, including the current sentence. */
  onRecognizing(text: string): void
  /** One finished sentence. */
  onRecognizedComplete(text: string): void
  /** Runs once per recording, when it's stopped or after a period of silence. */
  onRecognizedEnd(): void
  /** No recognizer is available, or it has failed. */
  onRecognizedCancel(): void
}

/** Speech recognition while a push-to-talk button is pressed. */
export class SpeechToTextUtils {
  static readonly instance = new SpeechToTextUtils()

  isRecognizing = false
  private listenerId = ''
  private listener: SpeechToTextListenerMixin | undefined
  /** The listener of the current recording, until it has been notified of the end. */
  private activeListener: SpeechToTextListenerMixin | undefined
  private session: SpeechSession | undefined
  private transcript = ''

  constructor(
    private readonly recognizers = new SpeechRecognizers(),
    private readonly permissions = browserPermissions,
  ) {
    makeObservable(this, { isRecognizing: observable })
  }

  /** Replaces the previous listener. */
  setSpeechEventListenerMixin(id: string, listener: SpeechToTextListenerMixin): void {
    this.listenerId = id
    this.listener = listener
  }

  /** Does nothing if another screen has set its own listener by now. */
  removeSpeechEventListener(id: string): void {
    if (id === this.listenerId) this.listener = undefined
  }

  /**
   * Returns false if there is no listener, recognizer or microphone access. If only the access is missing, asks for it.
   * The user then has to press the button again.
   */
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
    // The user may have released the button in the meantime.
    if (!this.activeListener) return false
    this.transcript = ''
    this.startListening()
    this.activeListener.onRecognizedStarted()
    return true
  }

  /** The last words may arrive later. They go to the listener that is set at that time. */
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
      inAppLogUtil.logError(`Speech recognition failed: ${event.details}`)
      const hasFallback = this.recognizers.switchToFallback(event.details)
      if (hasFallback && this.activeListener) this.startListening()
      else this.finishRecognition()?.onRecognizedCancel()
    }
  }

  /** Ends the recording. Returns the listener to notify, or undefined if it has already been notified. */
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
