import { makeObservable, observable, runInAction } from 'mobx'
import { MessageInputController } from '../../conversation/composer/MessageInputController'
import type { GroupChatMessageController } from '../../conversation/controller/GroupChatMessageController'
import { showFailToast } from '../../core/feedback/toastUtil'
import { S } from '../../l10n/S'
import { PushToTalk } from './PushToTalk'

/** Named after the mode that the button next to the input switches to: users type in `audio` and talk in `keyboard`. */
export type GroupGameInputMode = 'audio' | 'keyboard'

/** Controller of a game's composer. Doesn't support mentions, because the narrator reads every message anyway. */
export class GroupGameInputController extends MessageInputController {
  mode: GroupGameInputMode = 'audio'
  readonly pushToTalk = new PushToTalk((text) => void this.sendText(text))

  constructor(chat: GroupChatMessageController) {
    super(chat)
    makeObservable(this, { mode: observable })
  }

  override onInit(): void {}

  override onClose(): void {
    if (this.pushToTalk.isOpen) this.pushToTalk.close()
    super.onClose()
  }

  switchMode(): void {
    if (this.mode === 'keyboard') this.focusTextField()
    else {
      this.dismiss()
      this.setMode('keyboard')
    }
  }

  /** Switches to typing and opens the keyboard. */
  focusTextField(): void {
    this.setMode('audio')
    // Wait until the field is rendered.
    requestAnimationFrame(() => this.field.focus())
  }

  override async send(): Promise<void> {
    const isReplyPending = this.chat.incoming.gameThinkingState === 2
    if (isReplyPending) {
      showFailToast(S.current.waitingForAReplyPleaseHoldOn)
      return
    }
    await super.send()
  }

  /** Sends this text with the attached photos, and leaves the draft in the field alone. */
  sendText(text: string): Promise<void> {
    return this.sendContent(text)
  }

  private setMode(mode: GroupGameInputMode): void {
    runInAction(() => {
      this.mode = mode
    })
  }
}
