import { makeObservable, observable, runInAction } from 'mobx'
import { MessageInputController } from '../../conversation/composer/MessageInputController'
import type { GroupChatMessageController } from '../../conversation/controller/GroupChatMessageController'
import { showFailToast } from '../../core/feedback/toastUtil'
import { S } from '../../l10n/S'
import { PushToTalk } from './PushToTalk'

/** Named after what the button beside the input offers: in `audio` the user writes, in `keyboard` they talk. */
export type GroupGameInputMode = 'audio' | 'keyboard'

/** What a player is about to say. Nobody is mentioned in a game: the narrator hears everything. */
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

  /** Opens the field, and the keyboard with it. */
  focusTextField(): void {
    this.setMode('audio')
    // Once the field is there.
    requestAnimationFrame(() => this.field.focus())
  }

  override async send(): Promise<void> {
    if (this.chat.incoming.gameThinkingState === 2) {
      showFailToast(S.current.waitingForAReplyPleaseHoldOn)
      return
    }
    await super.send()
  }

  /** Something else than what stands in the field, which remains there. */
  sendText(text: string): Promise<void> {
    return this.sendContent(text)
  }

  private setMode(mode: GroupGameInputMode): void {
    runInAction(() => {
      this.mode = mode
    })
  }
}
