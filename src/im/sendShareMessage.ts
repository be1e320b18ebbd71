import { showFailToast } from '../core/feedback/toastUtil'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { GroupChatMentionUserModel } from '../model/message/GroupChatMentionUserModel'
import { GroupChatMessageContentType } from '../model/message/GroupChatMessageContentType'
import type { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import { GroupChatMessageType } from '../model/message/GroupChatMessageType'
import { GroupMessaging } from '../model/message/GroupMessaging'
import { ImError } from '../platform/im/ImClient'
import { AgoraLogic } from './AgoraLogic'

/** Sends a card into a group, and after it the user's words, if any. False when not all of it has arrived. */
export async function sendShareMessage(
  imGroupId: string,
  card: GroupChatMessageModel,
  words: string,
): Promise<boolean> {
  const message = { ...card.toJson(), ...common(imGroupId) }
  if (card.content_type === GroupChatMessageContentType.shareTemplate) {
    const payload = message.payload as Record<string, unknown> | null
    // A template travels as text.
    message.payload = { ...payload, template_dict: JSON.stringify(payload?.template_dict ?? null) }
  }
  const isSent = await send(imGroupId, message)
  if (words === '') return isSent

  const note = { content: words, content_type: GroupChatMessageContentType.text, attachments: [] }
  return (await send(imGroupId, { ...note, ...common(imGroupId) })) && isSent
}

function common(imGroupId: string): Record<string, unknown> {
  const storage = locator.find(StorageService)
  const { id, username, avatarUrl } = storage.getUserInfoData()
  return {
    sender_user: GroupChatMentionUserModel.write?.({ id, username, avatar_url: avatarUrl }),
    message_type: GroupChatMessageType.share,
    version: '2.0',
    third_chat_group_id: imGroupId,
    created_at: new Date().toLocaleString('sv').replace(' ', 'T'),
    lang: storage.getLanguage(),
  }
}

async function send(imGroupId: string, message: Record<string, unknown>): Promise<boolean> {
  try {
    const given = Object.entries(message).filter(([, value]) => value !== null && value !== undefined)
    await locator.find(GroupMessaging).sendTextMessageMap(imGroupId, Object.fromEntries(given))
  } catch (error) {
    showFailToast(error instanceof ImError ? error.description : String(error))
    return false
  }
  locator.find(StorageService).addForwardGroup(imGroupId, locator.find(AgoraLogic).agoraUserId)
  return true
}
