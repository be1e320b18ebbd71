import { makeObservable, observable, runInAction } from 'mobx'
import { MessageInputController } from '../../conversation/composer/MessageInputController'
import type { GroupChatMessageController } from '../../conversation/controller/GroupChatMessageController'
import { showFailToast } from '../../core/feedback/toastUtil'
import { S } from '../../l10n/S'
import { PressToTalk } from './PressToTalk'

/** Named after what the button beside the input offers: in `audio` the user writes, in `keyboard` they talk. */
export type GroupGameInputMode = 'audio' | 'keyboard'

/** What a player is about to say. Nobody is mentioned in a game: the narrator hears everything. */
export class GroupGameInputController extends MessageInputController {
  mode: GroupGameInputMode = 'audio'
  readonly talk = new PressToTalk((text) => void this.say(text))

  constructor(chat: GroupChatMessageController) {
    super(chat)
    makeObservable(this, { mode: observable })
  }

  override onInit(): void {}

  override onClose(): void {
    if (this.talk.isOpen) this.talk.close()
    super.onClose()
  }

  switchMode(): void {
    if (this.mode === 'keyboard') this.write()
    else {
      this.dismiss()
      this.set('keyboard')
    }
  }

  /** Opens the field, and the keyboard with it. */
  write(): void {
    this.set('audio')
    // Once the field is there.
    requestAnimationFrame(() => this.field.focus())
  }

  override async send(): Promise<void> {
    if (this.chat.receiving.gameThinkingState === 2) {
      showFailToast(S.current.waitingForAReplyPleaseHoldOn)
      return
    }
    await super.send()
  }

  /** Something else than what stands in the field, which remains there. */
  say(text: string): Promise<void> {
    return this.deliver(text)
  }

  private set(mode: GroupGameInputMode): void {
    runInAction(() => {
      this.mode = mode
    })
  }
}
