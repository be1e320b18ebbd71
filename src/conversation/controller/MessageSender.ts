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
import { recallMessage } from '../../model/message/messageCalls'
import { ImError, ImErrorCode } from '../../platform/im/ImClient'
import { openDatabaseErrorDialog } from '../../ui/dialogs/openDatabaseErrorDialog'
import { composeMessage, type Draft } from './composeMessage'
import type { SharedConversationState } from './SharedConversationState'

/** What the user says, and takes back. */
export class MessageSender {
  /** The message that the next one answers. */
  quotedMessage: GroupChatMessageModel | undefined

  constructor(private readonly conversation: SharedConversationState) {
    makeObservable(this, { quotedMessage: observableRef })
  }

  /** Goes on with an answer that was begun earlier, unless the message was taken back meanwhile. */
  async restoreQuote(quoted: GroupChatMessageModel): Promise<void> {
    runInAction(() => {
      this.quotedMessage ??= quoted
    })
    const id = getImMessageId(quoted)
    const isThere = !id || (await locator.maybeFind(GroupMessaging)?.hasMessage(id))
    if (isThere === false) this.clearQuoteOf(id)
  }

  /** The message with this id of the messaging service's is gone. */
  clearQuoteOf(imMessageId: string): void {
    if (!this.quotedMessage || getImMessageId(this.quotedMessage) !== imMessageId) return
    runInAction(() => {
      this.quotedMessage = undefined
    })
  }

  /**
   * Shows the message at once. Without a connection it waits and goes out by itself; when the service refuses it or the
   * phone is full, it is gone again, the user is told why, and the answer is false: the draft belongs back into the
   * composer.
   */
  async sendMessage(draft: Draft): Promise<boolean> {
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
    const sending = locator.find(GroupMessaging).sendTextMessageMap(imGroupId, payload)
    runInAction(() => {
      this.quotedMessage = undefined
      message.imMessageId = payload.agora_meta_id as string | undefined
      list.add(message)
    })
    try {
      const sent = await sending
      runInAction(() => {
        message.imMessageId = sent.id
        message.imServerTime = sent.serverTime
        message.imOrder = sent.order
        message.sendStatus = 'success'
        list.reposition(message)
      })
      return true
    } catch (error) {
      const refusal = error instanceof ImError ? error : undefined
      if (refusal?.code === ImErrorCode.unreachable) return true
      runInAction(() => {
        list.remove(message)
        this.quotedMessage ??= quoted
      })
      if (!refusal) openDatabaseErrorDialog()
      // Who is no longer in the group hears of that by itself.
      else if (refusal.code !== ImErrorCode.unknownGroup) showFailToast(refusal.description)
      return false
    }
  }

  async recallMessageFromServer(message: GroupChatMessageModel): Promise<void> {
    const { id, imMessageId = '', sendStatus } = message
    // Just confirmed, it may not be known by the back end's id yet.
    if (sendStatus !== 'success' || !id) {
      await locator.find(GroupMessaging).cancelSend(imMessageId)
      this.clearQuoteOf(imMessageId)
      return this.conversation.list.remove(message)
    }
    const reply = await ask(recallMessage, { message_id: id })
    // A copy may still be on its way.
    if (reply.data?.success) this.conversation.list.recall(imMessageId)
    else showRecallError(reply)
  }

  private getSenderUser(): GroupChatMentionUserModel {
    const { id, username, avatarUrl } = locator.find(StorageService).getUserInfoData()
    if (id) return { id, username, avatar_url: avatarUrl }
    const member = this.conversation.members.currentMember
    return { id: member?.id, username: member?.username ?? '', avatar_url: member?.avatar_url ?? '' }
  }
}

/** The messaging service's; with a draft, only the back end's note of it is stored. */
const getImMessageId = ({ imMessageId, third_message_id }: GroupChatMessageModel) =>
  imMessageId ?? third_message_id
