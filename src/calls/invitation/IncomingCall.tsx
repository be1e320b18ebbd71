import { action, makeObservable, observable } from 'mobx'
import { lomuFloatToast } from '../../core/feedback/lomuFloatToast'
import { JumpUtils } from '../../routes/JumpUtils'
import type { VoiceCall } from '../call/VoiceCall'
import { switchCallDialog } from '../callDialogs'
import { callPage } from '../pages'
import { CallDeclinedCard, IncomingCallCard } from './callCards'

const declinedCardDuration = 4000

/** Shows a ringing call until it's answered, declined or over. */
export class IncomingCall {
  /** Only the floating button is shown. */
  isMinimized = false
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(
    readonly call: VoiceCall,
    public secondsLeft: number,
    private readonly callbacks: { onAnswer(): void; isInAnotherCall(): boolean },
  ) {
    makeObservable(this, { secondsLeft: observable, isMinimized: observable, show: action, minimize: action })
    call.startRinging()
    this.show()
  }

  /** A minimized call comes back with the seconds that it had left. */
  show(): void {
    clearTimeout(this.timer)
    this.isMinimized = false
    // Don't wait for the card about a call that was just declined.
    lomuFloatToast.removeQueuedCustomToasts()
    lomuFloatToast.showToast(<IncomingCallCard incomingCall={this} />, 'TOP', this.secondsLeft * 1000, {
      timerCallback: action((secondsLeft) => {
        this.secondsLeft = secondsLeft
      }),
      autoDismissCallback: () => this.end(),
    })
  }

  answer(): void {
    lomuFloatToast.removeCustomToast()
    this.callbacks.onAnswer()
  }

  decline(): void {
    const { group } = this.call.origin
    this.end()
    const openChat = () => {
      lomuFloatToast.removeCustomToast()
      // The chat may be below the page of another call, which continues.
      callPage.close()
      void JumpUtils.jumpToGroupChat(group)
    }
    lomuFloatToast.showToast(<CallDeclinedCard onSendMessage={openChat} />, 'TOP', declinedCardDuration)
  }

  /** During another call, the incoming one ends instead, because there is no second floating button. */
  minimize(): void {
    lomuFloatToast.removeCustomToast()
    this.isMinimized = !this.callbacks.isInAnotherCall()
    this.timer = setTimeout(() => this.end(), this.isMinimized ? this.secondsLeft * 1000 : 0)
  }

  /** Stops ringing because the call was declined, missed or withdrawn. */
  end(): void {
    clearTimeout(this.timer)
    if (!this.isMinimized) lomuFloatToast.removeQueuedCustomToasts()
    switchCallDialog.close()
    void this.call.leave()
  }
}
