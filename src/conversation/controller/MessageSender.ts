import { makeObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { showFailToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { signOut } from '../../core/signOut'
import { showRecallError } from '../../im/messages/showRecallError'
import type { GroupChatMentionUserModel } from '../../model/message/GroupChatMentionUserModel'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupMessaging } from '../../model/message/GroupMessaging'
import { recallMessage } from '../../model/message/messageEndpoints'
import { ImError, ImErrorCode } from '../../platform/im/ImClient'
import { openDatabaseErrorDialog } from '../../ui/dialogs/openDatabaseErrorDialog'
import { type ComposerContent, composeMessage } from './composeMessage'
import type { SharedConversationState } from './SharedConversationState'

/** Sends and recalls the user's messages. */
export class MessageSender {
  /** The message that the next one will reply to. */
  quotedMessage: GroupChatMessageModel | undefined

  constructor(private readonly conversation: SharedConversationState) {
    makeObservable(this, { quotedMessage: observableRef })
  }

  /** Restores the quote of a saved draft, unless the quoted message has been recalled in the meantime. */
  async restoreQuote(quoted: GroupChatMessageModel): Promise<void> {
    runInAction(() => {
      this.quotedMessage ??= quoted
    })
    const id = getImMessageId(quoted)
    if (!id) return
    const exists = await locator.maybeFind(GroupMessaging)?.hasMessage(id)
    // Undefined if the messaging service hasn't been started yet.
    if (exists === false) this.clearQuoteOf(id)
  }

  /** Removes the quote if it refers to this message, which no longer exists. */
  clearQuoteOf(imMessageId: string): void {
    if (!this.quotedMessage || getImMessageId(this.quotedMessage) !== imMessageId) return
    runInAction(() => {
      this.quotedMessage = undefined
    })
  }

  /**
   * Optimistic update: lists the message right away, and keeps it in the outbox while there is no connection. If the
   * messaging service or the database rejects it, removes it, shows why and returns false, so that the composer can
   * restore the draft.
   */
  async sendMessage(draft: ComposerContent): Promise<boolean> {
    const { list, group } = this.conversation
    const { imGroupId, isZorviGroup } = group
    const quoted = this.quotedMessage
    const sender = this.getSenderUser()
    if (!sender.id) {
      void signOut()
      return false
    }
    const message = composeMessage(draft, quoted, sender, { imGroupId, isZorviGroup })
    if (!message) return true
    const payload = message.toJson()
    const sendRequest = locator.find(GroupMessaging).sendTextMessageMap(imGroupId, payload)
    runInAction(() => {
      this.quotedMessage = undefined
      // Set by `sendTextMessageMap`.
      message.imMessageId = payload.agora_meta_id as string | undefined
      list.add(message)
    })
    try {
      const sent = await sendRequest
      runInAction(() => {
        message.imMessageId = sent.id
        message.imServerTime = sent.serverTime
        message.imOrder = sent.order
        message.sendStatus = 'success'
        list.reposition(message)
      })
      return true
    } catch (error) {
      const imError = error instanceof ImError ? error : undefined
      if (imError?.code === ImErrorCode.unreachable) return true
      runInAction(() => {
        list.remove(message)
        this.quotedMessage ??= quoted
      })
      if (!imError) openDatabaseErrorDialog()
      // Users who were removed from the group are told elsewhere.
      else if (imError.code !== ImErrorCode.unknownGroup) showFailToast(imError.description)
      return false
    }
  }

  async recallMessageFromServer(message: GroupChatMessageModel): Promise<void> {
    const { id, imMessageId = '', sendStatus } = message
    // Right after sending, the back end's id may still be missing.
    if (sendStatus !== 'success' || !id) {
      await locator.find(GroupMessaging).cancelSend(imMessageId)
      this.clearQuoteOf(imMessageId)
      return this.conversation.list.remove(message)
    }
    const response = await ask(recallMessage, { message_id: id })
    // `recall` also keeps out copies of the message that may still arrive.
    if (response.data?.success) this.conversation.list.recall(imMessageId)
    else showRecallError(response)
  }

  private getSenderUser(): GroupChatMentionUserModel {
    const { id, username, avatarUrl } = locator.find(StorageService).getUserInfoData()
    if (id) return { id, username, avatar_url: avatarUrl }
    const member = this.conversation.members.currentMember
    return { id: member?.id, username: member?.username ?? '', avatar_url: member?.avatar_url ?? '' }
  }
}

/** The messaging service's id. A quote restored from a draft has it only in `third_message_id`. */
const getImMessageId = ({ imMessageId, third_message_id }: GroupChatMessageModel) =>
  imMessageId ?? third_message_id
