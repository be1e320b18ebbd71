import { showFailToast } from '../core/feedback/toastUtil'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { S } from '../l10n/S'
import type { ImGroupId } from '../model/group/ids'
import { UrlParameterUtil } from '../model/link/UrlParameterUtil'
import { GroupChatMentionUserModel } from '../model/message/GroupChatMentionUserModel'
import { GroupChatMessageContentType } from '../model/message/GroupChatMessageContentType'
import type { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import { GroupChatMessageType } from '../model/message/GroupChatMessageType'
import { GroupMessaging } from '../model/message/GroupMessaging'
import { ImError, ImErrorCode } from '../platform/im/ImClient'
import { serverClock } from '../platform/serverClock'
import { openDatabaseErrorDialog } from '../ui/dialogs/openDatabaseErrorDialog'
import { AgoraLogic } from './AgoraLogic'
import { forwardedGroups } from './forwardedGroups'

const { shareReport, shareSlides, shareTemplate, text } = GroupChatMessageContentType
const typesWithShareUrl: unknown[] = [shareReport, shareSlides]

/** Sends a card into a group. False when it has not arrived; the user has been told why, and it won't come later. */
export async function sendShareMessage(imGroupId: ImGroupId, card: GroupChatMessageModel): Promise<boolean> {
  const message = { ...card.toJson(), ...commonFields(imGroupId) }
  const payload = message.payload as Record<string, unknown> | null
  if (payload && typesWithShareUrl.includes(card.content_type)) {
    const shareUrl = UrlParameterUtil.addUserIdParameter(String(payload.shareUrl ?? ''))
    message.payload = { ...payload, shareUrl }
  }
  // A template travels as text.
  if (card.content_type === shareTemplate) {
    message.payload = { ...payload, template_dict: JSON.stringify(payload?.template_dict ?? null) }
  }
  return send(imGroupId, message)
}

/** Sends what the user says to a card that is there already. */
export const sendShareComment = (imGroupId: ImGroupId, words: string): Promise<boolean> =>
  send(imGroupId, { content: words, content_type: text, attachments: [], ...commonFields(imGroupId) })

function commonFields(imGroupId: ImGroupId): Record<string, unknown> {
  const storage = locator.find(StorageService)
  const { id, username, avatarUrl } = storage.getUserInfoData()
  return {
    sender_user: GroupChatMentionUserModel.write?.({ id, username, avatar_url: avatarUrl }),
    message_type: GroupChatMessageType.share,
    version: '2.0',
    third_chat_group_id: imGroupId,
    created_at: new Date(serverClock.now()).toLocaleString('sv').replace(' ', 'T'),
    lang: storage.getLanguage(),
  }
}

async function send(imGroupId: ImGroupId, message: Record<string, unknown>): Promise<boolean> {
  const given = Object.entries(message).filter(([, value]) => value !== null && value !== undefined)
  const payload = Object.fromEntries(given)
  const messaging = locator.find(GroupMessaging)
  try {
    await messaging.sendTextMessageMap(imGroupId, payload)
  } catch (error) {
    if (!(error instanceof ImError)) openDatabaseErrorDialog()
    else if (error.code !== ImErrorCode.unreachable) showFailToast(error.description)
    else showFailToast(S.current.networkConnectionFailedPleaseTryAgain)
    // Otherwise it would go out by itself some day, and once more when the user tries again.
    await messaging.cancelSend(String(payload.agora_meta_id)).catch(() => {})
    return false
  }
  forwardedGroups.addForwardGroup(imGroupId, locator.find(AgoraLogic).agoraUserId)
  return true
}
