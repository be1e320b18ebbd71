import { ApiProvider } from '../../core/ApiProvider'
import { showFailToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { ImGroupId } from '../../model/group/ids'
import { AttachmentCode } from '../../model/message/GroupChatAttachmentsModel'
import { GroupChatMessageContentType } from '../../model/message/GroupChatMessageContentType'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'
import { GroupMessaging } from '../../model/message/GroupMessaging'
import { MessageFields } from '../../model/message/MessageFields'
import { ImError, ImErrorCode } from '../../platform/im/ImClient'

/** Who goes on speaking within this time takes the last sentence back. */
const sendDelay = 1000

/** Writes what the user says in a call into the group's conversation, as the user's own messages. */
export class RtcSpeechSendMessageUtils {
  private pendingText = ''
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly imGroupId: ImGroupId) {}

  sendMessage(text: string): void {
    this.cancel()
    this.pendingText = text
    this.timer = setTimeout(() => void this.sendNow(), sendDelay)
  }

  /** What waits needn't wait any longer. Resolves when it has arrived, or can't now. */
  async sendNow(): Promise<void> {
    const text = this.pendingText
    this.cancel()
    if (text) await this.send(text)
  }

  cancel(): void {
    clearTimeout(this.timer)
    this.pendingText = ''
  }

  /** An open conversation lists the message when it comes back from the service, like all others. */
  private async send(content: string): Promise<void> {
    const { id, username, avatarUrl } = locator.find(StorageService).getUserInfoData()
    const message = MessageFields.write!({
      content,
      content_type: GroupChatMessageContentType.textAndFile,
      message_type: GroupChatMessageType.chat,
      inputType: 1,
      attachments: [{ attachment_url: '', attachment_type: AttachmentCode.audio, duration_in_seconds: 0 }],
      sender_user: { id, username, avatar_url: avatarUrl },
      lang: ApiProvider.getLanguageCode(),
      third_chat_group_id: this.imGroupId,
      messageCreateTime: String(Date.now()),
    }) as Record<string, unknown>
    try {
      await locator.find(GroupMessaging).sendTextMessageMap(this.imGroupId, message)
    } catch (error) {
      // What couldn't go out yet goes out by itself.
      if (error instanceof ImError && error.code !== ImErrorCode.unreachable) showFailToast(error.description)
    }
  }
}
