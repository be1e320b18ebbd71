import { action, makeObservable, observable } from 'mobx'
import { lomuFloatToast } from '../../core/feedback/lomuFloatToast'
import { JumpUtils } from '../../routes/JumpUtils'
import type { VoiceCall } from '../call/VoiceCall'
import { hangUpDialog } from '../callDialogs'
import { groupChatRoomPage } from '../pages'
import { CallDeclinedCard, IncomingCallCard } from './callCards'

/** What the user sees of a call that rings, until it is answered, declined or over. */
export class IncomingCall {
  /** Put aside: it waits in the floating button. */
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

  /** From the floating button it comes back with the seconds that it had left. */
  show(): void {
    clearTimeout(this.timer)
    this.isMinimized = false
    // It doesn't wait for the card that tells of the call before.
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
    const write = () => {
      lomuFloatToast.removeCustomToast()
      // The other call goes on, and the conversation may lie beneath its page.
      groupChatRoomPage.close()
      void JumpUtils.jumpToGroupChat(group)
    }
    lomuFloatToast.showToast(<CallDeclinedCard onSendMessage={write} />, 'TOP', 4000)
  }

  /** Somebody who is in another call has no use for a second button. */
  minimize(): void {
    lomuFloatToast.removeCustomToast()
    this.isMinimized = !this.callbacks.isInAnotherCall()
    this.timer = setTimeout(() => this.end(), this.isMinimized ? this.secondsLeft * 1000 : 0)
  }

  /** Nobody has answered, and nobody will. */
  end(): void {
    clearTimeout(this.timer)
    if (!this.isMinimized) lomuFloatToast.removeQueuedCustomToasts()
    hangUpDialog.close()
    void this.call.leave()
  }
}
