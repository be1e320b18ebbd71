import { ask } from '../core/api/ask'
import { showFailToast } from '../core/feedback/toastUtil'
import { locator } from '../core/ServiceLocator'
import { wordsIn } from '../l10n/failureText'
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
  const { answer, body } = await ask(forwardMessages, {
    group_ids: imGroupIds,
    forward_type: 1,
    message_ids: messageIds,
    user_input: words,
  })
  const isForwarded = answer !== undefined && answer.success !== false
  if (!isForwarded) showFailToast(wordsIn(body, 'message') ?? S.current.shareFailed)
  return isForwarded
}
