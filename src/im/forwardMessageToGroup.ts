import { ApiProvider } from '../core/ApiProvider'
import { showFailToast } from '../core/feedback/toastUtil'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { S } from '../l10n/S'
import { AgoraLogic } from './AgoraLogic'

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
    locator.find(StorageService).addForwardGroup(imGroupId, locator.find(AgoraLogic).agoraUserId)
  }
  const { status, body } = await locator.find(ApiProvider).post('/api/group_chat/forward_message', {
    group_ids: imGroupIds,
    forward_type: 1,
    message_ids: messageIds,
    user_input: words,
  })
  const isForwarded = status === 200 && body?.success !== false
  if (!isForwarded)
    showFailToast(typeof body?.message === 'string' && body.message ? body.message : S.current.shareFailed)
  return isForwarded
}
