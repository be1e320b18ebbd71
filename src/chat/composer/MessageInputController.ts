import { makeObservable, observable } from 'mobx'
import type { GroupChatMessageController } from '../controller/GroupChatMessageController'

/** What the user is writing in one conversation. */
export class MessageInputController {
  /** The chooser under the field is hidden. */
  hasChooserValue = true

  constructor(
    readonly conversation: GroupChatMessageController,
    /** The user's own chat with the assistant. */
    readonly zorvi: boolean,
  ) {
    makeObservable(this, { hasChooserValue: observable })
  }

  onInit(): void {}

  onClose(): void {}

  /** Writes "@", the name and a blank at the caret. */
  insertMentionExternal(_id: string, _name: string): void {}

  /** The user has turned to something else: hides the chooser and the keyboard. */
  dismiss(): void {}
}
