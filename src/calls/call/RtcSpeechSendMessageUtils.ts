import { ApiProvider } from '../../core/ApiProvider'
import { showFailToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { ImGroupId } from '../../model/group/ids'
import { AttachmentCode } from '../../model/message/GroupChatAttachmentsModel'
import {
  callSpeechInputType,
  GroupChatMessageContentType,
} from '../../model/message/GroupChatMessageContentType'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'
import { GroupMessaging } from '../../model/message/GroupMessaging'
import { MessageFields } from '../../model/message/MessageFields'
import { ImError, ImErrorCode } from '../../platform/im/ImClient'

/** Debounce delay, in ms. A sentence is dropped if another one follows within this time. */
const sendDelay = 1000

/** Sends what the user says in a call to the group's chat, as the user's own messages. */
export class RtcSpeechSendMessageUtils {
  private pendingText = ''
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly imGroupId: ImGroupId) {}

  /** Sends the text after `sendDelay`, unless another one follows. */
  sendMessage(text: string): void {
    this.cancel()
    this.pendingText = text
    this.timer = setTimeout(() => void this.sendNow(), sendDelay)
  }

  /** Sends the waiting sentence immediately. Resolves when it has arrived or sending has failed. */
  async sendNow(): Promise<void> {
    const text = this.pendingText
    this.cancel()
    if (text) await this.send(text)
  }

  cancel(): void {
    clearTimeout(this.timer)
    this.pendingText = ''
  }

  /** Doesn't add the message to an open chat. It appears there when the messaging service sends it back. */
  private async send(content: string): Promise<void> {
    const { id, username, avatarUrl } = locator.find(StorageService).getUserInfoData()
    const message = MessageFields.write!({
      content,
      content_type: GroupChatMessageContentType.textAndFile,
      message_type: GroupChatMessageType.chat,
      inputType: callSpeechInputType,
      attachments: [{ attachment_url: '', attachment_type: AttachmentCode.audio, duration_in_seconds: 0 }],
      sender_user: { id, username, avatar_url: avatarUrl },
      lang: ApiProvider.getLanguageCode(),
      third_chat_group_id: this.imGroupId,
      messageCreateTime: String(Date.now()),
    }) as Record<string, unknown>
    try {
      await locator.find(GroupMessaging).sendTextMessageMap(this.imGroupId, message)
    } catch (error) {
      // Unreachable: the message is in the outbox and will be sent later.
      if (error instanceof ImError && error.code !== ImErrorCode.unreachable) showFailToast(error.description)
    }
  }
}
