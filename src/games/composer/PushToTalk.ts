import { action, computed, makeObservable, observable, observableRef } from 'mobx'
import { showFailToast } from '../../core/feedback/toastUtil'
import { S } from '../../l10n/S'
import { vibration } from '../../platform/vibration/vibration'
import type { Point } from '../../ui/gestures/useDrag'
import { type SpeechToTextListenerMixin, SpeechToTextUtils } from '../../voice/SpeechToTextUtils'
import { joinSpokenText } from '../../voice/speech/joinSpokenText'

type DropTarget = 'close' | 'edit'

/** Recognizes speech while a button is held, and sends the text on release. Other buttons allow editing or canceling. */
export class PushToTalk implements SpeechToTextListenerMixin {
  /** `starting` until the speech recognizer is ready, `editing` after the finger was lifted on the edit button. */
  state: 'idle' | 'starting' | 'listening' | 'editing' = 'idle'
  text = ''
  /** The button under the finger. */
  activeTarget: DropTarget | undefined
  /** The buttons of the overlay. */
  readonly targetElements = new Map<DropTarget, HTMLElement>()
  private readonly id = crypto.randomUUID()
  private completedSentences = ''
  private isIgnoringResults = true

  constructor(
    private readonly send: (text: string) => void,
    private readonly recognizer = SpeechToTextUtils.instance,
  ) {
    makeObservable(this, {
      state: observable,
      text: observable,
      activeTarget: observableRef,
      isOpen: computed,
      startTalking: action,
      updateTarget: action,
      stopTalking: action,
      setText: action,
      close: action,
      onRecognizedStarted: action,
      onRecognizing: action,
      onRecognizedComplete: action,
      onRecognizedCancel: action,
    })
  }

  get isOpen(): boolean {
    return this.state !== 'idle'
  }

  startTalking(): void {
    if (this.isOpen) return
    vibration.vibrate(40)
    this.state = 'starting'
    this.text = ''
    this.completedSentences = ''
    this.activeTarget = undefined
    this.isIgnoringResults = false
    this.recognizer.setSpeechEventListenerMixin(this.id, this)
    void this.recognizer.startContinuousRecognition()
  }

  /** Called when the finger moves. Highlights the button below it. */
  updateTarget({ x, y }: Point): void {
    const target = (['close', 'edit'] as const).find((name) => {
      const box = this.targetElements.get(name)?.getBoundingClientRect()
      return box && x >= box.left && x < box.right && y >= box.top && y < box.bottom
    })
    if (target === this.activeTarget || this.state !== 'listening') return
    this.activeTarget = target
    vibration.vibrate(40)
  }

  /** Called when the finger is lifted. Sends, discards or edits the text, depending on the button below the finger. */
  stopTalking(target = this.activeTarget): void {
    if (this.state === 'editing') return
    if (this.state !== 'listening' || target === 'close') this.close()
    else if (target === 'edit') {
      this.state = 'editing'
      this.activeTarget = undefined
      this.recognizer.stopContinuousRecognition()
    } else this.submit(this.text)
  }

  setText(text: string): void {
    this.isIgnoringResults = true
    this.text = text
  }

  submit(text: string): void {
    this.close()
    if (text) this.send(text)
  }

  /** Stops listening, and ignores text that is still being recognized. */
  close(): void {
    this.isIgnoringResults = true
    this.state = 'idle'
    this.recognizer.stopContinuousRecognition()
    this.recognizer.removeSpeechEventListener(this.id)
  }

  onRecognizedStarted(): void {
    if (this.state === 'starting') this.state = 'listening'
  }

  onRecognizing(text: string): void {
    if (!this.isIgnoringResults) this.text = text
  }

  /** Called after each sentence. The last one may arrive after the finger was lifted. */
  onRecognizedComplete(sentence: string): void {
    if (this.isIgnoringResults) return
    this.completedSentences = joinSpokenText(this.completedSentences, sentence)
    this.text = this.completedSentences
  }

  onRecognizedEnd(): void {}

  /** Called when recognition has failed. Text recognized before the error can still be sent. */
  onRecognizedCancel(): void {
    this.isIgnoringResults = true
    if (this.text) return
    this.close()
    showFailToast(S.current.unableToRecognizeWords)
  }
}
