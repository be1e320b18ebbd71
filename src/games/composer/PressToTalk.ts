import { action, computed, makeObservable, observable, observableRef } from 'mobx'
import { showFailToast } from '../../core/feedback/toastUtil'
import { S } from '../../l10n/S'
import { vibration } from '../../platform/vibration/vibration'
import type { Point } from '../../ui/gestures/useDrag'
import { type SpeechToTextListenerMixin, SpeechToTextUtils } from '../../voice/SpeechToTextUtils'
import { joinWords } from '../../voice/speech/joinWords'

type Target = 'close' | 'edit'

/** One thing said while a finger is held down, and what becomes of it where the finger is lifted. */
export class PressToTalk implements SpeechToTextListenerMixin {
  /** Listening begins when the recogniser is ready; editing follows when the finger is lifted over its button. */
  state: 'idle' | 'starting' | 'listening' | 'editing' = 'idle'
  text = ''
  /** What lies under the finger. */
  target: Target | undefined
  /** Where the overlay shows its buttons. */
  readonly buttons = new Map<Target, HTMLElement>()
  private readonly id = crypto.randomUUID()
  private sentences = ''
  private isDropped = true

  constructor(
    private readonly send: (text: string) => void,
    private readonly speech = SpeechToTextUtils.instance,
  ) {
    makeObservable(this, {
      state: observable,
      text: observable,
      target: observableRef,
      isOpen: computed,
      press: action,
      move: action,
      release: action,
      edit: action,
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

  press(): void {
    if (this.isOpen) return
    vibration.vibrate(40)
    this.state = 'starting'
    this.text = ''
    this.sentences = ''
    this.target = undefined
    this.isDropped = false
    this.speech.setSpeechEventListenerMixin(this.id, this)
    void this.speech.startContinuousRecognition()
  }

  move({ x, y }: Point): void {
    const target = (['close', 'edit'] as const).find((name) => {
      const box = this.buttons.get(name)?.getBoundingClientRect()
      return box && x >= box.left && x < box.right && y >= box.top && y < box.bottom
    })
    if (target === this.target || this.state !== 'listening') return
    this.target = target
    vibration.vibrate(40)
  }

  release(): void {
    if (this.state === 'editing') return
    if (this.state === 'listening' && this.target === 'edit') {
      this.state = 'editing'
      this.target = undefined
      this.speech.stopContinuousRecognition()
    } else if (this.state === 'listening' && !this.target) this.finish(this.text)
    else this.close()
  }

  edit(text: string): void {
    this.isDropped = true
    this.text = text
  }

  finish(text: string): void {
    this.close()
    if (text) this.send(text)
  }

  /** Whatever is still recognised is for nobody. */
  close(): void {
    this.isDropped = true
    this.state = 'idle'
    this.speech.stopContinuousRecognition()
    this.speech.removeSpeechEventListener(this.id)
  }

  onRecognizedStarted(): void {
    if (this.state === 'starting') this.state = 'listening'
  }

  onRecognizing(text: string): void {
    if (!this.isDropped) this.text = text
  }

  /** The last sentence may come when the finger is up already. */
  onRecognizedComplete(sentence: string): void {
    if (this.isDropped) return
    this.sentences = joinWords(this.sentences, sentence)
    this.text = this.sentences
  }

  onRecognizedEnd(): void {}

  /** What was understood until now can still be sent. */
  onRecognizedCancel(): void {
    this.isDropped = true
    if (this.text) return
    this.close()
    showFailToast(S.current.unableToRecognizeWords)
  }
}
