import { locator } from '../core/ServiceLocator'
import { S } from '../l10n/S'
import type { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import { isKnownMessage } from '../model/message/isKnownMessage'
import { AgoraLogic } from './AgoraLogic'

export const AgoraAboutUtils = {
  /** How many members the group has; 0 when that can't be found out. */
  async getGroupCount(imGroupId: string): Promise<number> {
    const { client } = locator.find(AgoraLogic)
    try {
      return (await client.group(imGroupId))?.memberCount || (await client.fetchGroup(imGroupId)).memberCount
    } catch {
      return 0
    }
  },

  /** Deletes the message on this phone only. */
  async removeLocalMessageWithId(messageId: string, imGroupId: string): Promise<void> {
    await locator
      .find(AgoraLogic)
      .client.deleteMessage(imGroupId, messageId)
      .catch(() => {})
  },

  /** What to show in place of a message that only a newer version of the app understands; else empty. */
  unSupportMessage: (message: GroupChatMessageModel): string =>
    isKnownMessage(message) ? '' : S.current.thisMessageRequiresTheLatestVersion,
}
