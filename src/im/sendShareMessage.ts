/*
 * Builds the payload of a shared card or its comment and sends it through `GroupMessaging`. Both
 * paths add the same common fields and end in `send`, which turns any sending error into a message
 * for the user and the result false. Only a successful send records the group as a forward target.
 */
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
import { forwardTargets } from './forwardTargets'

const { shareReport, shareSlides, shareTemplate, text } = GroupChatMessageContentType
const typesWithShareUrl: unknown[] = [shareReport, shareSlides]

/** Sends a card to a group. On failure, shows an error, cancels the message and resolves to false. */
export async function sendShareMessage(imGroupId: ImGroupId, card: GroupChatMessageModel): Promise<boolean> {
  // The common fields come last, so they replace fields of the same name in the card, such as its
  // sender.
  const message = { ...card.toJson(), ...commonFields(imGroupId) }
  const payload = message.payload as Record<string, unknown> | null
  if (payload && typesWithShareUrl.includes(card.content_type)) {
    const shareUrl = UrlParameterUtil.addUserIdParameter(String(payload.shareUrl ?? ''))
    // A copy, so the payload that `toJson` returned isn't modified.
    message.payload = { ...payload, shareUrl }
  }
  // Messages contain templates as a JSON string.
  if (card.content_type === shareTemplate) {
    // Without a `template_dict`, this is the string "null", which the null filter in `send`
    // doesn't remove.
    message.payload = { ...payload, template_dict: JSON.stringify(payload?.template_dict ?? null) }
  }
  return send(imGroupId, message)
}

/** Sends the user's comment on a card that was just shared. */
export const sendShareComment = (imGroupId: ImGroupId, comment: string): Promise<boolean> =>
  send(imGroupId, { content: comment, content_type: text, attachments: [], ...commonFields(imGroupId) })

function commonFields(imGroupId: ImGroupId): Record<string, unknown> {
  const storage = locator.find(StorageService)
  const { id, username, avatarUrl } = storage.getUserInfoData()
  return {
    sender_user: GroupChatMentionUserModel.write?.({ id, username, avatar_url: avatarUrl }),
    message_type: GroupChatMessageType.share,
    version: '2.0',
    third_chat_group_id: imGroupId,
    // Local time, such as 2025-01-31T09:30:00. Swedish dates have this format, apart from the T.
    created_at: new Date(serverClock.now()).toLocaleString('sv').replace(' ', 'T'),
    lang: storage.getLanguage(),
  }
}

async function send(imGroupId: ImGroupId, message: Record<string, unknown>): Promise<boolean> {
  // Drops only null and undefined at the top level. Empty values stay, such as the `attachments:
  // []` of a comment.
  const fields = Object.entries(message).filter(([, value]) => value !== null && value !== undefined)
  const payload = Object.fromEntries(fields)
  const messaging = locator.find(GroupMessaging)
  try {
    // Writes the new message's id to `agora_meta_id` of this same object before sending. The
    // `catch` block needs it to cancel the message, so don't pass a copy.
    await messaging.sendTextMessageMap(imGroupId, payload)
  } catch (error) {
    // Errors other than `ImError` open the database dialog. An `ImError` shows its own
    // description, unless the service was unreachable.
    if (!(error instanceof ImError)) openDatabaseErrorDialog()
    else if (error.code !== ImErrorCode.unreachable) showFailToast(error.description)
    else showFailToast(S.current.networkConnectionFailedPleaseTryAgain)
    // Otherwise, the outbox would send the message later, in addition to the user's next attempt.
    await messaging.cancelSend(String(payload.agora_meta_id)).catch(() => {})
    // Also reached if canceling fails, because that error is swallowed.
    return false
  }
  forwardTargets.addForwardGroup(imGroupId, locator.find(AgoraLogic).agoraUserId)
  return true
}
