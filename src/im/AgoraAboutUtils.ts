import { locator } from '../core/ServiceLocator'
import type { ImGroupId } from '../model/group/ids'
import { AgoraLogic } from './AgoraLogic'

export const AgoraAboutUtils = {
  /** How many members the group has; 0 when that can't be found out. */
  async getGroupCount(imGroupId: ImGroupId): Promise<number> {
    const { client } = locator.find(AgoraLogic)
    try {
      return (await client.group(imGroupId))?.memberCount || (await client.fetchGroup(imGroupId)).memberCount
    } catch {
      return 0
    }
  },

  /** Deletes the message on this phone only. */
  async removeLocalMessageWithId(messageId: string, imGroupId: ImGroupId): Promise<void> {
    await locator
      .find(AgoraLogic)
      .client.deleteMessage(imGroupId, messageId)
      .catch(() => {})
  },
}
