import { locator } from '../core/ServiceLocator'
import type { ImGroupId } from '../model/group/ids'
import { AgoraLogic } from './AgoraLogic'

export const AgoraAboutUtils = {
  /** Number of members, or 0 if the request fails. */
  async getGroupCount(imGroupId: ImGroupId): Promise<number> {
    const { client } = locator.find(AgoraLogic)
    try {
      return (await client.group(imGroupId))?.memberCount || (await client.fetchGroup(imGroupId)).memberCount
    } catch {
      return 0
    }
  },

  /** Deletes the message only on this device. */
  async removeLocalMessageWithId(messageId: string, imGroupId: ImGroupId): Promise<void> {
    await locator
      .find(AgoraLogic)
      .client.deleteMessage(imGroupId, messageId)
      .catch(() => {})
  },
}
