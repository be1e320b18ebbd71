import { makeObservable, observable, runInAction } from 'mobx'
import { showFailToast } from '../core/feedback/toastUtil'
import { page } from '../core/navigator/page'
import { S } from '../l10n/S'
import { browserPermissions } from '../platform/permissions/browserPermissions'
import { browserSpeechRecognizer } from '../platform/speech/browserSpeechRecognizer'
import type { SpeechEvent, SpeechSession } from '../platform/speech/SpeechRecognizer'
import { speechLocale } from './speech/speechLocale'

const speechNotReadyDialog = page(
  '/ServiceStartingDialog',
  async () => (await import('./speech/SpeechNotReadyDialog')).SpeechNotReadyDialog,
  { kind: 'dialog' },
)

type Listener = (event: SpeechEvent) => void

/** Continuous speech recognition, with one listener at a time. */
export class AzureSpeechManager {
  static readonly instance = new AzureSpeechManager()

  isInitialized = false
  isRecognizing = false
  private listener: Listener | undefined
  private session: SpeechSession | undefined

  constructor(
    private readonly recognizer = browserSpeechRecognizer,
    private readonly permissions = browserPermissions,
  ) {
    makeObservable(this, { isInitialized: observable, isRecognizing: observable })
  }

  /**
   * Speech recognition is only available if the back end provides these settings, although the browser doesn't need
   * them.
   */
  async initializeRecognizer(region: string, subscriptionKey: string): Promise<boolean> {
    runInAction(() => {
      this.isInitialized = this.recognizer.isAvailable && region !== '' && subscriptionKey !== ''
    })
    return this.isInitialized
  }

  /** Replaces the previous listener. */
  setSpeechEventListener(listener: Listener): void {
    this.listener = listener
  }

  removeSpeechEventListener(): void {
    this.listener = undefined
  }

  /** Returns false if recognition couldn't start. The user has been told why. */
  async startContinuousRecognition(): Promise<boolean> {
    if (!this.isInitialized) {
      void this.showUnInitializingDialog()
      return false
    }
    if (this.isRecognizing) return true
    const { listener } = this
    if ((await this.permissions.request('microphone')) !== 'granted') {
      showFailToast(S.current.weNeedAccessToYourMicrophoneForVoiceInteraction)
      return false
    }
    // The screen may have been closed while the permission prompt was open.
    if (this.listener !== listener) return false
    this.session?.abort()
    this.session = this.recognizer.start(speechLocale(), (event) => this.handleEvent(event))
    this.setRecognizing(true)
    return true
  }

  /**
   * Stops listening. The last words are recognized a moment later and go to the listener. Without one, they are
   * discarded.
   */
  stopContinuousRecognition(): void {
    if (this.listener) this.session?.stop()
    else this.session?.abort()
    this.setRecognizing(false)
  }

  async showUnInitializingDialog(): Promise<void> {
    void speechNotReadyDialog.open()
  }

  private handleEvent(event: SpeechEvent): void {
    this.listener?.(event)
    if (event.event === 'sessionStopped' || event.event === 'canceled') this.setRecognizing(false)
  }

  private setRecognizing(isRecognizing: boolean): void {
    runInAction(() => {
      this.isRecognizing = isRecognizing
    })
  }
}
