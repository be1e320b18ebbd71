import { ask } from '../core/api/ask'
import { showFailToast } from '../core/feedback/toastUtil'
import { locator } from '../core/ServiceLocator'
import { findFirstText } from '../l10n/errorMessageFor'
import { S } from '../l10n/S'
import { forwardMessages } from '../model/message/messageEndpoints'
import { AgoraLogic } from './AgoraLogic'
import { forwardTargets } from './forwardTargets'

/**
 * Forwards messages, followed by an optional comment. Takes the ids of the messaging service. Resolves to false after
 * showing an error message.
 */
export async function forwardMessageToGroup(
  messageIds: string[],
  imGroupIds: string[],
  comment: string,
): Promise<boolean> {
  for (const imGroupId of imGroupIds) {
    forwardTargets.addForwardGroup(imGroupId, locator.find(AgoraLogic).agoraUserId)
  }
  const { data, body } = await ask(forwardMessages, {
    group_ids: imGroupIds,
    forward_type: 1,
    message_ids: messageIds,
    user_input: comment,
  })
  const isForwarded = data !== undefined && data.success !== false
  if (!isForwarded) showFailToast(findFirstText(body, 'message') ?? S.current.shareFailed)
  return isForwarded
}
