import { ask } from '../core/api/ask'
import { showFailToast } from '../core/feedback/toastUtil'
import { locator } from '../core/ServiceLocator'
import { firstTextField } from '../l10n/errorMessageFor'
import { S } from '../l10n/S'
import { forwardMessages } from '../model/message/messageCalls'
import { AgoraLogic } from './AgoraLogic'
import { forwardedGroups } from './forwardedGroups'

/**
 * Has the back end forward messages, by their ids in the messaging service, and after them the user's words, if any.
 * False when it has not; the user has been told then.
 */
export async function forwardMessageToGroup(
  messageIds: string[],
  imGroupIds: string[],
  words: string,
): Promise<boolean> {
  for (const imGroupId of imGroupIds) {
    forwardedGroups.addForwardGroup(imGroupId, locator.find(AgoraLogic).agoraUserId)
  }
  const { data, body } = await ask(forwardMessages, {
    group_ids: imGroupIds,
    forward_type: 1,
    message_ids: messageIds,
    user_input: words,
  })
  const isForwarded = data !== undefined && data.success !== false
  if (!isForwarded) showFailToast(firstTextField(body, 'message') ?? S.current.shareFailed)
  return isForwarded
}
